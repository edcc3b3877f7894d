import { nextTick, onScopeDispose, ref } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer, withAdvice } from '../../core/api/LostAnswer'
import { unlessGone } from '../../core/api/isRefusal'
import { leaveField } from '../../core/browser/leaveField'
import type { SaveRequest } from '../../core/contexts'
import { createLastLook } from '../../core/lastLook'
import { NamedFailure, messages } from '../../core/messages'
import { navigate } from '../../core/navigation'
import { pluralize } from '../../core/text'
import type { DataRecord, Entity } from '../../core/types'
import { deepCopy, removeNestedObjects } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { confirmDeletion } from './confirmDeletion'
import { recordTitle } from './recordTitle'
import { createStagedSave } from './stagedSave'
import { storeCustomFields } from './storeCustomFields'
import { storeRecord } from './storeRecord'
import { createLaterTyping } from '../saving/laterTyping'
import { changedByOthers } from '../saving/othersChanges'
import { createSavedAlong } from '../saving/savedAlong'
import { createUnfinishedWork } from '../saving/unfinishedWork'
import type { DetailsRecord } from './useDetailsRecord'
import type { Specification } from './useSpecificationView'

interface Options {
  view: ViewDefinition
  record: DetailsRecord
  specification: Specification
  /** The record has just been created. Unless everything that belongs to it is done, the next Save goes on from here. */
  onCreated: (key: number, isComplete: boolean) => void
  /** Leaves the screen: its record is deleted. */
  onDeleted: () => void
}

