/*
 * Checks which sign and state the tiles of requests and orders show for a disposition, with and
 * without details. The tiles are called directly with plain records, so nothing is fetched.
 */
import { expect, it } from 'vitest'
import type { DataRecord } from '../../core/types'
import { workOrderTile, workRequestTile } from './tiles'

const at = (dispositionName: string) => ({ disposition: { dispositionName } })
/**
 * Details that were read but found empty, which is not the same as `undefined`, when they have not
 * been read yet.
 */
const nothing = { tasks: [], technicians: [], blockingConditions: [], toDoItems: [] }

it.each([
  ['Requested', 'open'],
  ['Requested - Not required for safe operation', 'blocked'],
  ['Approved', 'checked'],
])('marks a request that is "%s" as %s', (disposition, sign) => {
  expect(workRequestTile.sign?.(at(disposition))).toBe(sign)
})

// In the first case the state is `undefined` as long as details are missing, while the sign is
// 'open' already.
it.each<[string, DataRecord, DataRecord | undefined, unknown, unknown]>([
  ['nobody has looked at', at('In Progress'), undefined, 'open', undefined],
  ['is blocked', at('In Progress'), { ...nothing, blockingConditions: ['No parts'] }, 'blocked', ['No parts']],
  ['a vendor works on', { ...at('In Progress'), vendor: { vendorName: 'Oakridge' } }, nothing, 'open', 'Oakridge'],
  ['is worked on', at('In Progress'), nothing, 'open', 'In Progress'],
  ['people are planned for', at('Scheduled'), { ...nothing, technicians: ['Haddad, Omar'] }, 'open', ['Haddad, Omar']],
])('tells of an order that %s', (_, order, details, sign, state) => {
  expect(workOrderTile.sign?.(order, details)).toBe(sign)
  expect(workOrderTile.state?.(order, details)?.[0].value).toEqual(state)
})

// An empty list, unlike `undefined`, says that there is nothing to wait for.
it('tells nothing of the state of an order that is done', () => {
  expect(workOrderTile.sign?.(at('Completed'), nothing)).toBeUndefined()
  expect(workOrderTile.state?.(at('Completed'), nothing)).toEqual([])
})
