/*
 * Serves the costs of assets, singly and by month, and describes the cards that show them. Both
 * handlers book costs before they read. A request for single costs then goes one of three ways:
 * totals for charts, plain rows, or rows with their asset filled in. The cards refer to resources
 * and to each other by name, and the figures beside the list are tied to the chosen row by its
 * assetId.
 */
import type { Call } from '../../call.ts'
import type { Card } from '../../definitions/card.ts'
import { expandsFor, schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  day,
  hasStatus,
  kind,
  type Kind,
  kindNamed,
  lookUp,
  managers,
  money,
  month,
  number,
  referTo,
  text,
} from '../../definitions/kind.ts'
import { rowLines } from '../../definitions/related.ts'
import { tile, tileRows } from '../../definitions/tile.ts'
import { complete } from '../../editing.ts'
import { json } from '../../http.ts'
import type { Row } from '../../query.ts'
import { list } from '../../resources.ts'
import { assetCosts, monthlyCosts } from './assetCosts.ts'
import { bookCosts } from './transactions.ts'

/** Cards about the asset of the chosen row. */
const assetCards = ['AssetDriverHistory', 'AssetPmSummary', 'AssetWorkHistory', 'AssetReportingAndAnalytics']

/** What the chosen asset has cost this year. */
const categoriesChart = {
  name: 'Chart',
  title: 'Costs This Year ($)',
  type: 'NONE',
  data: { service: 'analytics', resource: 'assetcosts', foreignKeyId: 'assetId', operation: {} },
  parameters: { currentYear: true },
  series: {
    type: 'pie',
    field: 'cost',
    aggregate: { aggregate: 'sum', field: 'category' },
    labels: { visible: false },
  },
  details: { view: 'asset-costs-list', filterProperty: 'category' },
}

/** The figures of one asset, beside the list. One of them is a view of its own. */
const summary = (kinds: Kind[]) => ({
  datasource: {
    data: {
      service: 'analytics',
      resource: 'monthlycosts',
      operation: {
        filter: { logic: 'and', filters: [] },
        orderBy: [{ field: 'monthlyCostId', dir: 'desc' }],
        amount: 12,
      },
      foreignKeyId: 'assetId',
    },
  },
  listFields: ['asset.primaryAssetIdentifier', 'category', 'cost'],
  container: {
    rows: [
      ...tileRows(
        [
          [
            tile({ title: 'Cost This Month ($)', counts: 'MonthlyCost', field: 'cost', by: 'assetId' })(kinds),
            tile({ title: 'Work Orders', counts: 'WorkOrder', by: 'assetId', opens: 'work-orders-list' })(kinds),
          ],
          [{ definition: 'asset-requests-figure' }],
        ],
        '140px',
      ).rows,
      ...tileRows([[categoriesChart]], '460px').rows,
      ...assetCards.map((name) => ({ row: name, columns: [{ column: `${name}-1`, width: '100%', view: { name } }] })),
    ],
  },
})

/**
 * Both cost lists are made here. What more holds is spread last in the view, so it can add a
 * setting, as currentYear for the list of this year, or replace one.
 */
const costList = (name: string, title: string, more: object = {}): Card => ({
  name,
  title,
  for: managers,
  section: 'analytics',
  icon: 'analytics',
  view: (kinds) => {
    const costs = kindNamed('AssetCost', kinds)
    // There are no conditions to begin with, and the largest cost comes first. The expands are
    // added below, as they depend on the kinds.
    const operation = { filter: { logic: 'and', filters: [] }, orderBy: [{ field: 'cost', dir: 'desc' }] }
    return {
      name: 'AnalyticsList',
      title,
      type: 'LIST',
      // Each row is about an asset, whose custom fields and meters become columns.
      schema: { ...schemaOf(costs, kinds), entityName: 'Vantrel.Asset', entityId: 'assetId' },
      data: {
        service: 'analytics',
        resource: 'assetcosts',
        operation: { ...operation, expands: expandsFor(costs, kinds) },
      },
      details: { view: 'asset-details', key: 'assetId' },
      mobile: {
        list: {
          rows: rowLines([
            ['asset.primaryAssetIdentifier', 'category'],
            ['workReason.name', 'cost'],
            ['transactionDate', 'systemCode.description'],
          ]),
        },
      },
      queryable: true,
      showSaveFilter: true,
      showExport: true,
      summary: summary(kinds),
      ...more,
    }
  },
})

/**
 * Expects the costs to be booked already, as listCosts does before it comes here.
 */
