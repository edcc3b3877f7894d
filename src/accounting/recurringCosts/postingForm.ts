/*
 * Builds the form that selects which recurring costs are posted, and narrows its drop-downs to
 * what fits the choices made so far. `createPostingForm` gives the fields with their full lists
 * and `emptyChoice` the record to start from. `narrowedLists` then returns new resources just for
 * the fields that need one, derived from those of the full lists, so labels and expands stay the
 * same.
 */
import { allOf, equals } from '../../core/api/query'
import type { InputResource, Schema, SchemaProperty } from '../../core/schema'
import { useCurrency } from '../../core/stores/currency'
import type { DataRecord, QueryOperation } from '../../core/types'
import { formOf, type KnownField } from '../../screens/form/formOf'

const [large, small] = ['font-size:1.1em;', 'font-size:0.9em;']

/**
 * A function, because the currency store can be read only once Pinia is active. With the symbol $,
 * a cost of 50, 3 periods and the interval Month, it reads "$50 (3 Months), " and then the asset.
 */
const costLabel = () => [
  { text: useCurrency().baseCurrencyCodeSymbol ?? '' },
  { field: 'cost' },
  { text: ' (' },
  { field: 'numberOfPeriods' },
  { text: ' ' },
  { field: 'recurringCostInterval.recurringCostIntervalName' },
  { text: 's), ' },
  // Many have the same cost.
  { field: 'asset.primaryAssetIdentifier' },
]
/**
 * The labels need the interval and the asset. The site of the asset is expanded too, because
 * `narrowedLists` takes the organizational unit from it.
 */
const recurringCost = (): InputResource => ({
  service: 'assets',
  resource: 'recurringcosts',
  value: 'recurringCostId',
  labels: {
    selected: { fields: costLabel() },
    rows: [
      { columns: costLabel().map((part) => ({ ...part, style: large })) },
      { columns: [{ field: 'description' }] },
    ],
  },
  operation: { expands: [{ name: 'RecurringCostInterval' }, { name: 'Asset.Site' }] },
})

const organizationalUnit: InputResource = {
  service: 'sites',
  resource: 'organizationalunits',
  value: 'organizationalUnitId',
  text: 'organizationalUnitName',
  operation: { orderBy: [{ field: 'organizationalUnitName', dir: 'asc' }] },
}

const assetLabel = [{ field: 'primaryAssetIdentifier' }, { text: ' ' }, { field: 'secondaryAssetIdentifier' }]
const asset: InputResource = {
  service: 'assets',
  resource: 'assets',
  value: 'assetId',
  labels: {
    selected: { fields: assetLabel },
    rows: [
      { columns: assetLabel.map((part) => ({ ...part, style: large })) },
      { columns: [{ field: 'site.name', style: small }] },
    ],
  },
  operation: {
    expands: [{ name: 'Site' }],
    orderBy: [
      { field: 'primaryAssetIdentifier', dir: 'asc' },
      { field: 'secondaryAssetIdentifier', dir: 'asc' },
    ],
    filter: allOf(equals('disposition.status.name', 'Active')),
  },
}

const choice = (title: string, resource: InputResource): KnownField => ({
  title,
  inputType: 'InputDropDown',
  type: 'number',
  isOptional: true,
  resource,
})

/** Which costs are posted: each choice leaves out the others. */
export const createPostingForm = () =>
  formOf('recurring-cost-posting', {
    recurringCostId: choice('Recurring Cost', recurringCost()),
    organizationalUnitId: choice('Organizational Unit', organizationalUnit),
    assetId: choice('Asset', asset),
    endDate: { title: 'End Date', inputType: 'InputDate', type: 'date', format: 'c', isOptional: true },
  })

/**
 * Null counts as not chosen, so this record narrows nothing.
 */
export const emptyChoice = ({ properties }: Schema): DataRecord =>
  Object.fromEntries(Object.keys(properties).map((field) => [field, null]))

/**
 * The new filter replaces that of the resource instead of adding to it. For assets this drops the
 * condition on the status, so the asset of a cost is found even when it is not active. The copies
 * leave the shared resources as they are for the next call.
 */
const onlyWith = (resource: InputResource, field: string, value: unknown) => {
  const operation: QueryOperation = { ...resource.operation, filter: allOf(equals(field, value)) }
  return { resource: { ...resource, operation } }
}

/** What has been chosen leaves only what goes with it in the lists that are still open. */
export function narrowedLists(chosen: DataRecord) {
  const rules: Record<string, Partial<SchemaProperty>> = {}
  const { recurringCost: cost, asset: chosenAsset } = chosen
  if (chosen.assetId && !chosen.recurringCostId) {
    rules.recurringCostId = onlyWith(recurringCost(), 'assetId', chosen.assetId)
  }
  // The key can be there without its record, and then there is no asset to narrow by.
  if (chosen.recurringCostId && !chosen.assetId && cost) rules.assetId = onlyWith(asset, 'assetId', cost.assetId)
  // The chosen asset goes before that of the cost. If asset 4 belongs to a site of unit 2, the
  // list of units keeps just unit 2.
  const site = (chosenAsset ?? cost?.asset)?.site
  if (!chosen.organizationalUnitId && site) {
    rules.organizationalUnitId = onlyWith(organizationalUnit, 'organizationalUnitId', site.organizationalUnitId)
  }
  return rules
}
