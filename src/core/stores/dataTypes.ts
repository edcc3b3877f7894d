/*
 * Keeps the service's list of data types and finds one of them by its id.
 */
import { defineStore } from 'pinia'
import { ApiService } from '../api/ApiService'
import { referenceList } from '../referenceList'
import type { DataType } from '../types'

export const useDataTypes = defineStore('dataTypes', () => {
  const {
    items,
    status,
    fetch: fetchDataTypes,
  } = referenceList<DataType>(async () => {
    const { data } = await ApiService.fetchItemList<DataType[]>('entities', 'datatypes')
    // Other fields of the answer don't reach the store.
    return data.map(({ dataTypeId, dataTypeName, typeDescription }) => ({
      dataTypeId,
      dataTypeName,
      typeDescription,
    }))
  })
  // Gives undefined for an unknown id and while no list is held.
  const dataType = (id: number) => items.value?.find((type) => type.dataTypeId === id)

  return { items, status, fetchDataTypes, dataType }
})
