import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { getObjectValueFromApi } from '../../core/fieldValues'
import { useEntities } from '../../core/stores/entities'
import { isRecord } from '../../core/values'

interface ContactInfo {
  value: string | null
  contactInfoSubType?: { name: string; contactInfoType?: { contactInfoTypeName: string } } | null
}

interface Region {
  regionName: string
  country?: { countryName: string } | null
}

interface Address {
  address1?: string | null
  address2?: string | null
  city?: string | null
  postalCode?: string | null
  region?: Region
}

/** Where somebody is, and their telephones. */
export interface Contacts {
  address?: Address
  phones: string[]
}

/** Of a site, a vendor's store or any other record: all of them, or those of one purpose, as "Work". */
export async function readContacts(entityName: string, id: number, purpose?: string): Promise<Contacts> {
  const { entityId } = await useEntities().requireEntity({ entityName })
  const ofPurpose = purpose ? [equals('contactInfoSubType.name', purpose)] : []
  const { data } = await ApiService.fetchItemList<ContactInfo[]>('contactinfo', 'contactinfos', {
    filter: allOf(equals('entityId', entityId), equals('referencedEntityId', id), ...ofPurpose),
    expands: [{ name: 'ContactInfoSubType', expands: [{ name: 'ContactInfoType' }] }],
  })
  const valuesOf = (type: string) =>
    data
      .filter(({ contactInfoSubType }) => contactInfoSubType?.contactInfoType?.contactInfoTypeName === type)
      .map(({ value }) => value ?? '')
  return { address: await readAddress(valuesOf('Address')[0]), phones: valuesOf('Phone') }
}

async function readAddress(text?: string): Promise<Address | undefined> {
  const address: unknown = getObjectValueFromApi(text)
  if (!isRecord(address)) return undefined
  const { regionId } = address
  if (!regionId) return address
  const query = { expands: [{ name: 'Country' }] }
  return { ...address, region: (await ApiService.fetchItem<Region>('locations', 'regions', regionId, query)).data }
}

/** As on an envelope, without what is missing. */
export function addressLines({ address1, address2, city, region, postalCode }: Address, country?: string) {
  const town = [city, region?.regionName].filter(Boolean).join(', ')
  return [address1, address2, [town, postalCode, country].filter(Boolean).join(' ')].filter(Boolean)
}
