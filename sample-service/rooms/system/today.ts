/*
 * Puts together the card with the day's most important figures for the workshop: open work, assets
 * out of service, parts and costs. Each tile is a function that waits for the kinds, and the card
 * calls them when its container is asked for.
 */
import type { Feature } from '../../definitions/feature.ts'
import { hasStatus, is, type Kind, workshop } from '../../definitions/kind.ts'
import { tile, tileRows } from '../../definitions/tile.ts'

const isOpen = hasStatus('Open')

/**
 * Each inner list is one row on the screen. The very first tile also serves as the view of the
 * card, so moving it changes what the card shows there.
 */
const tiles = [
  [
    tile({
      title: 'Open Work Requests',
      counts: 'WorkRequest',
      where: [isOpen],
      opens: 'work-requests-list',
      color: '#9b1c1c',
      priority: 1,
      canSelect: true,
    }),
    tile({ title: 'Open Work Orders', counts: 'WorkOrder', where: [isOpen], opens: 'work-orders-list' }),
    tile({
      title: 'Assets Out of Service',
      counts: 'Asset',
      where: [is('disposition.dispositionName', 'Out of Service')],
      opens: 'assets-list',
    }),
  ],
  [
    tile({
      title: 'Parts in Catalog',
      counts: 'Part',
      where: [hasStatus('Active')],
      opens: 'parts-list',
    }),
    tile({
      title: 'Maintenance Costs This Month ($)',
      counts: 'MonthlyCost',
      where: [{ field: 'assetId', operator: 'isnull' }],
      field: 'cost',
      opens: 'asset-costs-list',
      lists: [
        { field: 'year', operator: 'currentyearnumber' },
        { field: 'month', operator: 'currentmonthnumber' },
      ],
    }),
  ],
]

export const today: Feature = {
  cards: [
    {
      name: 'today',
      title: 'Today',
      for: workshop,
      section: 'operations',
      icon: 'dashboard',
      // Hands the same kinds to each tile and keeps the rows as they are: three tiles, then two.
      container: (kinds: Kind[]) =>
        tileRows(
          tiles.map((row) => row.map((view) => view(kinds))),
          '50%',
        ),
      view: tiles[0][0],
    },
  ],
}
