import { type Ref, ref } from 'vue'
import { ApiService } from '../../../core/api/ApiService'
import type { DataRecord } from '../../../core/types'
import { asStored } from '../../../core/api/asStored'
import type { KnownForm } from '../../../screens/form/formOf'
import { createEditedRecord } from '../../../screens/saving/editedRecord'

/** A record of the importer that a form creates, or changes once it is stored. */
export function createStoredForm<Item extends DataRecord>(resource: string, form: KnownForm, ...expands: string[]) {
  const related = { expands: expands.map((name) => ({ name })) }
  const key = form.schema.entityId ?? ''
  const item: Ref<Item | undefined> = ref()
  const { show, catchUp } = createEditedRecord(item, () => form.schema)

  const read = async (id: number) => (await ApiService.fetchItem<Item>('importer', resource, id, related)).data

  /** Adds to it what the form doesn't know. What else stands in it stays for the next Save if this one fails. */
  async function store(more: DataRecord = {}) {
    const id = item.value?.[key]
    if (id) await catchUp(() => read(id))
    const sent = { ...item.value, ...more }
    const { data } = id
      ? await ApiService.updateItem('importer', resource, id, sent, related)
      : await ApiService.createItem('importer', resource, sent, related)
    const stored = asStored(data, sent, key)
    show(stored)
    return stored
  }

  return { form, item, show, read, store }
}
