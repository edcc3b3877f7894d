/*
 * Holds the symbol, name and id of the base currency. A single fetch sets all three together from
 * the first record; a failure sets them to null and is thrown on, so a caller gets the error
 * besides the status.
 */
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { ApiService } from '../api/ApiService'
import { allOf, equals } from '../api/query'

export const readBaseCurrency = () =>
  ApiService.fetchItemList('accounting', 'customercurrencies', {
    filter: allOf(equals('isBaseCurrency', true)),
    expands: [{ name: 'CurrencyCode' }],
  })

/** The service answers, but names none. */
export class NoBaseCurrency extends Error {}

export const useCurrency = defineStore('currency', () => {
  const status = ref<'success' | 'error'>('success')
  // Until the first fetch the dollar sign stands in, with the status already at 'success'.
  const baseCurrencyCodeSymbol = ref<string | null>('$')
  const baseCurrencyName = ref<string | null>()
  const baseCustomerCurrencyId = ref<number | null>()

  async function fetchAndSetBaseCurrencyCode() {
    try {
      const { data } = await readBaseCurrency()
      const currency = data[0]
      // Thrown inside the try, so that the catch clears the values for an empty answer too. An
      // empty symbol counts as none.
      if (!currency?.currencyCode?.symbol) throw new NoBaseCurrency('The service names no base currency.')
      baseCustomerCurrencyId.value = currency.customerCurrencyId
      baseCurrencyName.value = currency.currencyCode.name
      baseCurrencyCodeSymbol.value = currency.currencyCode.symbol
      status.value = 'success'
      return currency
    } catch (failure) {
      baseCustomerCurrencyId.value = null
      baseCurrencyName.value = null
      baseCurrencyCodeSymbol.value = null
      status.value = 'error'
      throw failure
    }
  }

  return { status, baseCurrencyCodeSymbol, baseCurrencyName, baseCustomerCurrencyId, fetchAndSetBaseCurrencyCode }
})
