import { ApiService, segment } from '../../core/api/ApiService'
import { isGone } from '../../core/api/isRefusal'
import { allOf, equals } from '../../core/api/query'
import type { DataRecord } from '../../core/types'
import { formOf } from '../../screens/form/formOf'

/** What a person signs on with, and the sites that they may reach. */
export interface SecurityUser extends DataRecord {
  /** Missing until it is stored. */
  id?: number
  /** An e-mail address. */
  username: string
  hasAccessToAllSites: boolean
  accessibleSites: number[]
}

async function findUser(personId: number) {
  try {
    return (await ApiService.getList<DataRecord[]>(`/security/users?personId=${personId}`)).data[0]
  } catch (failure) {
    // Only this answer means that there is no sign-on: after any other, the person might get a second one.
    if (isGone(failure)) return undefined
    throw failure
  }
}

/** Forms edit the permissions for sites beside the other fields. */
export async function readSecurityUser(personId: number): Promise<SecurityUser> {
  const { sitePermissions, ...user } = (await findUser(personId)) ?? { vantrelCustomerId: '', personId }
  return {
    ...user,
    username: user.username ?? '',
    hasAccessToAllSites: sitePermissions?.hasAccessToAllSites ?? false,
    accessibleSites: sitePermissions?.accessibleSites ?? [],
  }
}

/** The service knows a stored sign-on by the name that it was stored with last. */
export function storeSecurityUser(user: SecurityUser, storedName: string) {
  const { hasAccessToAllSites, accessibleSites, ...own } = user
  const sent = { ...own, email: user.username, sitePermissions: { hasAccessToAllSites, accessibleSites } }
  return user.id
    ? ApiService.put<DataRecord>(`/security/users/${segment(storedName)}`, sent)
    : ApiService.post<DataRecord>('/security/users', sent)
}

const nameAndUnit = [{ field: 'name' }, { text: ' ' }, { field: 'organizationalUnit.organizationalUnitName' }]
const sites = {
  service: 'sites',
  resource: 'sites',
  value: 'siteId',
  text: 'name',
  labels: { selected: { fields: [{ field: 'name' }] }, rows: [{ columns: nameAndUnit }] },
  operation: {
    filter: allOf(equals('disposition.status.name', 'Active')),
    orderBy: [
      { field: 'name', dir: 'asc' },
      { field: 'organizationalUnit.organizationalUnitName', dir: 'asc' },
    ],
    expands: [{ name: 'OrganizationalUnit' }],
  },
}

export const securityUserForm = (hasAccessToAllSites = false) =>
  formOf(
    'security-user',
    {
      username: { title: 'Email Address', inputType: 'InputText', inputSubType: 'email' },
      hasAccessToAllSites: {
        title: 'Access All Sites?',
        type: 'boolean',
        inputType: 'InputBoolean',
        isOptional: true,
      },
      accessibleSites: {
        title: 'Which sites?',
        type: 'array',
        inputType: 'InputDropDown',
        placeholder: 'Select Sites',
        multiple: true,
        isOptional: true,
        hidden: hasAccessToAllSites,
        resource: sites,
      },
    },
    'id',
  )
