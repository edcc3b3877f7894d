import { defineStore } from 'pinia'
import { ref } from 'vue'
import type { DataRecord } from '../types'

/** The customer's own record. It stays empty: the service has no address yet from which to fetch it. */
export const useCustomer = defineStore('customer', () => {
  const customer = ref<DataRecord>({})

  const fetchCustomer = async () => customer.value

  return { customer, fetchCustomer }
})
