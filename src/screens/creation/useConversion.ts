import { computed, inject, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { LostAnswer, withAdvice } from '../../core/api/LostAnswer'
import { detailsScreenKey } from '../../core/contexts'
import { inTime } from '../../core/inTime'
import { createLastLook } from '../../core/lastLook'
import { NamedFailure, messages, Warning } from '../../core/messages'
import { canCreate } from '../../core/permissions'
import { useCards } from '../../core/stores/cards'
import { useEntities } from '../../core/stores/entities'
import { pluralize } from '../../core/text'
import type { DataRecord, Entity } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import { asStored } from '../../core/api/asStored'
import { changedByOthers } from '../saving/othersChanges'
import { openEntityDetailsCard } from './startCreateEntity'

interface Options {
  /** The record on screen. */
  item: () => DataRecord
  /** The resources of the record on screen and of the new one. */
  from: string
  into: string
  /** Shows the new record. */
  card: string
  /** The record on screen changes with the new one, for which the person needs the right. */
  changesItem?: boolean
  /** While it runs, nothing else may be done with the record. */
  setActive?: (isActive: boolean) => void
}

/** Records from which another has been made. As they stand on the screen they don't say so yet; read anew, they do. */
const converted = reactive(new WeakSet<DataRecord>())

/** For commands that make one record from another: once, whatever fails afterwards, and then it opens. */
export function useConversion({ item, from, into, card, changesItem, setActive }: Options) {
  const entities = useEntities()
  const screen = inject(detailsScreenKey, undefined)
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  const { answer: target, load } = useAnswer(() => entities.requireEntity({ resource: into }))
  watch(item, load, { immediate: true })

  const isPossible = computed(
    () =>
      !converted.has(item()) &&
      !(changesItem && screen?.isReadonly) &&
      Boolean(target.value && canCreate(target.value)),
  )

  function setBusy(isBusy: boolean) {
    if (screen) screen.networkActivity = isBusy
    setActive?.(isBusy)
  }

  async function make(create: () => Promise<DataRecord>, newKind: Entity) {
    // Known beforehand, so that nothing can keep the other screens from hearing of the change.
    const entity = await inTime(entities.requireEntity({ resource: from }))
    const { [entity.primaryKey]: itemId } = item()
    const announce = () => entities.updateEntityActions({ action: 'update', entity, itemId })
    try {
      const made = asStored(await create(), {}, newKind.primaryKey)
      converted.add(item())
      announce()
      entities.updateEntityActions({ action: 'create', entity: newKind, itemId: made[newKind.primaryKey] })
      return made
    } catch (failure) {
      // The new record may be there all the same.
      if (failure instanceof LostAnswer) converted.add(item())
      // Somebody else may have been faster: a Save of what still shows here would undo that.
      announce()
      throw withAdvice(failure, `Please look for it among the ${pluralize(newKind.friendlyName)} before you try again.`)
    }
  }

  async function open({ friendlyName, primaryKey }: Entity, made: DataRecord) {
    // Whoever is asked on the way there may stay, and so does who may not open it.
    messages.showSuccessMessage(`The ${friendlyName} has been created.`)
    if (isOpen && useCards().isAllowed(card)) await openEntityDetailsCard(card, null, null, made[primaryKey])
  }

  const look = createLastLook()

  /** Others may have refused meanwhile what the person is about to order. */
  async function showNews() {
    // What is made already has changed this record, too.
    if (!screen || unfinished.value) return
    screen.networkActivity = true
    const news = await look(screen.findNews).finally(() => (screen.networkActivity = false))
    if (news?.length) throw changedByOthers(news, 'Please look before you try again')
  }

  /** While the work runs, nothing else is done with the record. Whoever has left hears what a failure is about. */
  async function alone(work: (newKind: Entity) => Promise<void>) {
    if (!target.value) return
    if (screen?.networkActivity)
      throw new Warning('This record is still being worked on. Please try again in a moment.')
    try {
      await showNews()
      // The service makes the new record from what is stored. Why something isn't, has been said.
      if (screen && !(await screen.saveChanges())) return
      setBusy(true)
      await work(target.value).finally(() => setBusy(false))
    } catch (failure) {
      throw isOpen || failure instanceof NamedFailure
        ? failure
        : new NamedFailure(`New ${target.value.friendlyName}:`, failure)
    }
  }

  /** What is left to do with the new record may fail: it is there, and opens all the same. */
  const convert = (create: () => Promise<DataRecord>, complete?: (made: DataRecord) => Promise<unknown>) =>
    alone(async (newKind) => {
      const made = await make(create, newKind)
      const completed = inTime(Promise.resolve(complete?.(made)))
      await completed.catch(() => {})
      await open(newKind, made)
      await completed
    })

  /** A record that is made, but not opened: this screen has more to do for it. */
  const unfinished = shallowRef<DataRecord>()

  /** Opening the new record takes the screen away, so a failure leaves it closed. The next call goes on with it. */
  const convertInSteps = (create: () => Promise<DataRecord>, complete: (made: DataRecord) => Promise<unknown>) =>
    alone(async (newKind) => {
      unfinished.value ??= await make(create, newKind)
      await complete(unfinished.value)
      await openUnfinished()
    })

  async function openUnfinished() {
    const { value: made } = unfinished
    unfinished.value = undefined
    if (made && target.value) await open(target.value, made)
  }

  return { isPossible, convert, convertInSteps, unfinished, openUnfinished }
}
