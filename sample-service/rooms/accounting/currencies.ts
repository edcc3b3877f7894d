import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'

export const currencies: Feature = {
  kinds: [
    kind('CurrencyCode', 'accounting', 'currencyCodes'),
    kind('CustomerCurrency', 'accounting', 'customerCurrencies', { references: referTo('CurrencyCode') }),
  ],
  fill: ({ add }) => {
    const { currencyCodeId } = add('CurrencyCode', { name: 'USD', symbol: '$' })
    add('CustomerCurrency', { currencyCodeId, isBaseCurrency: true })
  },
}
