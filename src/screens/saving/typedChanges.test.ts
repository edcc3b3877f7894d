/*
 * Checks what counts as changed by a person, and how that is laid over a newer record without
 * undoing what others have stored.
 */
import { expect, it } from 'vitest'
import { changedFields, typedChanges } from './typedChanges'

const before = { notes: null, siteId: 1, site: { name: 'North' }, checks: { brakes: false, horn: false } }

it('lays what a person has changed over a newer record, also inside a field that holds others', () => {
  const typed = { ...before, siteId: 2, site: { name: 'South' }, checks: { brakes: true, horn: false } }
  // Others have set `horn` while the person set `brakes`: laying the typed `checks` over this as a
  // whole would turn `horn` off again.
  const newer = { ...before, notes: 'Squeals', checks: { brakes: false, horn: true } }
  expect({ ...newer, ...typedChanges(typed, before, newer) }).toEqual({
    notes: 'Squeals',
    siteId: 2,
    site: { name: 'South' },
    checks: { brakes: true, horn: true },
  })
  expect([...changedFields(typed, before).keys()]).toEqual(['siteId', 'checks.brakes'])
})

it('takes a text that was typed and erased again for no change', () => {
  expect(typedChanges({ ...before, notes: '' }, before)).toEqual({})
  // Here a stored text was erased, so the empty text does count.
  expect(typedChanges({ ...before, notes: '' }, { ...before, notes: 'Squeals' })).toEqual({ notes: '' })
})

it('takes no record for a change that a control has put beside its id, also within a list', () => {
  const drivers = [{ personId: 4, person: null }]
  expect(typedChanges({ drivers: [{ personId: 4, person: { name: 'Dana' } }] }, { drivers })).toEqual({})
  expect(typedChanges({ drivers: [{ personId: 5, person: { name: 'Theo' } }] }, { drivers })).not.toEqual({})
})

it('takes a maintenance code as a whole, so that nobody stores an assembly of another system', () => {
  const brakes = { systemCodeId: 30, assemblyCodeId: null, componentCodeId: null }
  const discBrakes = { ...brakes, assemblyCodeId: 302 }
  const airIntake = { systemCodeId: 20, assemblyCodeId: 201, componentCodeId: null }
  // Laying only the changed assembly over the newer record would give system 20 with assembly 302.
  expect({ ...airIntake, ...typedChanges(discBrakes, brakes, airIntake) }).toEqual(discBrakes)
  // The three codes are told as one change under `componentCodeId`, though that code itself is
  // null before and after.
  expect([...changedFields(discBrakes, brakes)]).toEqual([['componentCodeId', [30, 302, null]]])
})
