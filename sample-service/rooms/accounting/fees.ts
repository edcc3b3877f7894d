/*
 * Describes fees and taxes with their lists and forms, and fills in a few to begin with. A fee
 * refers to a rate type, which tells how its factor is meant, while a tax has just a rate. Both
 * share the same permissions and the same readonly currency field.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { type Kind, kind, lookUp, managers, money, number, text } from '../../definitions/kind.ts'
import { salesTax } from '../inventory/partUsage.ts'

/**
 * Fees and taxes share this. Rate types are given no such permissions.
 */
const may: Kind['may'] = { create: managers, update: managers, delete: managers }
/** Forms fill in the currency. */
const currency = text('Currency', { control: { readonly: true } })

/** What vendors charge beside parts and labor. */
export const fees: Feature = {
  kinds: [
    kind('RateType', 'accounting', 'rateTypes', { shownBy: ['name'] }),
    kind('Fee', 'accounting', 'fees', {
      entityId: 392,
      isNeverTemplated: true,
      shownBy: ['name'],
      may,
      fields: {
        name: text('Name', { required: true, column: true }),
        rateTypeId: lookUp('Rate Type', 'RateType', { required: true, column: true }),
        factor: money('Factor', { required: true }),
        customerCurrencyName: currency,
      },
    }),
    kind('Tax', 'accounting', 'taxes', {
      entityId: 393,
      isNeverTemplated: true,
      shownBy: ['name'],
      may,
      fields: {
        name: text('Name', { required: true, column: true }),
        rate: number('Rate in %', { required: true, column: true, format: 'p' }),
        customerCurrencyName: currency,
      },
    }),
  ],
  cards: [
    listCard({
      name: 'fees-list',
      title: 'Fees and Other Costs',
      for: managers,
      section: 'admin',
      icon: 'money',
      lists: 'Fee',
      rows: [['name'], ['rateType.name']],
      orderBy: 'name',
    }),
    detailsCard({ for: managers, shows: 'Fee', more: { specificationsView: 'FeesAndOtherCosts' } }),
    listCard({
      name: 'taxes-list',
      title: 'Taxes',
      for: managers,
      section: 'admin',
      icon: 'money',
      lists: 'Tax',
      orderBy: 'name',
    }),
    detailsCard({ for: managers, shows: 'Tax', more: { specificationsView: 'TaxSpecifications' } }),
  ],
  // Rate types come first, because the fees refer to them by the ids that add hands out.
  fill: ({ add }) => {
    // The ids come back in the order of the names, so the two lists have to stay in step.
    const [fixed, percent] = ['Fixed', 'Percent'].map((name) => add('RateType', { name }).rateTypeId)
    add('Fee', { name: 'Disposal of Tires', rateTypeId: fixed, factor: 5 })
    // The factor goes with the rate type: 5 with Fixed above, 0.03 with Percent here.
    add('Fee', { name: 'Shop Supplies', rateTypeId: percent, factor: 0.03 })
    // The rate is the constant that part usage exports, so both start from one number.
    add('Tax', { name: 'Sales Tax', rate: salesTax })
  },
}
