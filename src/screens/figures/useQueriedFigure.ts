import { computed, ref, shallowRef, watch } from 'vue'
import { addFilter, fillValues, narrow, requiredEntries, withFieldPaths } from '../../core/api/query'
import { messages } from '../../core/messages'
import type { ViewProps } from '../../core/plugs'
import { fetchSavedQueries, savedOperation, type SavedQuery } from '../../core/savedQueries'
import { useCards } from '../../core/stores/cards'
import { useEntities } from '../../core/stores/entities'
import { useUser } from '../../core/stores/user'
import type { CardParameters, QueryCondition, QueryOperation } from '../../core/types'
import { useEntityActions } from '../../core/useEntityActions'
import { deepCopy } from '../../core/values'
import type { FigureDefinition } from '../../core/views'
import { fetchTableSchema } from '../rows/fetchTableSchema'
import { rememberedQuery, rememberQuery } from '../rows/listPlace'
import { useLiveFigure } from './useLiveFigure'

interface Reading<Figure> {
  /** Asks the service. */
  read: (query: QueryOperation) => Promise<Figure>
  /** Whether a host has kept such a figure from the last time. */
  isFigure: (value: unknown) => value is Figure
  /** Turns a saved query into one for the records of the figure, where it was saved for others. */
  adapt?: (saved: QueryOperation) => QueryOperation
  /** Offers what the person has saved, and not what others share. */
  ownQueriesOnly?: boolean
}

/** One part of a figure, as a slice: what it is called, and what its records have in common. */
interface Part {
  name: string
  conditions: QueryCondition[]
  /** What was asked for, if more than the view says. */
  asked?: QueryOperation
}

/**
 * A live figure of a view, for the record that it belongs to. People may choose a saved query for it, and it leads to
 * the records behind it.
 */
export function useQueriedFigure<Figure>(
  props: ViewProps & { view: FigureDefinition },
  emit: (event: 'view-updated', parameters: CardParameters) => void,
  { read, isFigure, adapt = (saved) => saved, ownQueriesOnly }: Reading<Figure>,
) {
  const user = useUser()

  const titles = computed<string[]>(() => props.view.subtitles ?? (props.view.title ? [props.view.title] : []))
  const name = computed(() => titles.value.join(' '))

  const queries = shallowRef<SavedQuery[]>()
  const queryId = ref(props.parameters?.queryId ?? rememberedQuery(name.value) ?? null)
  const chosen = computed(() => queries.value?.find((query) => query.queryId === queryId.value))

  const operation = computed(() => {
    const { data, parameters } = props.view
    const saved = chosen.value && savedOperation(chosen.value)
    const asked = saved ? narrow(adapt(deepCopy(saved)), requiredEntries(data?.operation?.filter)) : data?.operation

    const resolved = fillValues(deepCopy(asked ?? {}), props.parameters?.item, null, user.data)
    delete resolved.groupBy
    if (!data?.foreignKeyId || !parameters || !('contentId' in parameters)) return resolved
    // A record without a key, as one that isn't stored yet, has none of them; not all.
    return addFilter(resolved, data.foreignKeyId, 'eq', parameters.contentId ?? null)
  })

  /** Names of columns stand for paths, but those of custom fields may hold a "_", too: only their schema tells them. */
  async function withPaths(query: QueryOperation) {
    if (!/"(field|alternateField)":"[^"]*_/.test(JSON.stringify(query))) return query
    const { entity, searchAndSelect } = props.view
    const entityName = `Vantrel.${searchAndSelect?.entity ?? entity}`
    const found = await useEntities().fetchEntityAdvanced({ entityName })
    return withFieldPaths(query, found ? await fetchTableSchema(found) : undefined)
  }

  const isQueryKnown = computed(() => !queryId.value || queries.value !== undefined)
  const kept = props.parameters?.value
  const { figure, failed, refresh } = useLiveFigure(
    () => (isQueryKnown.value ? operation.value : undefined),
    async (query) => read(await withPaths(query)),
    isFigure(kept) ? kept : undefined,
  )

  useEntityActions(({ action, entityName }) => {
    const isCounted = props.view.entity && entityName === `Vantrel.${props.view.entity}`
    if (isCounted && ['create', 'update', 'delete'].includes(action)) refresh()
  })

  // Whoever shows the figure may keep these for the next time.
  watch(figure, (value) => {
    if (value !== undefined && value !== props.parameters?.value) emit('view-updated', { ...props.parameters, value })
  })
  watch(queryId, (queryId) => {
    rememberQuery(name.value, queryId)
    emit('view-updated', { ...props.parameters, queryId, value: undefined })
  })

  async function readQueries(entity?: string) {
    try {
      const saved = entity ? await fetchSavedQueries(entity) : []
      queries.value = ownQueriesOnly ? saved.filter(({ personId }) => personId === user.data?.personId) : saved
    } catch (failure) {
      queries.value = []
      messages.showErrorMessage(failure)
    }
  }
  void readQueries(props.view.searchAndSelect?.entity)

  /** The card with the records behind the figure, or behind one part of it, if the person may open it. */
  function listBehind(part?: Part) {
    const { details } = props.view
    if (!details || !useCards().isAllowed(details.view)) return undefined
    const asked = details.operation ?? { ...(part?.asked ?? operation.value), page: 1, amount: 10 }
    const names = [name.value, part?.name, props.parameters?.itemName, chosen.value?.name]
    const parameters: CardParameters = {
      operation: part ? narrow(asked, part.conditions) : asked,
      figure: names.filter(Boolean).join(', '),
    }
    return { card: details.view, parameters }
  }

  return { titles, queries, queryId, figure, failed, refresh, listBehind }
}
