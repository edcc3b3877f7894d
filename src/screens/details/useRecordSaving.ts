import { nextTick, onScopeDispose, ref } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { useMessages } from '../../core/messages'
import { navigate } from '../../core/navigation'
import type { DataRecord, Entity } from '../../core/types'
import { jj, removeNestedObjects } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import { customFieldsForApi, type EntityCustomFieldValue } from './customFields'
import { placeOf } from './readRecord'
import type { DetailsRecord } from './useDetailsRecord'

interface Options {
  view: ViewDefinition
  record: DetailsRecord
  /** What the specification view still has to do once the record is stored. */
  postSave: () => Promise<void>
  /** The host goes on with the record that has just been created. */
  created: (key: number) => void
}

/** Stores the record of a details screen with all that belongs to it. */
export function useRecordSaving({ view, record, postSave, created }: Options) {
  const messages = useMessages()
  /** A save is being prepared or sent: no other may start. */
  const networkActivity = ref(false)
  /** The record is on its way: the commands are covered. */
  const loading = ref(false)
  let isOpen = true
  onScopeDispose(() => (isOpen = false))

  async function send(entity: Entity, item: DataRecord, urlParameters?: DataRecord) {
    const { service, resource, operation } = placeOf({ view, entity })
    const query = urlParameters ? { operation, urlParameters } : operation
    const key = item[entity.primaryKey]
    const own = removeNestedObjects(item)
    const { data } = key
      ? await ApiService.updateItem<DataRecord>(service, resource, key, own, query)
      : await ApiService.createItem<DataRecord>(service, resource, { ...own, [entity.primaryKey]: 0 }, query)
    return data
  }

  /** Only records that can have a template keep custom fields. */
  async function sendCustomFields(item: DataRecord, key: number) {
    if (!('templateId' in item)) return undefined
    const { data } = await ApiService.post<EntityCustomFieldValue[]>(
      `/entities/entitycustomfieldvalues/updatelist?templateId=${item.templateId}&referencedEntityId=${key}`,
      customFieldsForApi(record.customFields.value, item, key),
    )
    return data
  }

  /** The cards that the view wants to see opened once certain fields have got their first value. */
  function cardsToOpen(sent: DataRecord) {
    const before = record.original.value
    return (view.events?.onSave?.rules ?? []).flatMap(({ operator, field, card }) =>
      operator === 'wasnull' && card && (before[field] ?? null) === null && (sent[field] ?? null) !== null
        ? [card]
        : [],
    )
  }

  async function save(urlParameters?: DataRecord) {
    const { value: entity } = record.entity
    const { value: item } = record.item
    if (!entity || !item) return
    const sent = jj(item)
    const isNew = !sent[entity.primaryKey]

    const answer = await send(entity, sent, urlParameters)
    const key: number = answer[entity.primaryKey]
    // At once: should a later step fail, the next Save must not create a second one.
    item[entity.primaryKey] = sent[entity.primaryKey] = key

    const cards = cardsToOpen(sent)
    void record.children.saveAll(entity.primaryKey, key)
    const customFieldContent = await sendCustomFields(sent, key)
    await record.showSaved({ ...answer, ...(customFieldContent && { customFieldContent }) }, sent)
    networkActivity.value = false
    record.announce(isNew ? 'create' : 'update', key)
    messages.showSuccessMessage('Saved successfully')

    // The specification view has the stored record only then.
    await nextTick()
    void postSave()
    if (!isOpen) return
    if (isNew) created(key)
    const dataItem = removeNestedObjects(sent)
    for (const card of cards) await navigate.to(card, { dataItem, templateId: null, contentId: key })
  }

  let running: Promise<void> | undefined

  /** Rejects with the failure. A second call while the record is on its way gets the same save. */
  function processSave(urlParameters?: DataRecord) {
    networkActivity.value = true
    loading.value = true
    running ??= save(urlParameters).finally(() => {
      running = undefined
      networkActivity.value = false
      loading.value = false
    })
    return running
  }

  async function remove() {
    const { value: entity } = record.entity
    const { value: key } = record.shownKey
    if (!entity || !key || networkActivity.value || loading.value) return
    const question = 'Are you sure you want to delete this item?'
    const buttons = { confirmButtonText: 'Yes', cancelButtonText: 'No' }
    if (!(await messages.showConfirm(question, 'Are you sure?', 'info', buttons))) return

    loading.value = true
    try {
      const { service = entity.service, resource = entity.resource } = record.schema.value ?? {}
      await ApiService.deleteItem(service, resource, key)
      if (isOpen) navigate.back()
    } finally {
      loading.value = false
    }
  }

  return { networkActivity, loading, processSave, remove }
}
