/*
 * Adds up what assets have cost into the charts of two report cards, one for a single asset and
 * one for an organizational unit, and serves the lists that a slice leads to. A chart handler
 * books the costs, reads the filtered rows through chosen, groups them by a field, sums each group
 * and sorts the result. The cards name routes, schemas and sections as plain text, so kinds, cards
 * and actions have to change together. The handlers hold no totals between calls: each works them
 * out anew.
 */
import { type Call, parameter } from '../../call.ts'
import { type Card, detailsCard } from '../../definitions/card.ts'
import { expandsFor, schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  day,
  type Field,
  is,
  kind,
  type Kind,
  kindNamed,
  lookUp,
  managers,
  money,
  number,
  referTo,
  type Sources,
  text,
} from '../../definitions/kind.ts'
import { rowLines } from '../../definitions/related.ts'
import type { Row } from '../../query.ts'
import { list } from '../../resources.ts'
import { assetCosts } from './assetCosts.ts'
import { byMonth, groupsOf } from './groups.ts'
import { bookCosts } from './transactions.ts'
import { nameOf, sum } from './workCosts.ts'

/** The costs that a chart asks for. */
const chosen = (call: Call): Row[] => {
  // Booking has to come before reading, or the list below would miss what it books.
  bookCosts(call)
  const { fleet, query, clock } = call
  // Only the filter is passed on, so an order, a page size or a grouping in the query cannot
  // change which rows are summed. The list may answer with one row or many, and flat makes an
  // array of either.
  return [fleet.records.list('AssetCost', { filter: query.filter }, clock).data].flat()
}

/** The largest costs first, each with what names it. */
const slices = (field: string, describe: (records: Sources, id: unknown) => Row) => (call: Call) => {
  // The rows are held so that the slices and the total come from one reading and agree with each
  // other.
  const rows = chosen(call)
  const data = groupsOf(rows, field).map((group) => {
    // The rows of a group share this value, so the first one speaks for all of them.
    const id = group[0][field]
    // The cost comes last in the object, so nothing that describe returns can replace it. Two rows
    // of 40 and 60 for one work reason give a slice of 100.
    return { [field]: id, ...describe(call.fleet.records, id), cost: sum(group, 'cost') }
  })
  // For costs of 100 and 250 the difference is 150, above zero, which puts 250 first.
  return { data: data.toSorted((one, other) => other.cost - one.cost), total: sum(rows, 'cost') }
}

/**
 * Works as slices does, but groups by two fields at once, so that March of one year is not added
 * to March of the next. Nothing needs describing, as year and month name the point themselves.
 */
const months = (call: Call) => {
  const data = groupsOf(chosen(call), 'year', 'month').map((group) => {
    return { year: group[0].year, month: group[0].month, cost: sum(group, 'cost') }
  })
  // The order is by month here, not by cost as in slices, since a line is read along time.
  return { data: data.toSorted(byMonth), divisor: 12 }
}

/**
 * The query plays no part in this: the range spans all the costs that assetCosts yields. There
 * must be at least one, as reduce has no starting value here and throws on an empty array.
 */
const dateRange = (call: Call) => {
  bookCosts(call)
  // The dates are compared as text. That follows time only while the year comes first and month
  // and day are padded, as in 2024-03-05.
  const dates = assetCosts(call.fleet.records).map(({ transactionDate }) => String(transactionDate))
  // The same dates are gone through twice, with end at 0 and then at 1. In the first pass a date
  // is taken when it is smaller, in the second when it is not. With 2024-03-05 followed by
  // 2023-11-20, the first pass moves on to 2023-11-20 and the second stays at 2024-03-05.
  const [first, last] = [dates, dates].map((all, end) =>
    all.reduce((one, other) => (other < one === !end ? other : one)),
  )
  return { transactionDateBegin: first, transactionDateEnd: last }
}

