import { daysAgo } from '../../daysAgo.ts'
import { detailsCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, field, kind, type Kind, lookUp, managers, money, number, text } from '../../definitions/kind.ts'
import { relationship } from '../../definitions/related.ts'
import { ownedAssets } from '../assets/models.ts'

const rhythms = ['Monthly', 'Quarterly', 'Yearly'].map((name) => ({ name }))

/** For the screen of an asset: what it costs again and again, and what it loses in value. */
export const recurringCostsOfAsset = (kinds: Kind[]) => ({
  name: 'RecurringCosts',
  title: 'Recurring Costs and Depreciation',
  recurringCosts: relationship(
    {
      lists: 'RecurringCost',
      title: 'Recurring Costs',
      by: 'assetId',
      rows: [['name'], ['amount', 'rhythm']],
      orderBy: 'name',
    },
    kinds,
  ),
  deprecations: relationship(
    {
      lists: 'Depreciation',
      title: 'Depreciations',
      by: 'assetId',
      rows: [['name'], ['amount', 'From: beginsOn']],
      orderBy: 'beginsOn',
    },
    kinds,
  ),
})

const may: Kind['may'] = { create: ['manager'], update: ['manager'], delete: ['manager'] }
const assetId = lookUp('Asset', 'Asset', { required: true })

export const recurringCosts: Feature = {
  kinds: [
    kind('RecurringCost', 'accounting', 'recurringCosts', {
      entityId: 374,
      shownBy: ['name'],
      may,
      fields: {
        assetId,
        name: text('Cost', { required: true, column: true }),
        amount: money('Amount', { required: true, column: true }),
        rhythm: field('InputDropDown', 'string')('Every', {
          required: true,
          column: true,
          control: { data: rhythms, valueName: 'name', displayValueName: 'name' },
        }),
        beginsOn: day('Begins On', { column: true }),
      },
    }),
    kind('Depreciation', 'accounting', 'depreciations', {
      entityId: 375,
      shownBy: ['name'],
      may,
      fields: {
        assetId,
        name: text('Method', { required: true, column: true }),
        amount: money('Value When Bought', { required: true, column: true }),
        years: number('Years', { required: true, column: true }),
        beginsOn: day('Begins On', { column: true }),
      },
    }),
  ],
  cards: [
    detailsCard({ for: managers, shows: 'RecurringCost' }),
    detailsCard({ for: managers, shows: 'Depreciation' }),
  ],
  fill: ({ add }) => {
    for (const { assetId, value, age } of ownedAssets) {
      const beginsOn = daysAgo(age * 360).slice(0, 10)
      add('RecurringCost', { assetId, name: 'Insurance', amount: value * 0.02, rhythm: 'Yearly', beginsOn })
      add('RecurringCost', { assetId, name: 'Parking Space', amount: 45, rhythm: 'Monthly', beginsOn })
      add('Depreciation', { assetId, name: 'Straight Line', amount: value, years: 10, beginsOn })
    }
  },
}
