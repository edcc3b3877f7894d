import { ApiService, segment } from '../../core/api/ApiService'
import { unlessGone } from '../../core/api/isRefusal'
import { convertToUtcDateTimeString } from '../../core/dates'
import { date } from '../../core/formats'
import type { DataRecord } from '../../core/types'

const GROUPS = '/security/securitygroups'

/** One thing that a group can allow. Each of its statuses says whether it does, and whether there is anything to allow. */
export interface GroupPermission extends DataRecord {
  friendlyName: string
  permissionType: { name: string }
}

/** A group with all that it can allow, by keys of their own: so each can be told from what others have changed. */
export interface SecurityGroup extends DataRecord {
  /** Missing until it is stored. */
  id?: number
  name: string
  permissions: Record<string, GroupPermission>
}

const compareNames = ({ friendlyName: one }: GroupPermission, { friendlyName: other }: GroupPermission) =>
  one < other ? -1 : Number(one > other)

export async function readSecurityGroup(id?: number): Promise<SecurityGroup> {
  if (!id) return { name: '', permissions: {} }
  const [{ data: group }, { data: permissions }] = await Promise.all([
    ApiService.get<DataRecord>(`${GROUPS}/${id}`),
    ApiService.get<GroupPermission[]>(`${GROUPS}/${id}/permissions`),
  ])
  const entries = permissions
    .toSorted(compareNames)
    .map((one, place) => [`${place} ${one.permissionType.name} ${one.friendlyName}`, one])
  return { ...group, name: group.name, permissions: Object.fromEntries(entries) }
}

/** Resolves to its id. */
export async function storeSecurityGroup({ permissions, ...group }: SecurityGroup): Promise<number> {
  const sent = { ...group, vantrelCustomerId: '' }
  const { data } = group.id
    ? await ApiService.put<DataRecord>(`${GROUPS}/${group.id}`, sent)
    : await ApiService.post<DataRecord>('/security/securityGroups', sent)
  const list = Object.values(permissions)
  if (list.length) await ApiService.put(`${GROUPS}/${data.id}/permissions`, list)
  return data.id
}

const userPath = (username: string) => `/security/users/${segment(username)}/securitygroups`
/** Until the end of that day, wherever people are. */
const until = (day: string | null) => (day ? `?expirationDate=${day}T12:00:00` : '')
/** The day that was chosen: at noon in UTC it is the next one already in Auckland. */
export const lastDay = (expiration?: Date | null) =>
  expiration ? date(convertToUtcDateTimeString(expiration).slice(0, 10)) : ''

/** The enrolments of people in groups, as a group sees them and as a person does. */
export const enrolments = {
  ofGroup: (groupId: number) => ApiService.getList<DataRecord[]>(`${GROUPS}/${groupId}/users`),
  ofUser: (username: string) => ApiService.getList<DataRecord[]>(userPath(username)),
  addUser: (groupId: number, username: string, day: string | null) =>
    ApiService.post(`${GROUPS}/${groupId}/users/${segment(username)}${until(day)}`),
  addGroup: (username: string, groupId: number, day: string | null) =>
    ApiService.post<DataRecord>(`${userPath(username)}/${segment(groupId)}${until(day)}`),
  removeUser: (groupId: number, username: string) =>
    unlessGone(ApiService.delete(`${GROUPS}/${groupId}/users/${segment(username)}`)),
  removeGroup: (username: string, groupId: number) =>
    unlessGone(ApiService.delete(`${userPath(username)}/${segment(groupId)}`)),
}