/** The tables of a page name no related records: they come along by themselves. */
const withRecords = (name: string) => (call: Call) => {
  bookCosts(call)
  // This kindNamed belongs to the records and needs the name alone. It hides the imported one,
  // which takes the kinds as its second argument.
  const { kinds, kindNamed } = call.fleet.records
  // The query is spread last, so expands that it brings along replace the default ones. Call and
  // query are copied here, not altered.
  return list(name, { ...call, query: { expands: expandsFor(kindNamed(name), kinds), ...call.query } })
}

/** What was filled into the assets, by fluid. */
const usagesOf = (field: string) => (call: Call) => {
  // This reads usages and not costs, so nothing is booked first.
  const { records } = call.fleet
  const id = parameter(call, field)
  // The text "null" stands for no choice and leaves the filter empty, which takes in the usages of
  // all assets. Another id arrives as text and is compared as a number. A unit is matched by way
  // of the asset's site.
  const filter = id === 'null' ? {} : is(field === 'assetId' ? field : 'asset.site.organizationalUnitId', Number(id))
  const usages = [records.list('FluidUsageItem', { filter }, call.clock).data].flat()
  // The measure belongs to the part, so quantities are added within one part and never across
  // different measures.
  return groupsOf(usages, 'partId').map((group) => {
    // A part that cannot be found leaves the fluid undefined, while its quantity and cost still
    // count.
    const { description, measureId } = records.find('Part', group[0].partId) ?? {}
    return {
      fluid: description,
      quantity: sum(group, 'quantity'),
      measure: nameOf(records, 'Measure', measureId, 'measureName'),
      totalCost: sum(group, 'totalCost'),
    }
  })
}

/**
 * Makes the rows of FuelTypeCount from the assets, in three steps: choose the assets, reduce each
 * to its unit and fuel name, then count the equal pairs.
 */
const assetsByFuel = (records: Sources) => {
  // Assets without a fuel type are left out, not counted under an empty name.
  const fuelled = records.all('Asset').filter(({ partTypeId }) => partTypeId)
  const rows = fuelled.map(({ siteId, partTypeId }) => ({
    organizationalUnitId: records.find('Site', siteId)?.organizationalUnitId,
    fuelTypeName: nameOf(records, 'PartType', partTypeId, 'partTypeName'),
  }))
  // The id is the place in this list, counted from 1, so it can pass to another row when assets
  // change. Three assets with the same unit and fuel give one row with numberofAssets 3, and the
  // first of them brings both names.
  return groupsOf(rows, 'organizationalUnitId', 'fuelTypeName').map((group, index) => ({
    fuelTypeCountId: index + 1,
    ...group[0],
    numberofAssets: group.length,
  }))
}

/**
 * The urls of the charts and the routes of the actions are both built from this, which keeps them
 * alike.
 */
const rollup = 'accounting/costsummaryrollup'

/** The charts of a cost summary, each with the card and the schema that its slices lead to. */
const charts = (subject: string, costsCard: string, codeCard = costsCard) => {
  // The subject is the one filter that differs between the two summaries.
  const uses = [subject, 'transactionDatesFilter', 'workReasonsFilter', 'maintenanceCodesFilter']
  // This is the name of CostSummaryRollupCostWorkReason in another spelling, the kind whose rows
  // costsCard lists.
  const schema = 'cost-summary-rollup-cost-work-reason'
  // With assetFilter the Assets pie is left out, as that summary is about one asset already: it
  // has three charts, the fleet has four. A codeCard applies to the Systems pie alone; without
  // one, that pie leads to costsCard like the others.
  return [
    {
      category: 'Where the Money Went',
      title: 'Work Reasons',
      url: `/${rollup}/workreasons`,
      type: 'pie',
      displayId: 'workReasonId',
      display: ['workReason'],
      uses,
      cardConfigurationSection: 'workReasonCostDetails',
      details: { view: costsCard, schema },
    },
    {
      category: 'Where the Money Went',
      title: 'Systems',
      url: `/${rollup}/maintenancecodes`,
      type: 'pie',
      displayId: 'systemCodeId',
      display: ['maintenanceCode', 'maintenanceCodeDescription'],
      uses,
      cardConfigurationSection: 'maintenanceCodeCostDetails',
      details: { view: codeCard, schema },
    },
    ...(subject === 'assetFilter'
      ? []
      : [
          {
            category: 'Where the Money Went',
            title: 'Assets',
            subtitle: 'Those that have cost most',
            url: `/${rollup}/assets`,
            type: 'pie',
            displayId: 'assetId',
            display: ['primaryAssetIdentifier', 'name'],
            uses,
            cardConfigurationSection: 'general',
            details: { view: costsCard, schema },
          },
        ]),
    { category: 'Over the Years', title: 'Costs by Month', url: `/${rollup}/months`, type: 'line', uses },
  ]
}

