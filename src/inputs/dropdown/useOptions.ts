import { computed, ref, shallowReactive, shallowRef, type Ref } from 'vue'
import { isForbidden } from '../../core/api/isRefusal'
import { narrow, resolveOperation, searchFilters } from '../../core/api/query'
import { askUntil } from '../../core/api/whoAsks'
import { messages } from '../../core/messages'
import { useDevice } from '../../core/stores/device'
import { useUser } from '../../core/stores/user'
import type { DataRecord, DataValue, QueryFilter, QueryOperation } from '../../core/types'
import { useGone } from '../../core/useGone'
import { useNewestRequest } from '../../core/useNewestRequest'
import type { DropDownProps, DropDownValue, OptionValue } from './dropDownProps'
import { arrangeOptions, likeliest, matches, optionField, searchedFields } from './option'
import { isOkayToFetch, missingSource, suppressedValues } from './optionQuery'
import { fetchItemList, fetchSingleItem } from './optionReads'

/** Why there is nothing to choose from: a value that the query needs is missing, or its read was refused or failed. */
type Obstacle = 'incomplete' | 'refused' | 'failed'
type Conditions = QueryFilter['filters']

/** So many options are read at once, unless the definition says otherwise. */
const AT_MOST = 1000

export const isSet = (value: unknown) => Boolean(value)

/**
 * The options of a look-up field: handed over by the host or its definition, or read from the service. `onNewList` hears of
 * each new list; what a search finds is no new list.
 */
