import { computed, ref, shallowRef, watch } from 'vue'
import { allOf, equals, narrow } from '../../core/api/query'
import { contentIdOf } from '../../core/cardParameters'
import type { ViewProps } from '../../core/plugs'
import { savedOperation } from '../../core/savedQueries'
import { useCards } from '../../core/stores/cards'
import { useLayout } from '../../core/stores/layout'
import { reportAddress } from '../../lists/export/reportAddress'
import { rememberedPlace, rememberPlace } from '../../screens/rows/listPlace'
import {
  conditionsIn,
  configuredFilters,
  configuredSubject,
  editableValue,
  type CostSummaryChart,
  type CostSummaryDefinition,
  type Filters,
  sectionOf,
} from './costSummaryView'

/** The field of a cost with the key of the record that a summary is about, and the filter that charts know it by. */
const subjects = {
  asset: { field: 'assetId', filter: 'assetFilter' },
  organizationalUnit: { field: 'organizationalUnitId', filter: 'organizationalUnitFilter' },
}

/**
 * What the cost summaries of assets and of units share: the charts with all that they are filtered by, and what people
 * can set.
 *
 * @param applySubject is told which record a configuration is about that has just been applied, or that it is about none
 */
export function useCostSummary(
  { view, parameters }: ViewProps & { view: CostSummaryDefinition },
  kind: keyof typeof subjects,
  applySubject: (id?: number) => void,
) {
  const { field, filter } = subjects[kind]
  const cards = useCards()
  /** Whoever comes back from a slice finds the charts that have led there. */
  const opened = rememberedPlace(view.name)?.parameters ?? parameters
  /** The asset or the unit. */
  const id = ref(contentIdOf(opened))
  const configuration = shallowRef(opened?.query)
  /** What would open the card as it shows now. */
  const shown = computed(() => ({ contentId: id.value, query: configuration.value }))
  watch(shown, (parameters) => rememberPlace({ list: view.name, row: 0, parameters }))
  /** Counts how often the charts have begun anew. */
  const chartsKey = ref(0)

  const filters = computed<Filters>(() => ({
    [filter]: id.value === undefined ? undefined : allOf(equals(field, id.value)),
    ...configuredFilters(configuration.value),
  }))

  const charts = computed(() =>
    view.charts.map((chart): CostSummaryChart => ({
      ...chart,
      operations: Object.fromEntries((chart.uses ?? []).map((name) => [name, filters.value[name]])),
      configuration: sectionOf(configuration.value, chart.cardConfigurationSection),
    })),
  )

  watch(
    () => cards.latestCardConfig,
    (applied) => {
      if (applied?.card !== view.name) return
      configuration.value = applied?.configuration
      applySubject(configuredSubject(configuration.value, field))
    },
  )

  function openConfigurationPanel() {
    useLayout().openConfigurationPanel({
      ...view.configuration,
      card: view.name,
      contentId: configuration.value?.cardConfigurationId,
      configuration: configuration.value,
      // What is applied must be about the same asset or unit.
      subject: { field, value: id.value },
    })
  }

  /** What `CostSummaryCommands` goes by, whatever the summary is about. */
  const commands = computed(() => {
    const { service, resource, operation } = view.data ?? {}
    return {
      configure: openConfigurationPanel,
      exportTypes: view.export?.exportTypes,
      costsAddress: reportAddress(`/${service}/${resource}`, narrow(operation, conditionsIn(filters.value))),
      parameters: shown.value,
    }
  })

  /** What people have set, for the card to say so. */
  const applied = computed(() =>
    (view.configuration?.sections ?? []).flatMap(({ sectionName, title, resource }) => {
      const value = editableValue(configuration.value, sectionName, field)
      return savedOperation({ value })?.filter?.filters.length ? [{ title, resource, value }] : []
    }),
  )

  return { id, applied, charts, chartsKey, commands }
}