/** What people may set, by the sections that the charts go by. */
const section = (sectionName: string, title: string, field: string) => ({
  sectionName,
  title,
  resource: { schema: 'asset-cost', showFilter: true, filterAllowedFields: [field] },
})
/**
 * The section names have to equal the cardConfigurationSection of the charts, or a chart would
 * point to settings that are not here.
 */
const configuration = {
  sections: [
    section('general', 'Period', 'transactionDate'),
    section('workReasonCostDetails', 'Work Reasons', 'workReason.name'),
    section('maintenanceCodeCostDetails', 'Systems', 'systemCode.description'),
  ],
}

/**
 * What more returns is spread last, so it adds the charts and resources and could replace a
 * setting above it. It is a function because the kinds are known only when the view is built.
 */
const summaryCard = (name: string, title: string, more: (kinds: Kind[]) => object): Card => ({
  name,
  title,
  for: managers,
  section: 'analytics',
  icon: 'money',
  // An applied configuration finds the card by the name of its view.
  view: (kinds) => ({
    name,
    title,
    type: 'REPORT',
    configuration,
    // The costs behind the charts.
    data: {
      service: 'analytics',
      resource: 'assetcosts',
      operation: { expands: expandsFor(kindNamed('AssetCost', kinds), kinds) },
    },
    export: { exportTypes: ['csv', 'xml', 'json'] },
    ...more(kinds),
  }),
})

/** The costs behind a slice, below what they are about. */
const costsCard = (name: string, title: string, topSummaryDetail: object, details: object): Card => ({
  name,
  title,
  for: managers,
  view: (kinds) => {
    // The list takes its service and resource from this kind. Lower case turns costsByWorkReason
    // into costsbyworkreason, as the GET action below spells it.
    const costs = kindNamed('CostSummaryRollupCostWorkReason', kinds)
    // In the schema, entityId is set after the spread and so wins over one that the kind brings:
    // rows are identified by their asset.
    return {
      name: 'AnalyticsList',
      title,
      type: 'LIST',
      schema: { ...schemaOf(costs, kinds), entityId: 'assetId' },
      data: {
        service: costs.area,
        resource: costs.resource.toLowerCase(),
        operation: { orderBy: [{ field: 'cost', dir: 'desc' }], expands: expandsFor(costs, kinds) },
      },
      details,
      topSummaryDetail,
      showSummary: false,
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
      showExport: true,
    }
  },
})

/**
 * Used for the selected asset as well as for the rows to choose from, so both read alike, with a
 * space between identifier and name.
 */
const assetLabel = [{ field: 'primaryAssetIdentifier' }, { text: ' ' }, { field: 'name' }]

const label = (title: string, more: object = {}) => ({ title, inputType: 'InputLabel', ...more })
/**
 * Both lists of costs show this. It reads the filter of the operation, not a field of the record,
 * and says "All" when no dates are set.
 */
const dates = {
  inputType: 'InputDateRepresentation',
  title: 'Dates',
  dataSource: 'operation.transactionDatesFilter.filters',
  nullMessage: 'All',
}

