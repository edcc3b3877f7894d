/*
 * Gathers the address and the telephones of one site as a flat list of text lines. The contact
 * records come in one request with their type names expanded, and are then told apart by those
 * names. The text of the first address is turned into an object, completed with its region and
 * country from a further request, and put before the telephones.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { getObjectValueFromApi } from '../../core/fieldValues'
import { useMessages } from '../../core/messages'
import { useEntities } from '../../core/stores/entities'
import { isRecord } from '../../core/values'

interface Contact {
  value: string | null
  contactInfoSubType?: { contactInfoType?: { contactInfoTypeName: string } } | null
}

interface Region {
  regionName: string
  country?: { countryName: string } | null
}

/** Where a site is, and its telephones, line by line. */
export async function readSiteContacts(siteId: number) {
  const { entityId } = await useEntities().requireEntity({ entityName: 'Vantrel.Site' })
  const { data } = await ApiService.fetchItemList<Contact[]>('contactinfo', 'contactinfos', {
    filter: allOf(equals('entityId', entityId), equals('referencedEntityId', siteId)),
    expands: [{ name: 'ContactInfoSubType', expands: [{ name: 'ContactInfoType' }] }],
  })
  const valuesOf = (type: string) =>
    data
      .filter(({ contactInfoSubType }) => contactInfoSubType?.contactInfoType?.contactInfoTypeName === type)
      .map(({ value }) => value ?? '')
  // The first address alone counts; without one, `addressLines` gets undefined. A telephone
  // without a value stays in the list as an empty string.
  return [...(await addressLines(valuesOf('Address')[0])), ...valuesOf('Phone')]
}

async function addressLines(text?: string): Promise<string[]> {
  const address: unknown = getObjectValueFromApi(text)
  if (!isRecord(address)) return []
  const { address1, address2, city, regionId, postalCode } = address
  const region = regionId && (await readRegion(regionId))
  // Missing pieces are dropped before joining, so no double blanks arise: city 'Springfield',
  // region 'Ohio', postal code 45501 and no country give 'Springfield, Ohio 45501'.
  const place = region && [city && `${city},`, region.regionName, postalCode, region.country?.countryName]
  return [address1, address2, place?.filter(Boolean).join(' ')].filter(Boolean)
}

/** Without it the street and the telephones still help. */
async function readRegion(regionId: number) {
  try {
    const query = { expands: [{ name: 'Country' }] }
    return (await ApiService.fetchItem<Region>('locations', 'regions', regionId, query)).data
  } catch (failure) {
    useMessages().showErrorMessage(failure)
    // The undefined makes the place line drop out, while the street lines stay.
    return undefined
  }
}
