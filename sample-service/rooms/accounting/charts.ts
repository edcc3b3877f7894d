/*
 * Defines four charts and the card that shows them to managers. The charts are plain data: each
 * names the service and resource to ask, the operation to send, how the series is drawn, and the
 * list that opens for details. No figures are reckoned here; they come from the resources that the
 * charts name.
 */
import type { Feature } from '../../definitions/feature.ts'
import { managers } from '../../definitions/kind.ts'
import { tileRows } from '../../definitions/tile.ts'

/**
 * Shared by the three charts without labels; the chart of asset states sets its own.
 */
const labels = { visible: false }
/**
 * Turns names into the form that queries take: "Asset", "Checkpoint" becomes [{ name: 'Asset' }, {
 * name: 'Checkpoint' }].
 */
const expands = (...names: string[]) => names.map((name) => ({ name }))

/**
 * Counts assets by the name of their disposition, which is why `Disposition` is expanded. The
 * series writes the path with "_", the details with ".".
 */
const assetStates = {
  name: 'Chart',
  title: 'Assets by State',
  type: 'NONE',
  entity: 'Asset',
  searchAndSelect: { entity: 'Asset' },
  data: {
    service: 'assets',
    resource: 'assets',
    operation: { filter: { logic: 'and', filters: [] }, expands: expands('Disposition', 'Site') },
  },
  series: {
    type: 'column',
    field: 'assetId',
    aggregate: { aggregate: 'count', field: 'disposition_dispositionName' },
    labels: { visible: true },
  },
  category: { field: 'category' },
  details: { view: 'assets-list', filterProperty: 'disposition.dispositionName' },
}

/**
 * Follows the same pattern for checkpoints: the type name that is counted belongs to the expanded
 * `Checkpoint`, and `filterProperty` names the same field for the list.
 */
const pmStates = {
  name: 'PmStatusChart',
  title: 'PM Status',
  type: 'NONE',
  searchAndSelect: { entity: 'Asset' },
  data: {
    service: 'maintenance',
    resource: 'assetpmcheckpoints',
    operation: { filter: { logic: 'and', filters: [] }, expands: expands('Asset', 'Checkpoint') },
  },
  series: {
    type: 'pie',
    field: 'assetId',
    aggregate: { aggregate: 'count', field: 'checkpoint_pmCheckpointTypeName' },
    labels,
  },
  details: { view: 'asset-pm-checkpoints-list', filterProperty: 'checkpoint.pmCheckpointTypeName' },
}

/**
 * Reads single costs and leaves out those of the category "Disposal", as the title says. The month
 * is the category and the year the second field, so the same months of different years can be set
 * side by side.
 */
const costsByYear = {
  name: 'MultiYearLineChart',
  title: 'Costs Without Disposal ($)',
  type: 'NONE',
  searchAndSelect: { entity: 'Asset' },
  data: {
    service: 'analytics',
    resource: 'assetcosts',
    operation: { filter: { logic: 'and', filters: [{ field: 'category', operator: 'neq', value: 'Disposal' }] } },
  },
  parameters: { currentYear: true, yearsBack: 2 },
  series: { type: 'line', field: 'cost', secondaryField: 'year', axisLabelFormat: 'N0', labels },
  category: { field: 'month' },
  details: { view: 'asset-costs-list', filterProperty: 'month' },
}

/**
 * Reads the monthly totals, where a row without an asset stands for the whole fleet. Without the
 * `isnull` condition the rows of the assets would come in too, and the same costs would count
 * twice. The first year is worked out once, when the module loads: in 2030 it is 2028.
 */
const fleetCosts = {
  name: 'DemoChart',
  title: 'All Costs ($)',
  type: 'NONE',
  data: {
    service: 'analytics',
    resource: 'monthlycosts',
    operation: {
      filter: {
        logic: 'and',
        filters: [
          { field: 'assetId', operator: 'isnull' },
          { field: 'year', operator: 'gte', value: new Date().getFullYear() - 2 },
        ],
      },
      groupBy: [{ field: 'year', dir: 'asc' }],
      orderBy: [{ field: 'month', dir: 'asc' }],
    },
  },
  parameters: { currentYear: false },
  series: { type: 'line', field: 'cost', labels },
  category: { field: 'month' },
  // The costs behind the totals all belong to an asset: the condition of the chart would find none.
  details: {
    view: 'asset-costs-list',
    filterProperty: 'month',
    operation: { filter: { logic: 'and', filters: [] } },
  },
}

/** What people who look after the fleet want to see at a glance. */
export const charts: Feature = {
  cards: [
    {
      name: 'fleet-charts',
      title: 'Charts',
      for: managers,
      section: 'analytics',
      icon: 'chart',
      // Lays the four charts out in two rows of two, so a width of 50% fills each row.
      container: () =>
        tileRows(
          [
            [assetStates, pmStates],
            [costsByYear, fleetCosts],
          ],
          '50%',
        ),
      // Gives a single chart, the asset states, while the container holds all four.
      view: () => assetStates,
    },
  ],
}
