import type { Card } from '../../definitions/card.ts'

/** The menu begins with these; every other card with a section follows in the order of the rooms. */
const first = [
  'my-tasks-list',
  'tasks-list',
  'work-requests-list',
  'work-estimates-list',
  'work-orders-list',
  'work-order-workboard',
  'workorderanalytics-list',
  'my-assets',
  'assets-list',
  'meter-readings-list',
  'parts-list',
  'purchase-order-workboard',
  'personnel-list',
]
const rank = ({ name }: Card) => (first.includes(name) ? first.indexOf(name) : first.length)

export const menuOf = (cards: Card[]) =>
  cards
    .filter(({ section }) => section)
    .toSorted((one, other) => rank(one) - rank(other))
    .map(({ name, title, icon, section, favorite = false }, index) => {
      const entry = { id: name, name, title, icon, section, favorite }
      return { ...entry, mobile: true, browser: true, ordinal: index + 1 }
    })