/** A kind of its own for each schema that cost summaries name: their rows are always the same costs. */
const costRows = (name: string, resource: string, fields: Record<string, Field>, entityId?: number) =>
  kind(name, 'accounting', resource, {
    entityId,
    key: 'assetCostId',
    isNeverTemplated: true,
    figures: assetCosts,
    references: referTo('OrganizationalUnit'),
    fields: {
      assetId: lookUp('Asset', 'Asset', { column: true }),
      transactionDate: day('Date', { column: true }),
      category: text('Category', { column: true }),
      workReasonId: lookUp('Work Reason Code', 'WorkReason'),
      systemCodeId: lookUp('System Code', 'SystemCode'),
      ...fields,
    },
    columns: { 'workReason.name': text('Work Reason'), 'systemCode.description': text('System') },
  })

/**
 * Titles and names are paired by their order, so a change to one list needs the same change in the
 * other.
 */
const [costBeforeTaxes, taxesAndFees, cost] = ['Cost (Excl. Taxes)', 'Taxes and Fees', 'Cost'].map((title) =>
  money(title, { column: true }),
)
/**
 * The names are those that dateRange answers with.
 */
const range = { transactionDateBegin: day('Costs From'), transactionDateEnd: day('Costs Until') }

/** What assets and units have cost, in charts that lead to the single record. */
export const costSummary: Feature = {
  kinds: [
    costRows('CostSummaryRollupCostWorkReason', 'costsByWorkReason', { cost }, 384),
    costRows('CostSummaryRollupAssetCostMaintenance', 'costsByCode', { hours: number('Hours'), costBeforeTaxes }),
    costRows('CostSummaryRollupAssetCostSummaryMaintenance', 'summaryCostsByCode', { taxesAndFees, cost }),
    kind('FleetCostSummaryMaintenanceCodeDetail', 'accounting', 'maintenanceCodeDetails', {
      fields: { organizationalUnitName: text('Organizational Unit'), maintenanceCode: text('Code'), ...range },
    }),
    kind('AssetSummarySpecifications', 'accounting', 'assetSummaries', {
      fields: {
        manufacturerName: text('Make'),
        modelName: text('Model'),
        modelYear: number('Year'),
        purchaseDate: day('Purchased'),
      },
    }),
    // The assets themselves, to be read beside their costs.
    kind('AssetWithCosts', 'accounting', 'assetsWithCosts', {
      entityId: 383,
      key: 'assetId',
      isNeverTemplated: true,
      title: 'Asset with Its Costs',
      shownBy: ['primaryAssetIdentifier'],
      // The kind has no rows of its own: they are the assets, read at each call.
      figures: ({ all }) => all('Asset'),
      fields: {
        primaryAssetIdentifier: text('Asset', { readonly: true }),
        name: text('Name', { readonly: true }),
        modelName: text('Model', { readonly: true }),
        ...range,
      },
    }),
    kind('FuelTypeCount', 'analytics', 'numberOfAssetsForFuelTypeByOU', { figures: assetsByFuel }),
  ],
  cards: [
    summaryCard('asset-cost-summary', 'Asset Cost Summary', (kinds) => ({
      charts: charts('assetFilter', 'asset-cost-summary-costs'),
      resources: {
        asset: {
          service: 'assets',
          resource: 'assets',
          value: 'assetId',
          text: 'primaryAssetIdentifier',
          labels: { selected: { fields: assetLabel }, rows: [{ columns: assetLabel }] },
          operation: {
            filter: { logic: 'and', filters: [is('disposition_status_name', 'Active')] },
            orderBy: [{ field: 'primaryAssetIdentifier', dir: 'asc' }],
            expands: expandsFor(kindNamed('Asset', kinds), kinds),
          },
        },
      },
    })),
    summaryCard('fleet-cost-summary', 'Fleet Cost Summary', () => ({
      charts: charts('organizationalUnitFilter', 'fleet-cost-summary-costs', 'fleet-cost-summary-code'),
      resources: {
        organizationalUnit: {
          service: 'sites',
          resource: 'organizationalunits',
          value: 'organizationalUnitId',
          text: 'organizationalUnitName',
          operation: {
            filter: { logic: 'and', filters: [] },
            orderBy: [{ field: 'organizationalUnitName', dir: 'asc' }],
          },
        },
      },
    })),
    {
      name: 'asset-summary-specifications',
      title: 'Asset',
      for: managers,
      view: () => ({ name: 'content-form', title: 'Asset', type: 'NONE', readonly: true }),
    },
    costsCard(
      'asset-cost-summary-costs',
      'Costs of an Asset',
      {
        name: 'asset',
        mainFilter: 'assetFilter',
        data: { service: 'assets', resource: 'assets', operation: { amount: 1 } },
        properties: { primaryAssetIdentifier: label('Asset'), name: label('Name'), transactionDates: dates },
      },
      { view: 'asset-details', key: 'assetId' },
    ),
    costsCard(
      'fleet-cost-summary-costs',
      'Costs of the Fleet',
      {
        name: 'organizationalUnit',
        mainFilter: 'organizationalUnitFilter',
        data: { service: 'sites', resource: 'organizationalunits', operation: { amount: 1 } },
        displayValues: ['workReason', 'primaryAssetIdentifier'],
        properties: {
          organizationalUnitName: label('Organizational Unit'),
          workReason: label('Work Reason', { shoudDisplayOnlyIfExists: true }),
          primaryAssetIdentifier: label('Asset', {
            shoudDisplayOnlyIfExists: true,
            displayFormat: '{primaryAssetIdentifier} {name}',
          }),
          transactionDates: dates,
        },
      },
      { view: 'asset-cost-summary-details', key: 'assetId' },
    ),
    {
      name: 'fleet-cost-summary-code',
      title: 'Costs of a System',
      for: managers,
      // Slices of the Systems pie in the fleet summary lead here, while its other pies lead to
      // fleet-cost-summary-costs.
      view: () => ({ name: 'CostSummaryMaintenanceCodeDetails', title: 'Costs of a System', type: 'NONE' }),
    },
    detailsCard({
      name: 'asset-cost-summary-details',
      title: 'Asset Costs',
      for: managers,
      shows: 'AssetWithCosts',
      related: [
        {
          lists: 'AssetCost',
          title: 'Costs',
          by: 'assetId',
          rows: [
            ['category', 'cost'],
            ['workReason.name', 'transactionDate'],
          ],
          orderBy: 'transactionDate',
          dir: 'desc',
          opens: 'asset-details',
          key: 'assetId',
        },
      ],
      more: { readonly: true, specificationsView: 'AssetCostSummaryDetailsSpecifications' },
    }),
  ],
  actions: {
    'GET accounting/costsbyworkreason': withRecords('CostSummaryRollupCostWorkReason'),
    'GET accounting/costsbycode': withRecords('CostSummaryRollupAssetCostMaintenance'),
    'GET accounting/summarycostsbycode': withRecords('CostSummaryRollupAssetCostSummaryMaintenance'),
    [`GET ${rollup}/transactiondaterange`]: dateRange,
    [`GET ${rollup}/assetusagesummary`]: usagesOf('assetId'),
    [`GET ${rollup}/fleetusagesummary`]: usagesOf('organizationalUnitId'),
    [`GET ${rollup}/months`]: months,
    [`GET ${rollup}/workreasons`]: slices('workReasonId', (records, id) => ({
      workReason: nameOf(records, 'WorkReason', id, 'name') ?? 'None',
    })),
    [`GET ${rollup}/maintenancecodes`]: slices('systemCodeId', ({ find }, id) => {
      // Costs without a known system code are shown as "None" and have no description.
      const { code, description } = find('SystemCode', id) ?? { code: 'None' }
      return { maintenanceCode: code, maintenanceCodeDescription: description }
    }),
    [`GET ${rollup}/assets`]: slices('assetId', ({ find }, id) => {
      // An asset that is gone has no names here, but its slice stays, so the slices still add up
      // to the total.
      const { primaryAssetIdentifier, name } = find('Asset', id) ?? {}
      return { primaryAssetIdentifier, name }
    }),
  },
}
