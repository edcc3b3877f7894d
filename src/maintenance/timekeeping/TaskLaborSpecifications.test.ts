/*
 * Mounts the labor specifications of a task and reads the filter they hand to SpecificationForm
 * for the timeManagerId field. The site comes from a mocked ApiService.fetchItem, which fails for
 * the first mount and answers site 12 for the next. The filters are compared as whole lists, so an
 * extra or a missing condition fails the test too.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import SpecificationForm from '../../screens/form/SpecificationForm.vue'
import TaskLaborSpecifications from './TaskLaborSpecifications.vue'

beforeEach(() => setActivePinia(createPinia()))

const isActive = { field: 'person.disposition.status.name', operator: 'eq', value: 'Active' }
const ofSite = (value: number) => ({ field: 'person.siteId', operator: 'eq', value })

it('offers the people of the site, all on request, and nobody while the site is not known', async () => {
  const read = vi.spyOn(ApiService, 'fetchItem').mockRejectedValueOnce(new Error('away'))
  const schema = { name: 'task-time-segment', properties: { timeManagerId: { resource: { value: 'timeManagerId' } } } }
  const open = async () => {
    const view = mount(TaskLaborSpecifications, { props: { schema, item: { taskId: 7, showAllLaborers: false } } })
    await flushPromises()
    return view
  }
  const offered = (view: Awaited<ReturnType<typeof open>>) => {
    const resource = view.getComponent(SpecificationForm).props('rules')?.timeManagerId?.resource
    expect(resource?.value).toBe('timeManagerId')
    return resource?.operation?.filter?.filters
  }
  // The failed read leaves site 0 in the filter. Dropping the site condition instead would leave
  // isActive alone, which is what showAllLaborers gives.
  expect(offered(await open())).toEqual([isActive, ofSite(0)])

  read.mockResolvedValue(answer({ workRequest: { workOrder: { siteId: 12 } } }))
  const view = await open()
  expect(offered(view)).toEqual([isActive, ofSite(12)])
  await view.setProps({ item: { taskId: 7, showAllLaborers: true } })
  expect(offered(view)).toEqual([isActive])
})