const listTotals = ({ fleet, query, clock }: Call) => {
  const { data, total } = fleet.records.list('AssetCost', query, clock)
  // Each group is copied and its items are set to undefined, which JSON leaves out. The aggregates
  // go out without the rows behind them, and the groups that the list returned stay as they were.
  const groups = [data].flat().map((group: Row) => ({ ...group, items: undefined }))
  return json(groups, 200, { 'vantrel-total-count': String(total) })
}

/** Rows that bring their asset also show its photo, its meters and its custom fields. */
const listCosts = (call: Call) => {
  // Booked before the ways part, so that all three read the same costs.
  bookCosts(call)
  // Without groups in the query the empty array lets the tests below run as they are.
  const { groupBy = [], expands } = call.query
  // Charts ask for "Sum(cost)" and want nothing else: a few groups may hold fifty thousand rows.
  if (groupBy.some(({ aggregates }) => aggregates?.some(({ operation }) => operation))) return listTotals(call)
  // No expands means that no asset is asked for, so the rows go out plain and the work for each
  // asset is spared.
  if (!expands) return list('AssetCost', call)

  const { records } = call.fleet
  // Holds one description for each asset, shared by its rows: ten costs of one asset complete it
  // once, not ten times.
  const assets = new Map<unknown, Row>()
  const describe = (assetId: unknown) => {
    const found = records.find('Asset', assetId)
    // What it has cost stays when an asset is gone.
    if (!found) return {}
    // The query is emptied because it is about costs, and its filter and expands would otherwise
    // go along to the asset.
    const asset = complete('Asset', found, { ...call, query: {} })
    // Its readings and the values of its custom fields.
    const columns = Object.entries(asset).filter(([name]) => name.includes('_'))
    // Groups may hold fifty thousand rows, whose tables show no more of it.
    const { primaryAssetIdentifier, name, photoDocumentId } = asset
    // Rows within groups get two fields of the asset, ungrouped rows get all of it.
    const shown = groupBy.length ? { primaryAssetIdentifier, name } : asset
    // The photo and the columns with an underscore in their names stand beside the asset, at the
    // top of the row, whether or not there are groups.
    return { asset: shown, photoDocumentId, ...Object.fromEntries(columns) }
  }
  const { data, total } = records.list('AssetCost', call.query, call.clock)
  // A grouped answer holds groups with items, another holds the rows themselves. Both become one
  // run of rows here, with one level of items opened.
  for (const row of [data].flat().flatMap((one: Row) => (Array.isArray(one.items) ? one.items : one))) {
    // An asset that is gone is described by an empty object. That is not nullish, so it is
    // remembered too and not looked up again.
    const described = assets.get(row.assetId) ?? describe(row.assetId)
    assets.set(row.assetId, described)
    // The rows are filled in place, so data already holds the result, in its groups or without
    // them.
    Object.assign(row, described)
  }
  return json(data, 200, { 'vantrel-total-count': String(total) })
}

/**
 * Booking comes first here too, or the months would lack what it books.
 */
const listMonths = (call: Call) => {
  bookCosts(call)
  return list('MonthlyCost', call)
}

/**
 * The rows of both kinds come from functions in figures. The actions cover the GET routes of these
 * kinds, which is how booking gets in before the reading.
 */
export const costs: Feature = {
  kinds: [
    kind('AssetCost', 'analytics', 'assetCosts', {
      entityId: 376,
      isNeverTemplated: true,
      figures: assetCosts,
      references: referTo('OrganizationalUnit'),
      fields: {
        assetId: lookUp('Asset', 'Asset', { column: true }),
        year: number('Year', { column: true }),
        month: month('Month', { column: true }),
        transactionDate: day('Date', { column: true }),
        category: text('Category', { column: true }),
        workReasonId: lookUp('Work Reason Code', 'WorkReason'),
        systemCodeId: lookUp('System Code', 'SystemCode'),
        hours: number('Hours', { column: true }),
        cost: money('Cost', { column: true }),
      },
      columns: { 'workReason.name': text('Work Reason'), 'systemCode.description': text('System') },
    }),
    kind('MonthlyCost', 'analytics', 'monthlyCosts', { figures: monthlyCosts, references: referTo('Asset') }),
  ],
  cards: [
    costList('asset-costs-list', 'Asset Costs'),
    costList('current-asset-costs-list', 'Asset Costs This Year', { currentYear: true }),
    {
      name: 'asset-requests-figure',
      title: 'Open Work Requests',
      for: managers,
      view: tile({
        title: 'Open Work Requests',
        counts: 'WorkRequest',
        where: [hasStatus('Open')],
        by: 'assetId',
        opens: 'work-requests-list',
      }),
    },
  ],
  actions: { 'GET analytics/assetcosts': listCosts, 'GET analytics/monthlycosts': listMonths },
}
