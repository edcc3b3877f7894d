/*
 * Checks what reading, editing and storing a group sends, by replacing the calls of ApiService
 * with spies and comparing whole addresses and bodies. A group goes through the edited record
 * between two reads, so that one person's choice and another's change both reach the stored list.
 * The enrolment calls are judged by their addresses alone, since they send no body.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { ref } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { createEditedRecord } from '../../screens/saving/editedRecord'
import { enrolments, lastDay, readSecurityGroup, type SecurityGroup, storeSecurityGroup } from './securityGroup'

const permission = (friendlyName: string, readAssignmentStatus: string) => ({
  friendlyName,
  permissionType: { name: 'Object' },
  readAssignmentStatus,
  updateAssignmentStatus: 'DoesntExist',
})

beforeEach(() => setActivePinia(createPinia()))

it('stores what was chosen beside what another administrator has allowed meanwhile', async () => {
  // Names are compared by character code, which puts capitals before small letters: this list is
  // read as Task, Zone, asset.
  let stored = [permission('asset', 'NotGranted'), permission('Zone', 'NotGranted'), permission('Task', 'NotGranted')]
  // The spy looks at the variable on each call, so a list assigned later is what the next read
  // gets.
  vi.spyOn(ApiService, 'get').mockImplementation(async (path) =>
    answer(path.endsWith('/permissions') ? stored : { id: 7, name: 'Drivers' }),
  )
  const put = vi.spyOn(ApiService, 'put').mockResolvedValue(answer({ id: 7 }))
  const group = ref<SecurityGroup>()
  const { show, catchUp } = createEditedRecord(group, () => undefined)
  show(await readSecurityGroup(7))

  // The first by that order is the one for Task, at place 0.
  const [task] = Object.values(group.value?.permissions ?? {})
  task.readAssignmentStatus = 'Granted'
  stored = stored.with(0, permission('asset', 'Granted'))
  await catchUp(() => readSecurityGroup(7))
  if (group.value) await storeSecurityGroup(group.value)

  expect(put.mock.calls).toEqual([
    ['/security/securitygroups/7', { id: 7, name: 'Drivers', vantrelCustomerId: '' }],
    [
      '/security/securitygroups/7/permissions',
      [permission('Task', 'Granted'), permission('Zone', 'NotGranted'), permission('asset', 'Granted')],
    ],
  ])
})

it('names people in addresses whatever their names hold, and the day as it was chosen', async () => {
  const post = vi.spyOn(ApiService, 'post').mockResolvedValue(answer({}))
  await enrolments.addUser(7, 'a/b+c@example.com', '2030-04-30')
  await enrolments.addGroup('a/b+c@example.com', 7, null)
  expect(post.mock.calls).toEqual([
    ['/security/securitygroups/7/users/a%2Fb%2Bc%40example.com?expirationDate=2030-04-30T12:00:00'],
    ['/security/users/a%2Fb%2Bc%40example.com/securitygroups/7'],
  ])
  // Noon in UTC on April 30 is midnight at the start of May 1 there, so formatting the local day
  // would give 5/1/2030.
  vi.stubEnv('TZ', 'Pacific/Auckland')
  onTestFinished(() => void vi.unstubAllEnvs())
  expect(lastDay(new Date('2030-04-30T12:00:00Z'))).toBe('4/30/2030')
})
