/*
 * Keeps the currencies that can be chosen and sees to it that at most one of them is the base
 * currency. Creating and updating both end in settle, which takes the mark from the others once a
 * record bears it. An update first passes a check in change, so that the mark can move but not
 * vanish.
 */
import { asRecord, type Call } from '../../call.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { kind, lookUp, text, yesNo } from '../../definitions/kind.ts'
import { answer, create, existing, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'

const first = { USD: '$', CAD: 'C$', EUR: '€' }

/** There is one base currency: choosing another ends the former. */
const settle = (currency: Row, call: Call) => {
  // Records are compared by identity, so this needs the stored record itself. A copy would leave
  // the stored one among the others, and it would lose its mark at once.
  const others = call.fleet.records.all('CustomerCurrency').filter((other) => other !== currency)
  // A currency that is not the base leaves the others untouched.
  if (currency.isBaseCurrency) for (const other of others) other.isBaseCurrency = false
  return answer('CustomerCurrency', currency, call)
}

/** Amounts everywhere bear its symbol: it stays until another takes its place. */
const change = (call: Call) => {
  const { isBaseCurrency } = existing('CustomerCurrency', call.place.id, call)
  // This is checked before the update, while nothing has changed yet. Only an explicit false is
  // refused; a body without the field passes.
  if (isBaseCurrency && asRecord(call.body).isBaseCurrency === false)
    throw new Refusal(400, 'Choose another base currency in its place.')
  return settle(update('CustomerCurrency', call.place.id, call.body, call), call)
}

export const currencies: Feature = {
  kinds: [
    kind('CurrencyCode', 'accounting', 'currencyCodes', { shownBy: ['name'] }),
    kind('CustomerCurrency', 'accounting', 'customerCurrencies', {
      title: 'Currency',
      entityId: 391,
      isNeverTemplated: true,
      shownBy: ['currencyCode.name'],
      columns: { 'currencyCode.symbol': text('Symbol') },
      fields: {
        currencyCodeId: lookUp('Currency', 'CurrencyCode', { required: true, column: true }),
        isBaseCurrency: yesNo('Base Currency', { column: true }),
      },
    }),
  ],
  cards: [
    listCard({
      name: 'currencies-list',
      title: 'Currencies',
      for: ['administrator'],
      section: 'admin',
      icon: 'money',
      lists: 'CustomerCurrency',
      rows: [['currencyCode.name'], ['currencyCode.symbol']],
      orderBy: 'currencyCode.name',
    }),
    detailsCard({
      for: ['administrator'],
      shows: 'CustomerCurrency',
      title: 'Currency',
      more: {
        specificationsView: {
          name: 'CurrencyCodeSpecifications',
          customSave: { postSave: 'setBaseCurrencyCode' },
        },
      },
    }),
  ],
  actions: {
    'POST accounting/customercurrencies/create': (call) =>
      settle(create('CustomerCurrency', asRecord(call.body), call), call),
    'PUT accounting/customercurrencies/:id/update': change,
  },
  // All three codes can be chosen, but only USD and CAD are set up as currencies, with USD as the
  // one base.
  fill: ({ add }) => {
    for (const [name, symbol] of Object.entries(first)) {
      const { currencyCodeId } = add('CurrencyCode', { name, symbol })
      if (name !== 'EUR') add('CustomerCurrency', { currencyCodeId, isBaseCurrency: name === 'USD' })
    }
  },
}
