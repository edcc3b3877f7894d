import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { regionId } from './locations.ts'

const types = ['Phone', 'Email', 'Address']

/** How to reach each site: its telephones, and its address if it has one of its own. */
const contacts: Record<
  string,
  { phones: string[]; address?: [address1: string, address2: string | null, zip: string] }
> = {
  'Harbor Street Yard': {
    phones: ['(218) 555-0110', '(218) 555-0111'],
    address: ['14 Harbor Street', 'Gate 2', '55802'],
  },
  'North Depot': { phones: ['(218) 555-0120'], address: ['2200 Depot Road', null, '55811'] },
  'Mill Road Workshop': { phones: ['(218) 555-0130'], address: ['7 Mill Road', null, '55804'] },
  'Airport Garage': { phones: ['(218) 555-0140'] },
}

const fill = (records: Records) => {
  const { add, all, kindNamed } = records
  const workIds = new Map(
    types.map((contactInfoTypeName) => {
      const { contactInfoTypeId } = add('ContactInfoType', { contactInfoTypeName })
      return [contactInfoTypeName, add('ContactInfoSubType', { name: 'Work', contactInfoTypeId }).contactInfoSubTypeId]
    }),
  )
  for (const { siteId, name } of all('Site')) {
    const { phones, address } = contacts[String(name)]
    const keep = (type: string, value: string) =>
      add('ContactInfo', {
        contactInfoSubTypeId: workIds.get(type),
        name: null,
        value,
        entityId: kindNamed('Site').entityId,
        referencedEntityId: siteId,
      })
    phones.forEach((phone) => keep('Phone', phone))
    if (!address) continue
    const [address1, address2, postalCode] = address
    const place = { city: 'Brightwater', regionId: regionId(records, 'Minnesota'), postalCode }
    keep('Address', JSON.stringify({ address1, address2, ...place }))
  }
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
