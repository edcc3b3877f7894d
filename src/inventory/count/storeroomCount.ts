import { computed, type InjectionKey, reactive, ref } from 'vue'
import { Warning } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { dispositionNamed } from '../../core/workflowSteps'
import { changedByOthers } from '../../screens/saving/othersChanges'
import { createStock, fetchStocks, type PartStock } from '../partStock'
import { countedStock, createStockAdjustment } from '../stockAdjustment'

/** What a person has counted of one part. */
export interface CountedPart {
  /** Null until a part is chosen. */
  partId: number | null
  part?: DataRecord
  /** 0 while the storeroom doesn't keep the part. */
  partInventoryId: number
  partNumber?: string
  partDescription?: string
  /** What was there so far. */
  quantity: number | null
  /** Null where the field was emptied again: nothing is posted then. */
  newQuantity: number | null
  averageCost: number | null
  lifoCost: number | null
  fifoCost: number | null
  /** What is typed can't be stored. */
  isFaulty?: boolean
}

/** A part that the storeroom has not kept so far. */
interface AddedPart extends CountedPart {
  /** Tells added parts apart, also before they are chosen. */
  place: number
}

export const nameOf = ({ part, partNumber }: CountedPart) => part?.manufacturerIdentifier ?? partNumber
const names = (parts: CountedPart[]) => parts.map(nameOf).join(', ')

/** The count of one storeroom, by part. What becomes of the table's rows meanwhile doesn't touch it. */
export function createStoreroomCount(partStoreId: number) {
  const { post: postAdjustment } = createStockAdjustment()

  const typed = reactive(new Map<number, CountedPart>())
  /** The newest first. */
  const added = ref<AddedPart[]>([])
  let lastPlace = 0
  const isPosting = ref(false)

  const parts = computed(() => [...added.value, ...typed.values()])
  const counted = computed(() => parts.value.filter(({ newQuantity }) => newQuantity !== null))

  const find = ({ partId }: DataRecord) => typed.get(partId)

  function type(row: DataRecord, newQuantity: number | null, isFaulty: boolean) {
    const { partId, partInventoryId, partNumber, partDescription, quantity, averageCost, lifoCost, fifoCost } = row
    const stock = { partId, partInventoryId, partNumber, partDescription, quantity, averageCost, lifoCost, fifoCost }
    typed.set(partId, { ...stock, newQuantity, isFaulty })
  }

  function add() {
    const stock = { partId: null, partInventoryId: 0, quantity: null, newQuantity: null }
    const costs = { averageCost: null, lifoCost: null, fifoCost: null }
    // Nothing can be posted until a part is chosen.
    added.value.unshift({ place: ++lastPlace, ...stock, ...costs, isFaulty: true })
  }

  function remove(part: CountedPart) {
    added.value = added.value.filter((one) => one !== part)
    if (part.partId && typed.get(part.partId) === part) typed.delete(part.partId)
  }

  function clear() {
    added.value = []
    typed.clear()
  }

  /** The storeroom may keep an added part by now. Rejects where others have counted or used what the person has seen. */
  async function readStock(seen: CountedPart[]) {
    const ids = parts.value.map(({ partId }) => partId ?? 0)
    const stocks = await fetchStocks(partStoreId, ids)
    const stockOf = ({ partId }: CountedPart) => stocks.find((stock) => stock.partId === partId)
    const changed = seen.filter((part) => {
      const quantity = stockOf(part)?.quantity ?? null
      return part.newQuantity !== null && ![part.quantity, part.newQuantity].includes(quantity)
    })
    for (const part of added.value) takeStock(part, stockOf(part))
    for (const part of typed.values()) part.quantity = stockOf(part)?.quantity ?? null
    const news = changed.map((part) => `${nameOf(part)} (now “${part.quantity ?? '--'}”)`)
    if (news.length) throw changedByOthers(news, 'Adjust the stock again if your count still holds')
  }

  function takeStock(part: AddedPart, stock?: PartStock) {
    // Since the last try another part may have been chosen.
    if (!stock) return Object.assign(part, { partInventoryId: 0, quantity: null })
    const { partInventoryId, quantity, averageCost, lifoCost, fifoCost } = stock
    Object.assign(part, { partInventoryId, quantity, averageCost, lifoCost, fifoCost })
  }

  /** What is about to be posted. Rejects while something in it has to be mended first. */
  async function prepare() {
    const faulty = parts.value.filter(({ isFaulty }) => isFaulty)
    if (faulty.length) throw new Warning(`Please check what you have typed for ${names(faulty)}.`)
    const ids = counted.value.map(({ partId }) => partId)
    const twice = counted.value.find(({ partId }, place) => ids.indexOf(partId) < place)
    if (twice) throw new Warning(`This part stands twice in the count: ${nameOf(twice)}.`)
    if (!counted.value.length) throw new Warning('Nothing has been counted yet.')

    await readStock([...typed.values()])
    return counted.value
  }

  async function keep(part: CountedPart) {
    const { partId, averageCost, lifoCost, fifoCost } = part
    const { partInventoryId } = await createStock({
      partInventoryId: 0,
      partId: partId ?? 0,
      partStoreId,
      dispositionId: dispositionNamed('PartInventory', 'Active')?.dispositionId,
      averageCost: averageCost ?? 0,
      lifoCost: lifoCost ?? 0,
      fifoCost: fifoCost ?? 0,
    })
    // Noted at once: whatever fails from now on, the next try must not create the stock again.
    part.partInventoryId = partInventoryId
    announce('Vantrel.PartInventory', 'create', partInventoryId)
  }

  /** Stores the whole count as one movement, once it has been confirmed. After a failure it goes on from there. */
  async function post(glAccountId?: number | null) {
    isPosting.value = true
    try {
      const posted = counted.value
      // People take their time over the list, and others go on working.
      await readStock(posted)
      for (const part of posted) if (!part.partInventoryId) await keep(part)
      const lines = posted.map(({ partId, newQuantity }) => ({ partId: partId ?? 0, quantity: newQuantity }))
      await postAdjustment(
        countedStock(partStoreId),
        lines.map((line) => ({ ...line, glAccountId })),
      )
      clear()
    } finally {
      isPosting.value = false
    }
  }

  return { added, parts, counted, isPosting, find, type, add, remove, clear, prepare, post }
}

export type StoreroomCount = ReturnType<typeof createStoreroomCount>
export const countKey: InjectionKey<StoreroomCount> = Symbol('count')
