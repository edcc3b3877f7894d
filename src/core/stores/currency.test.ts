import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { ApiService } from '../api/ApiService'
import { answer } from '../api/answer.fixture'
import { useCurrency } from './currency'

beforeEach(() => setActivePinia(createPinia()))

it('shows dollars until the base currency is known', async () => {
  const euro = { customerCurrencyId: 4, isBaseCurrency: true, currencyCode: { name: 'Euro', symbol: '€' } }
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([euro]))
  expect(useCurrency().baseCurrencyCodeSymbol).toBe('$')
  expect(await useCurrency().fetchAndSetBaseCurrencyCode()).toEqual(euro)
  expect(useCurrency()).toMatchObject({
    baseCurrencyCodeSymbol: '€',
    baseCurrencyName: 'Euro',
    baseCustomerCurrencyId: 4,
  })
})

it.each([[[]], [[{ customerCurrencyId: 4, currencyCode: { name: 'Euro' } }]]])(
  'fails when the answer %j names no symbol',
  async (data) => {
    vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(data))
    await expect(useCurrency().fetchAndSetBaseCurrencyCode()).rejects.toThrow()
    expect(useCurrency()).toMatchObject({ status: 'error', baseCurrencyCodeSymbol: null })
  },
)
