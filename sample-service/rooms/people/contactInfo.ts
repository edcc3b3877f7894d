/*
 * Keeps telephones, street addresses and web addresses for records of any kind, and fills in those
 * of the sites. An entry points to its owner by two values, the entity id of the owner's kind and
 * the record's own id, so one table serves all kinds. Its type is found by way of a subtype, which
 * says what the entry is for. Types and subtypes must exist before keepContacts runs.
 */
import type { Feature } from '../../definitions/feature.ts'
import { kind, managers, notes, referTo, text } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { regionId } from './locations.ts'

/** Each with what its entries can be for; those of the first records are for work. */
const types = {
  Phone: ['Work', 'Mobile', 'Emergency'],
  Email: ['Work', 'Invoices'],
  Address: ['Work', 'Billing'],
  Web: ['Work'],
}

/** Stands on the cards of records that can be reached. */
export const contactBlock = { name: 'ContactInfo', title: 'Contact Information' }

/**
 * Phones may be an empty list, and the address may be left out. Within an address the second line
 * is null when there is none, so the zip keeps its place.
 */
export interface Contacts {
  phones: string[]
  address?: [address1: string, address2: string | null, zip: string]
}

/** How to reach each site: its telephones, and its address if it has one of its own. */
const contacts: Record<string, Contacts> = {
  'Harbor Street Yard': {
    phones: ['(218) 555-0110', '(218) 555-0111'],
    address: ['14 Harbor Street', 'Gate 2', '55802'],
  },
  'North Depot': { phones: ['(218) 555-0120'], address: ['2200 Depot Road', null, '55811'] },
  'Mill Road Workshop': { phones: ['(218) 555-0130'], address: ['7 Mill Road', null, '55804'] },
  'Airport Garage': { phones: ['(218) 555-0140'] },
}

/** Notes how to reach a record at work. */
export const keepContacts = (records: Records, name: string, id: unknown, { phones, address }: Contacts) => {
  const { add, all, kindNamed } = records
  const keep = (type: string, value: string) => {
    const { contactInfoTypeId } = all('ContactInfoType').find((one) => one.contactInfoTypeName === type) ?? {}
    // Takes the first subtype of the type. That is 'Work' because fill adds the purposes in the
    // order listed, so 'Work' has to stay first in each list.
    const subType = all('ContactInfoSubType').find((one) => one.contactInfoTypeId === contactInfoTypeId)
    const owner = { entityId: kindNamed(name).entityId, referencedEntityId: id }
    add('ContactInfo', { contactInfoSubTypeId: subType?.contactInfoSubTypeId, name: null, value, ...owner })
  }
  phones.forEach((phone) => keep('Phone', phone))
  if (!address) return
  const [address1, address2, postalCode] = address
  const place = { city: 'Brightwater', regionId: regionId(records, 'Minnesota'), postalCode }
  // An entry has a single text value, so the parts of an address are stored in it together as
  // JSON.
  keep('Address', JSON.stringify({ address1, address2, ...place }))
}

const fill = (records: Records) => {
  const { add, all, kindNamed } = records
  for (const [contactInfoTypeName, purposes] of Object.entries(types)) {
    const { contactInfoTypeId } = add('ContactInfoType', { contactInfoTypeName })
    for (const name of purposes) add('ContactInfoSubType', { name, contactInfoTypeId })
  }
  // The sites must have been added already, and each needs an entry under its exact name: taking
  // phones from undefined would throw.
  for (const { siteId, name } of all('Site')) keepContacts(records, 'Site', siteId, contacts[String(name)])

  // The last subtype added belongs to the last type listed, which is Web. Listing another type
  // after it would file this web address under that one.
  const { contactInfoSubTypeId } = all('ContactInfoSubType').at(-1) ?? {}
  const yard = { entityId: kindNamed('Site').entityId, referencedEntityId: all('Site')[0].siteId }
  add('ContactInfo', { contactInfoSubTypeId, name: null, value: 'https://harbor-street.example', ...yard })
}

/** Telephones, e-mail addresses and street addresses of any record. */
export const contactInfo: Feature = {
  kinds: [
    kind('ContactInfoType', 'contactinfo', 'contactInfoTypes'),
    kind('ContactInfoSubType', 'contactinfo', 'contactInfoSubTypes', { references: referTo('ContactInfoType') }),
    kind('ContactInfo', 'contactinfo', 'contactInfos', {
      references: referTo('ContactInfoSubType', 'Entity'),
      may: { create: managers, update: managers, delete: managers },
      fields: { name: text('Name'), value: notes('Value') },
    }),
  ],
  fill,
}