/** Save and Delete: stores the record of a details screen with all that belongs to it. */
export function useRecordSaving({ view, record, specification, onCreated, onDeleted }: Options) {
  /** What each form of the screen says of its part. The record's own must have spoken. */
  const validity = new Map([['record', false]])
  const refusedSaves = ref(0)
  /** A save is being prepared or sent: no other may start. */
  const networkActivity = ref(false)
  /** A Save waits for what fields and blocks have begun. */
  const preparing = ref(false)
  /** The record is on its way: the commands are covered. */
  const loading = ref(false)
  /** Nobody knows yet whether the service will store it. */
  const storing = ref(false)
  const unfinishedWork = createUnfinishedWork()
  const savedAlong = createSavedAlong()
  const laterTyping = createLaterTyping({ item: () => record.item.value ?? {}, original: () => record.original.value })
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  const stagedSave = createStagedSave({
    ...specification,
    isValid: () => [...validity.values()].every(Boolean) && unfinishedWork.faulty.size === 0,
    processSave: () => processSave(),
    setBusy: (busy) => (networkActivity.value = busy),
    refuse(text) {
      refusedSaves.value++
      messages.showWarningMessage(text)
    },
    showError: messages.showErrorMessage,
  })

  /** Whether all is stored that blocks keep, once for each Save, however many ways lead there. It says what isn't. */
  let alongside: Promise<boolean> | undefined
  const saveAlongside = () =>
    (alongside ??= savedAlong.save().then((failures) => {
      for (const failure of failures) messages.showErrorMessage(failure)
      return failures.length === 0
    }))

  async function saveWithRest() {
    networkActivity.value = true
    try {
      // First: a block that says it is saved takes away whatever was said before, as why the record can't be.
      await saveAlongside()
      networkActivity.value = false
      preparing.value = false
      if (isOpen) await stagedSave.begin()
    } finally {
      alongside = undefined
    }
  }

  /** The person has pressed Save. */
  async function save() {
    leaveField()
    laterTyping.begin()
    preparing.value = true
    try {
      await unfinishedWork.finish()
      await nextTick()
      // Whoever has left in the meantime was told that nothing is saved.
      if (isOpen && !networkActivity.value && !loading.value) await saveWithRest()
    } finally {
      preparing.value = false
      laterTyping.end()
    }
  }

  const title = () =>
    record.entity.value ? recordTitle(view, record.entity.value, record.item.value ?? {}) : 'This record'

  const kind = () => record.entity.value?.friendlyName ?? 'record'

  /** Says where to look if nobody knows what has become of it; and what it was about, to whoever has left. */
  function explained(failure: unknown, done: 'saved' | 'deleted') {
    if (failure instanceof LostAnswer) lookAgain()
    const advice = record.shownKey.value
      ? `Please open this ${kind()} anew to see, before you try again.`
      : `Please look for it among the ${pluralize(kind())} before you save it again.`
    const reason = withAdvice(failure, advice)
    if (isOpen) return reason
    return new NamedFailure(`${title()} ${failure instanceof LostAnswer ? 'may' : 'could'} not be ${done}:`, reason)
  }

  /** The record may be stored or deleted all the same: no screen may go on showing what was before. */
  function lookAgain() {
    record.announce('update', record.shownKey.value ?? 0)
    record.reload().catch((failure) => console.error('Unable to read the record again', failure))
  }

  /** What `cardsToOpen` has found, until a save has gone through to its end. */
  const cards = new Set<string>()

  /** The cards that the view wants to see opened once certain fields have got their first value. */
  function cardsToOpen(sent: DataRecord) {
    const before = record.original.value
    return (view.events?.onSave?.rules ?? []).flatMap(({ operator, field, card }) =>
      operator === 'wasnull' && card && (before[field] ?? null) === null && (sent[field] ?? null) !== null
        ? [card]
        : [],
    )
  }

  /** From the creation until a save has gone through to its end: the host still takes the record for a new one. */
  let isNewToHost = false

  async function store(request?: SaveRequest) {
    // Blocks may change the record, too.
    const isRestSaved = await saveAlongside()
    await record.catchUp()
    await unfinishedWork.takeLastSteps()
    const { value: entity } = record.entity
    const { value: item } = record.item
    if (!entity || !item) return
    const sent = laterTyping.takeBack(deepCopy(item))
    const isNew = !sent[entity.primaryKey]

    const answer = await storeRecord({ view, entity }, sent, request)
    const key: number = answer[entity.primaryKey]
    // At once: should a later step fail, the next Save must not create a second one.
    item[entity.primaryKey] = sent[entity.primaryKey] = key
    isNewToHost ||= isNew
    for (const card of cardsToOpen(sent)) cards.add(card)

    let isDone = false
    try {
      const isAllSaved = await storeBelongings(answer, sent, key).finally(() =>
        record.announce(isNew ? 'create' : 'update', key),
      )
      storing.value = false
      if (isAllSaved && isRestSaved) messages.showSuccessMessage('Saved successfully')
      else messages.showWarningMessage('Everything else is saved.')

      // The specification view has the stored record only then, and can't answer any more once the host has gone on.
      await nextTick()
      isDone = (await stagedSave.postSave()) && isRestSaved
    } finally {
      // Also after a failure: whoever came back to a blank form would create a second one.
      if (isNewToHost && isOpen) onCreated(key, isDone)
      isNewToHost &&= !isDone
    }
    // The next Save tries again.
    if (!isDone || !isOpen) return
    const dataItem = removeNestedObjects(sent)
    const due = [...cards]
    cards.clear()
    for (const card of due) await navigate.to(card, { dataItem, templateId: null, contentId: key })
  }

  /** Stores what belongs to the record, and shows it as it is stored. Resolves to whether all of it is. */
  async function storeBelongings(answer: DataRecord, sent: DataRecord, key: number) {
    const areChildrenSaved = await record.children.saveAll(record.entity.value?.primaryKey ?? '', key)
    const customFieldContent = await storeCustomFields(record.customFields.value, sent, key).catch((failure) => {
      throw new NamedFailure(`The ${kind()} is saved, but not its custom fields. Save again:`, failure)
    })
    await record.showSaved({ ...answer, ...(customFieldContent && { customFieldContent }) }, sent)
    return areChildrenSaved
  }

  let running: Promise<void> | undefined

  /** Rejects with the failure. A second call while the record is on its way gets the same save. */
  function processSave(request?: SaveRequest) {
    networkActivity.value = true
    loading.value = true
    storing.value = true
    if (!running) laterTyping.begin()
    running ??= store(request)
      .catch((failure) => {
        throw explained(failure, 'saved')
      })
      .finally(() => {
        running = undefined
        laterTyping.end()
        alongside = undefined
        networkActivity.value = false
        loading.value = false
        storing.value = false
      })
    return running
  }

  const look = createLastLook()

  /** What others have written since must not go with it unseen. */
  async function removeSeen(entity: Entity, key: number) {
    const news = await look(record.findNews)
    if (news?.length) throw changedByOthers(news, 'Delete it again if it can go all the same')
    const { service = entity.service, resource = entity.resource } = record.schema.value ?? {}
    await ApiService.deleteItem(service, resource, key)
  }

  async function remove() {
    const { value: entity } = record.entity
    const { value: key } = record.shownKey
    if (!entity || !key || networkActivity.value || loading.value) return
    if (!(await confirmDeletion(view, entity, record.item.value ?? {}))) return

    loading.value = true
    try {
      await unlessGone(removeSeen(entity, key))
      record.announce('delete', key)
      if (isOpen) onDeleted()
    } catch (failure) {
      throw explained(failure, 'deleted')
    } finally {
      loading.value = false
    }
  }

  return {
    setValid: (form: string, isValid: boolean) => void validity.set(form, isValid),
    refusedSaves,
    networkActivity,
    preparing,
    loading,
    storing,
    watched: laterTyping.watched,
    waitFor: unfinishedWork.waitFor,
    faulty: unfinishedWork.faulty,
    beforeSending: unfinishedWork.beforeSending,
    isUnfinished: () => unfinishedWork.isUnfinished() || savedAlong.hasChanges(({ asksItself }) => !asksItself),
    saveAlong: savedAlong.add,
    holdsChanges: savedAlong.hasChanges,
    save,
    /** An answer of the specification view to one of its steps. */
    handleCustomSave: stagedSave.answer,
    processSave,
    remove,
  }
}
