// @vitest-environment node
import { expect, it } from 'vitest'
import { callerOf } from '../../caller.fixture.ts'
import { createService } from '../../service.ts'

const username = 'ben+fleet@example.com'
/**
 * The plus and the at sign must be encoded to go through a path: ben%2Bfleet%40example.com.
 */
const userPath = `security/users/${encodeURIComponent(username)}`

interface PermissionRow {
  name: string
  permissionType: { name: string }
}

it('lets people do what their security groups allow today, and nothing else', async () => {
  const service = createService()
  const alice = callerOf(service, 'alice.novak')
  const { data: group } = await alice('POST', 'security/securityGroups', { body: { name: 'Readers of Orders' } })
  const groupPath = `security/securitygroups/${group.id}`
  // Reads the group's rows anew, changes the one for work orders as objects and sends the whole
  // list back. What an earlier call has granted therefore stays unless the new statuses name it.
  const allow = async (statuses: object) => {
    const { data: rows } = await alice('GET', `${groupPath}/permissions`)
    const isOrder = ({ name, permissionType }: PermissionRow) =>
      name === 'WorkOrder' && permissionType.name === 'Object'
    const body = rows.map((row: PermissionRow) => (isOrder(row) ? { ...row, ...statuses } : row))
    await alice('PUT', `${groupPath}/permissions`, { body })
  }
  await allow({ readAssignmentStatus: 'Granted', updateAssignmentStatus: 'Granted' })
  await alice('POST', 'security/users', { body: { username, personId: 6 } })

  const ben = callerOf(service, username)
  const change = async () => (await ben('PUT', 'maintenance/workorders/1/update', { body: { priorityId: 2 } })).status
  const enrolUntil = (day: string) =>
    alice('POST', `${groupPath}/users/${encodeURIComponent(username)}?expirationDate=${day}T12:00:00`)
  // Ben has an account but no group yet, so the change is refused.
  expect(await change()).toBe(403)
  // This enrolment is stored, but its date is over, so it must give no rights.
  await enrolUntil('2026-01-31')
  expect(await change()).toBe(403)

  // Enrolling a second time moves the date of the same enrolment: the list below has one entry,
  // not two.
  await enrolUntil('2099-12-31')
  expect((await alice('GET', `${userPath}/securitygroups`)).data).toEqual([
    { id: group.id, name: 'Readers of Orders', expirationDate: '2099-12-31T12:00:00.000Z' },
  ])
  expect(await change()).toBe(200)
  expect((await ben('GET', 'security/users/currentuserandperson')).data.permissions).toEqual([
    { name: 'WorkOrderObjects-Read', permissionTypeId: 1 },
    { name: 'WorkOrderObjects-Update', permissionTypeId: 1 },
  ])
  // Reading and updating were granted, creating was not.
  expect((await ben('POST', 'maintenance/workorders/create', { body: {} })).status).toBe(403)
  const [{ entityCustomFieldValueId }] = (await ben('GET', 'entities/entitycustomfieldvalues')).data
  const valuePath = `entities/entitycustomfieldvalues/${entityCustomFieldValueId}/update`
  expect((await ben('PUT', valuePath, { body: { value: 'x' } })).status).toBe(403)
  expect((await ben('POST', `${groupPath}/users/dana.reyes`)).status).toBe(403)
  // An empty list would change nothing, yet it is refused, since the right to change the group is
  // asked for before the rows are looked at.
  expect((await ben('PUT', `${groupPath}/permissions`, { body: [] })).status).toBe(403)

  await allow({ updateAssignmentStatus: 'NotGranted' })
  expect(await change()).toBe(403)
  // The right is given back first, so that the last refusal can only come from the enrolment that
  // is gone.
  await allow({ updateAssignmentStatus: 'Granted' })
  await alice('DELETE', `${userPath}/securitygroups/${group.id}`)
  expect(await change()).toBe(403)
})
