import { allOf, removeFilter, requiredEntries } from '../../core/api/query'
import { conditionsOf, isGroup } from '../../core/api/recordFilter'
import { savedOperation } from '../../core/savedQueries'
import type { InputResource } from '../../core/schema'
import type { CardConfiguration, CardConfigurationSection, DataRecord, QueryFilter } from '../../core/types'
import type { ViewDefinition } from '../../core/views'

/** The charts of what an asset, a unit or all units have cost. */
export interface CostSummaryDefinition extends ViewDefinition {
  charts: ChartDefinition[]
  /** What people can set. */
  configuration?: { sections: { sectionName: string; title: string; resource: DataRecord }[] }
  resources: { asset?: InputResource; organizationalUnit?: InputResource }
  export?: { exportTypes?: string[] }
}

interface ChartDefinition {
  /** The heading of the section that holds it. */
  category: string
  title: string
  subtitle?: string
  /** Where its costs are read. */
  url: string
  type: string
  /** The field that identifies a slice, and those that name it. */
  displayId?: string
  display?: string[]
  /** The names of the filters that it goes by. */
  uses?: string[]
  cardConfigurationSection?: string
  details?: { view?: string; schema?: string }
}

export type Filters = Record<string, QueryFilter | undefined>

/** A chart with what it is filtered by for now. */
export interface CostSummaryChart extends ChartDefinition {
  operations: Filters
  configuration?: CardConfigurationSection
}

export const sectionOf = (configuration: Partial<CardConfiguration> | undefined, name?: string) =>
  configuration?.cardConfigurationSections?.find(({ sectionName }) => sectionName === name)

function entriesOf(configuration: Partial<CardConfiguration> | undefined, name: string) {
  const section = sectionOf(configuration, name)
  return requiredEntries(section && savedOperation(section.query)?.filter)
}

/** The asset or the unit that the configuration is about. */
export function configuredSubject(configuration: Partial<CardConfiguration> | undefined, field: string) {
  const found = entriesOf(configuration, 'general').find((entry) => !isGroup(entry) && entry.field === field)
  return found && !isGroup(found) && typeof found.value === 'number' ? found.value : undefined
}

/** What people have set in a section, without the asset or the unit. */
export function editableValue(configuration: Partial<CardConfiguration> | undefined, name: string, subject: string) {
  const section = sectionOf(configuration, name)
  const operation = (section && savedOperation(section.query)) ?? {}
  return JSON.stringify({ operation: removeFilter(operation, subject) })
}

const isPeriod = (entry: QueryFilter['filters'][number]) =>
  conditionsOf(allOf(entry)).every(({ field }) => field === 'transactionDate')

export const configuredFilters = (configuration?: Partial<CardConfiguration>): Filters => ({
  transactionDatesFilter: allOf(...entriesOf(configuration, 'general').filter(isPeriod)),
  workReasonsFilter: allOf(...entriesOf(configuration, 'workReasonCostDetails')),
  maintenanceCodesFilter: allOf(...entriesOf(configuration, 'maintenanceCodeCostDetails')),
})

/** What all costs of a chart have in common. */
export const conditionsIn = (filters: Filters) => Object.values(filters).flatMap((filter) => requiredEntries(filter))
