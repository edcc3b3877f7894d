import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { getObjectValueFromApi } from '../../core/fieldValues'
import { useEntities } from '../../core/stores/entities'
import { isRecord } from '../../core/values'

export interface ContactInfoSubType {
  contactInfoSubTypeId: number
  /** What it is for, as "Work". */
  name: string
  contactInfoType?: { contactInfoTypeName: string } | null
}

/** One telephone, e-mail address or street address of a record. */
export interface ContactInfo {
  /** 0 until it is stored. */
  contactInfoId: number
  contactInfoSubTypeId: number
  name: string | null
  value: string | null
  /** The kind of record that it belongs to, and its key. */
  entityId: number
  referencedEntityId: number
  contactInfoSubType?: ContactInfoSubType | null
}

interface Region {
  regionName: string
  country?: { countryName: string } | null
}

export interface Address {
  address1?: string | null
  address2?: string | null
  city?: string | null
  regionId?: number | null
  postalCode?: string | null
  region?: Region
}

/** Where somebody is, and their telephones. */
export interface Contacts {
  address?: Address
  phones: string[]
}

/** Brings along what each contact is for. */
export const withSubType = { expands: [{ name: 'ContactInfoSubType', expands: [{ name: 'ContactInfoType' }] }] }
export const typeOf = ({ contactInfoType }: ContactInfoSubType) => contactInfoType?.contactInfoTypeName

/** The contacts of one record: all of them, or those of one purpose, as "Work". */
export async function fetchContactInfos(entityId: number, id: number, purpose?: string) {
  const ofPurpose = purpose ? [equals('contactInfoSubType.name', purpose)] : []
  const { data } = await ApiService.fetchItemList<ContactInfo[]>('contactinfo', 'contactinfos', {
    filter: allOf(equals('entityId', entityId), equals('referencedEntityId', id), ...ofPurpose),
    ...withSubType,
  })
  return data
}

/** Where a site, a vendor's store or any other record is, for all purposes or for one, as "Work". */
export async function readContacts(entityName: string, id: number, purpose?: string): Promise<Contacts> {
  const { entityId } = await useEntities().requireEntity({ entityName })
  const contacts = await fetchContactInfos(entityId, id, purpose)
  const valuesOf = (type: string) =>
    contacts
      .filter(({ contactInfoSubType }) => contactInfoSubType && typeOf(contactInfoSubType) === type)
      .map(({ value }) => value ?? '')
  return { address: await readAddress(valuesOf('Address')[0]), phones: valuesOf('Phone') }
}

/** An address is kept as the text of an object. */
export function parseAddress(text?: string | null): Address | undefined {
  const address: unknown = getObjectValueFromApi(text)
  return isRecord(address) ? address : undefined
}

export async function fetchRegion(regionId: number) {
  return (await ApiService.fetchItem<Region>('locations', 'regions', regionId, { expands: [{ name: 'Country' }] })).data
}

async function readAddress(text?: string): Promise<Address | undefined> {
  const address = parseAddress(text)
  return address?.regionId ? { ...address, region: await fetchRegion(address.regionId) } : address
}

/** As on an envelope, without what is missing. */
export function addressLines({ address1, address2, city, region, postalCode }: Address, country?: string) {
  const town = [city, region?.regionName].filter(Boolean).join(', ')
  return [address1, address2, [town, postalCode, country].filter(Boolean).join(' ')].filter(Boolean)
}
