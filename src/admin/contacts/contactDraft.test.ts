/*
 * Takes address entries through draftOf and storedFrom, with some typed parts in between, and
 * compares the stored text.
 */
import { expect, it } from 'vitest'
import type { ContactInfo } from '../../screens/contacts/contacts'
import { draftOf, storedFrom } from './contactDraft'

const entry = (value: string | null): ContactInfo => ({
  contactInfoId: 0,
  contactInfoSubTypeId: 3,
  name: '',
  value,
  entityId: 3,
  referencedEntityId: 1,
  contactInfoSubType: { contactInfoSubTypeId: 3, name: 'Work' },
})

it.each([
  ['a new one without a city', null, {}, { address1: null, address2: null, regionId: null, postalCode: null }],
  [
    'one with parts that only others know',
    '{"county":"Lake","city":"A"}',
    { city: 'B' },
    { county: 'Lake', city: 'B' },
  ],
  [
    'one that is no object',
    '7 Mill Road',
    { city: 'A' },
    { address1: '7 Mill Road', address2: null, regionId: null, postalCode: null, city: 'A' },
  ],
])('keeps an address as the text of an object: %s', (_, value, typed, expected) => {
  const contact = entry(value)
  const stored = storedFrom(contact, { ...draftOf(contact, 'Address'), ...typed }, 'Address')
  // Texts are compared, so the order of the parts counts: those already stored come first, and a
  // new city goes last. The undefined subtype matches a missing one, since toEqual makes no
  // difference between them.
  expect(stored).toEqual({ ...entry(JSON.stringify(expected)), contactInfoSubType: undefined })
})