export function useOptions(
  props: Readonly<DropDownProps>,
  model: Readonly<Ref<DropDownValue | undefined>>,
  onNewList: () => void,
) {
  const device = useDevice()
  const user = useUser()

  const fetched = shallowRef<DataRecord[]>([])
  /** Chosen options that the list lacks. */
  const added = shallowRef<DataRecord[]>([])
  /** The values of chosen options whose records are kept from the person. */
  const withheld = shallowReactive(new Set<OptionValue>())
  const found = shallowRef<DataRecord[] | null>(null)
  /** Whether the service has no more than these: it cuts long lists off. */
  const areAllFetched = ref(false)
  const areAllFound = ref(false)
  const searchText = ref('')
  const obstacle = ref<Obstacle>()
  const settled = ref(false)
  const reading = ref(true)
  // Once in use it stays for the life of the field.
  const usingAlternateResource = ref(false)

  const beginRead = useNewestRequest()
  const beginSearch = useNewestRequest()
  /** Other fields may wait for the same list: it doesn't end when this one asks for another. */
  const gone = useGone()

  const fixed = computed(() => props.data ?? props.resource?.data)
  const alternate = computed(() => (usingAlternateResource.value ? props.resource?.alternate : undefined))
  const dropDownValue = computed(() => alternate.value?.value ?? props.resource?.value ?? props.valueName)
  const dropDownLabel = computed(() => alternate.value?.text ?? props.resource?.text ?? props.displayValueName)
  const searched = computed(() => searchedFields(props.resource, dropDownLabel.value))

  const chosenValues = computed(() => [model.value ?? []].flat().filter(isSet))
  const valueOf = (option: DataRecord): OptionValue => optionField(option, dropDownValue.value)
  const isChosen = (option: DataRecord) => chosenValues.value.includes(valueOf(option))

  const arrange = (list: DataRecord[]) => arrangeOptions(list, dropDownValue.value, props.resource)
  const options = computed(() => arrange([...(fixed.value ?? fetched.value), ...added.value]))
  const optionOf = (value: DataValue) => options.value.find((option) => valueOf(option) === value)

  function offered(shown: DataRecord[]) {
    const suppressed = suppressedValues(props.validationRules)
    return suppressed.length ? shown.filter((one) => isChosen(one) || !suppressed.includes(valueOf(one))) : shown
  }
  const list = computed(() => {
    const text = fixed.value ? searchText.value : ''
    // Among what a host has found, the chosen option may stand for another reason.
    const isFound = (option: DataRecord) => props.useCustomQueryHandler && !isChosen(option)
    return offered(
      found.value ?? options.value.filter((option) => isFound(option) || matches(option, text, searched.value)),
    )
  })

  /**
   * What somebody means by a text. It must be named in full as long as nobody has searched for the text, and in a list that
   * is cut off.
   */
  function meantBy(text: string, isSearched: boolean): DataRecord | undefined {
    const areAllKnown = fixed.value ? !props.useCustomQueryHandler : areAllFetched.value
    const known = areAllKnown && !isSearched ? offered(options.value) : list.value
    const areAll = areAllKnown || (isSearched && areAllFound.value && !props.isCutOff)
    return known[likeliest(known, text, props.resource, dropDownLabel.value, !areAll)]
  }

  /** Whether a text is the beginning or a part of more than one. */
  const fitsSeveral = (text: string) => list.value.filter((option) => matches(option, text, searched.value)).length > 1

  function add(records: DataRecord[]) {
    if (records.length > 0) added.value = [...added.value, ...records]
  }

  const mainOperation = () => resolveOperation(props.resource?.operation, props.item, props.relatedItem, user.data)

  /** The field that must be filled before there is anything to choose from. */
  const neededFirst = computed(() =>
    obstacle.value === 'incomplete' ? missingSource(mainOperation(), props.item) : undefined,
  )

  const withoutSuppressed = (): Conditions =>
    suppressedValues(props.validationRules).map((value) => ({ field: dropDownValue.value, operator: 'neq', value }))

  const isWhole = (answer: DataRecord[], { amount = AT_MOST }: QueryOperation = {}) => answer.length < amount

  async function readOptions(operation: QueryOperation, conditions: Conditions, isWanted: () => boolean) {
    const { service, resource } = props.resource ?? {}
    obstacle.value = isOkayToFetch(operation) ? undefined : 'incomplete'
    if (!service || !resource || obstacle.value) return []

    const query = conditions.length > 0 ? narrow(operation, conditions) : operation
    try {
      return await fetchItemList(service, resource, { page: 1, amount: AT_MOST, ...query }, isWanted)
    } catch (failure) {
      if (!isForbidden(failure)) throw failure
      if (isWanted()) {
        obstacle.value = 'refused'
        if (props.required) messages.showErrorMessage(failure)
      }
      return []
    }
  }

  /** The chosen records that the list lacks: it holds only the first thousand, or only those still in use. */
  async function fetchSelectedValueItems(known: DataRecord[]) {
    const { service, resource, operation } = props.resource ?? {}
    if (!service || !resource || !isOkayToFetch(operation, true)) return []

    const held = new Set(known.map(valueOf))
    const missing = chosenValues.value.filter((value) => !held.has(value))
    const records = await Promise.all(
      missing.map((value) =>
        fetchSingleItem(service, resource, value, operation, throughList()).catch((failure) => {
          if (isForbidden(failure)) withheld.add(value)
          else messages.showErrorMessage(failure)
        }),
      ),
    )
    return records.filter((record) => record !== undefined)
  }

  function throughList() {
    if (!props.alternateValueFetch) return undefined
    // Each asset follows intervals of its own, under the numbers that all assets share.
    const isForAsset = props.entity === 'WorkRequest' && props.field === 'pmIntervalId'
    return { value: props.resource?.value ?? '', assetId: isForAsset ? props.item?.assetId : undefined }
  }

  async function fetchList(isWanted: () => boolean): Promise<DataRecord[]> {
    const isLocked = props.readonly && !props.populate
    if (isLocked && (props.fetchSelectedValue || chosenValues.value.length === 0)) return fetchSelectedValueItems([])

    const answer = alternate.value
      ? await readOptions(alternate.value.operation ?? {}, [], isWanted)
      : await readOptions(mainOperation(), withoutSuppressed(), isWanted)
    if (!isWanted()) return []
    const records = [...answer, ...(await fetchSelectedValueItems(answer))]
    const hasOther = props.resource?.alternate && !alternate.value
    if (!hasOther || records.length > 0 || !isWanted()) return records

    usingAlternateResource.value = true
    return fetchList(isWanted)
  }

  function handleData() {
    settled.value = true
    onNewList()
  }

  /** Takes the given list, or reads it. */
  async function fetchData() {
    if (fixed.value) return handleData()

    const isCurrent = beginRead()
    reading.value = true
    areAllFetched.value = false
    void handleQueryChange('')
    try {
      const answer = await askUntil(gone, () => fetchList(isCurrent))
      if (!isCurrent()) return
      fetched.value = answer
      areAllFetched.value = isWhole(answer, (alternate.value ?? props.resource)?.operation)
      added.value = added.value.filter(isChosen)
      handleData()
    } catch (failure) {
      if (!isCurrent()) return
      console.error(failure)
      fetched.value = []
      obstacle.value = 'failed'
      settled.value = true
      if (device.isDesktop) sayThatItFailed()
    } finally {
      if (isCurrent()) reading.value = false
    }
  }

  /** For another list than before: until it is there, the former one must not be on offer. */
  function fetchOthers() {
    fetched.value = fetched.value.filter(isChosen)
    return fetchData()
  }

  const sayThatItFailed = () =>
    messages.showErrorMessage(
      `Could not fetch options data for ${props.title ?? ''}. If this issue persists, please contact support`,
    )

  /** Narrows the options to those that hold the text. Emptied, it brings the whole list back without a read. */
  async function handleQueryChange(text: string) {
    if (usingAlternateResource.value) return
    const isCurrent = beginSearch()
    searchText.value = text
    areAllFound.value = Boolean(props.useCustomQueryHandler)
    if (!text) found.value = null
    if (!text || fixed.value || props.useCustomQueryHandler) return

    try {
      const conditions = [...searchFilters(text, searched.value), ...withoutSuppressed()]
      const answer = await readOptions(mainOperation(), conditions, isCurrent)
      if (!isCurrent()) return
      found.value = arrange(answer)
      areAllFound.value = isWhole(answer, props.resource?.operation)
    } catch (failure) {
      if (!isCurrent()) return
      console.error(failure)
      // What is sought may well be among those at hand.
      found.value = options.value.filter((option) => matches(option, text, searched.value))
      sayThatItFailed()
    }
  }

  return {
    list,
    options,
    searchText,
    fixed,
    settled,
    loading: computed(() => !fixed.value && reading.value),
    obstacle,
    neededFirst,
    dropDownValue,
    dropDownLabel,
    searched,
    chosenValues,
    valueOf,
    isChosen,
    isWithheld: (value: OptionValue) => withheld.has(value),
    optionOf,
    meantBy,
    fitsSeveral,
    add,
    fetchData,
    fetchOthers,
    fetchSelectedValueItems,
    handleQueryChange,
  }
}
