/*
 * Describes costs that are spread over many assets: their kinds, their cards, the action that
 * chooses the assets, and the first records. The action and the first records both hand the assets
 * to the shared code for chosen assets, under the name of the kind `AllocatedCost`. The state of a
 * cost decides whether its assets may still be changed through the action.
 */
import { type Call, parameter } from '../../call.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, kind, lookUp, managers, money, number, referTo, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Records } from '../../records.ts'
import { assetsBlock, chooseAssets, replaceAssets } from '../assets/chosenAssets.ts'

/**
 * Answers the action that saves the assets of a cost. The cost is named by the parameter
 * `allocatedCostId`, and its state is checked before `chooseAssets` is called, so a refused call
 * changes nothing.
 */
const chooseForCost = (call: Call) => {
  const { records } = call.fleet
  const cost = existing('AllocatedCost', parameter(call, 'allocatedCostId'), call)
  if (cost.dispositionId === dispositionId(records, 'AllocatedCost', 'Allocated')) {
    throw new Refusal(400, 'The assets of an allocated cost can not be changed.')
  }
  return chooseAssets('AllocatedCost', cost, call)
}

/** What is spread, how, how far it has come, and whose assets bear it. */
const first = [
  { name: 'Winter tires', partsCost: 480, method: 'Total', state: 'Allocated', make: 'Dunmere' },
  {
    name: 'Blades for the season',
    partsCost: 640,
    laborCost: 320,
    method: 'Incremental',
    state: 'Preparing',
    make: 'Varnholt',
  },
]

/**
 * Needs assets, dispositions and at least one work reason to be there already, as it looks them up
 * while it adds the costs.
 */
const fill = (records: Records) => {
  const { add, all } = records
  // The methods have to be added before the loop below, which finds their ids by name.
  for (const costAllocationMethodName of ['Incremental', 'Total']) {
    add('CostAllocationMethod', { costAllocationMethodName })
  }
  // `method`, `state` and `make` only steer the loop; what is left in `cost`, such as the name and
  // the parts cost, goes into the record as it is.
  for (const { method, state, make, ...cost } of first) {
    const chosen = all('CostAllocationMethod').find(
      ({ costAllocationMethodName }) => costAllocationMethodName === method,
    )
    // The condition is kept as text in `operationJson` and states the same choice as the filter on
    // `Asset` below. Change both together, or the stored condition no longer describes the chosen
    // assets.
    const filter = { logic: 'and', filters: [{ field: 'manufacturerName', operator: 'eq', value: make }] }
    // "Winter tires" is allocated and gets the first work reason; "Blades for the season" is still
    // being prepared and gets null.
    const row = add('AllocatedCost', {
      ...cost,
      costAllocationMethodId: chosen?.costAllocationMethodId,
      workReasonId: state === 'Allocated' ? all('WorkReason')[0].workReasonId : null,
      dispositionId: dispositionId(records, 'AllocatedCost', state),
      operationJson: JSON.stringify({ filter }),
    })
    const assets = all('Asset').filter(({ manufacturerName }) => manufacturerName === make)
    // Comes after `add`, since the row needs its id before assets can be tied to it. It goes
    // straight to `replaceAssets`, because `chooseForCost` would refuse the cost that is already
    // allocated.
    replaceAssets('AllocatedCost', row, assets, records)
  }
}

/** Costs that many assets bear together. */
export const allocatedCosts: Feature = {
  kinds: [
    kind('CostAllocationMethod', 'accounting', 'costAllocationMethods', { shownBy: ['costAllocationMethodName'] }),
    kind('AllocatedCost', 'accounting', 'allocatedCosts', {
      entityId: 381,
      shownBy: ['name'],
      dispositions: { Preparing: 'Open', Allocated: 'Closed' },
      may: { create: ['manager'], update: ['manager'] },
      fields: {
        name: text('Name', { required: true, column: true }),
        dispositionId: disposition(),
        costAllocationMethodId: lookUp('Cost Allocation Method', 'CostAllocationMethod', {
          required: true,
          column: true,
        }),
        workReasonId: lookUp('Work Reason', 'WorkReason'),
        partsCost: money('Parts Cost', { column: true }),
        laborCost: money('Labor Cost', { column: true }),
        fuelQuantity: number('Fuel Quantity'),
        fuelMeasureId: lookUp('Fuel Measure', 'Measure'),
      },
    }),
    kind('AllocatedCostAsset', 'assets', 'allocatedCostAssets', {
      entityId: 382,
      isNeverTemplated: true,
      references: referTo('AllocatedCost'),
      fields: { assetId: lookUp('Asset', 'Asset', { column: true }) },
    }),
  ],
  cards: [
    listCard({
      name: 'allocated-costs-list',
      title: 'Allocated Costs',
      for: managers,
      section: 'admin',
      icon: 'chart',
      lists: 'AllocatedCost',
      orderBy: 'allocatedCostId',
      dir: 'desc',
    }),
    detailsCard({
      for: managers,
      shows: 'AllocatedCost',
      blocks: [assetsBlock('AllocatedCost')],
      more: { specificationsView: 'AllocatedCostSpecifications' },
    }),
  ],
  actions: { 'POST assets/allocatedcostassets/saveallocatedcostassets': chooseForCost },
  fillLast: fill,
}
