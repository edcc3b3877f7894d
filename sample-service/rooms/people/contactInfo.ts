import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { regionId } from './locations.ts'

const types = ['Phone', 'Email', 'Address']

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
    const subType = all('ContactInfoSubType').find((one) => one.contactInfoTypeId === contactInfoTypeId)
    const owner = { entityId: kindNamed(name).entityId, referencedEntityId: id }
    add('ContactInfo', { contactInfoSubTypeId: subType?.contactInfoSubTypeId, name: null, value, ...owner })
  }
  phones.forEach((phone) => keep('Phone', phone))
  if (!address) return
  const [address1, address2, postalCode] = address
  const place = { city: 'Brightwater', regionId: regionId(records, 'Minnesota'), postalCode }
  keep('Address', JSON.stringify({ address1, address2, ...place }))
}

const fill = (records: Records) => {
  const { add, all } = records
  for (const contactInfoTypeName of types) {
    const { contactInfoTypeId } = add('ContactInfoType', { contactInfoTypeName })
    add('ContactInfoSubType', { name: 'Work', contactInfoTypeId })
  }
  for (const { siteId, name } of all('Site')) keepContacts(records, 'Site', siteId, contacts[String(name)])
}

/** Telephones, e-mail addresses and street addresses of any record. */
export const contactInfo: Feature = {
  kinds: [
    kind('ContactInfoType', 'contactinfo', 'contactInfoTypes'),
    kind('ContactInfoSubType', 'contactinfo', 'contactInfoSubTypes', { references: referTo('ContactInfoType') }),
    kind('ContactInfo', 'contactinfo', 'contactInfos', { references: referTo('ContactInfoSubType', 'Entity') }),
  ],
  fill,
}
