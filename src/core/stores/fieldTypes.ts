/*
 * Keeps the service's field types, each with its data type, in memory and for a day in
 * localStorage. fetchFieldTypes tries memory, then storage, then the service; fetchFieldType adds
 * a single one without marking the list as loaded.
 */
import { defineStore } from 'pinia'
import { ApiService } from '../api/ApiService'
import { dayCache, inOneDay, minutesUntil } from '../dayCache'
import { referenceList } from '../referenceList'
import type { FieldType } from '../types'

/**
 * The lookups below read the data type from inside the field type, so both requests ask for it.
 */
const withDataType = { expands: [{ name: 'DataType' }] }

export const useFieldTypes = defineStore('fieldTypes', () => {
  const cache = dayCache<{ expiration: string; data: FieldType[] }>('fieldTypes')
  const readList = () => ApiService.fetchItemList<FieldType[]>('entities', 'fieldtypes', withDataType)
  const { items, status, fetch } = referenceList(async () => (await readList()).data)

  function storedList() {
    const stored = cache.load()
    // An empty list counts as not stored, as does one with less than a minute left.
    return stored?.data.length && minutesUntil(stored.expiration) > 0 ? stored.data : undefined
  }
  // Leaves the store's items and status alone. Resolves to the stored array, or else to the
  // service's whole answer, with the list under data.
  const readUnlessStored = async () => storedList() ?? readList()

  const fieldType = (id: number) => items.value?.find(({ fieldTypeId }) => fieldTypeId === id)
  const dataTypeForFieldType = (id: number) => fieldType(id)?.dataType
  const datatype = (id: number) => items.value?.find(({ dataTypeId }) => dataTypeId === id)?.dataType

  async function fetchFieldTypes() {
    // A single field type may have been fetched before the list.
    if (status.value === 'success' && items.value?.length) return

    const stored = storedList()
    if (stored) {
      items.value = stored
      status.value = 'success'
      return
    }
    // A failure rejects here, so the save below only follows a successful fetch.
    await fetch()
    cache.save({ expiration: inOneDay(), data: items.value ?? [] })
  }

  async function fetchFieldType(id: number): Promise<FieldType> {
    const held = fieldType(id)
    if (held) return held

    const { data } = await ApiService.fetchItem<FieldType>('entities', 'fieldtypes', id, withDataType)
    if (!data?.fieldTypeId) throw new Error('The service did not answer with a kind of field.')
    items.value = [...(items.value ?? []), data]
    return data
  }

  /** Another address means other ids. */
  function clear() {
    items.value = []
    status.value = 'loading'
    cache.clear()
  }

  return {
    items,
    status,
    fieldType,
    readUnlessStored,
    fetchFieldTypes,
    fetchFieldType,
    clear,
    // For others, as all of `offered/`.
    dataTypeForFieldType,
    datatype,
  }
})
