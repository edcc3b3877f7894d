/*
 * Tests how the task form draws its rules and warnings from settings and from warranty messages.
 * Settings and addresses are answered by mocks that read the variables setting and said when
 * called, so a test sets them before it opens the form. The inner form is a stub whose rules prop
 * is inspected, and the codes are changed on the reactive item to make the form ask again.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { questions, toasts } from '../../core/messages'
import SpecificationForm from '../../screens/form/SpecificationForm.vue'
import TaskSpecifications from './TaskSpecifications.vue'

const task = {
  taskId: 4,
  disposition: { status: { name: 'Open' } },
  workRequestId: 5,
  workRequest: { assetId: 6, asset: { siteId: 7 } },
  systemCodeId: null,
  assemblyCodeId: null,
  componentCodeId: null,
}

async function open(record: object = {}) {
  const item = reactive({ ...task, ...record })
  const view = mount(TaskSpecifications, {
    props: { schema: { name: 'task', properties: {} }, item },
    global: { stubs: { SpecificationForm: true } },
  })
  await flushPromises()
  // A function, because the rules change with the item and have to be read anew after each change.
  return { item, view, rules: () => view.getComponent(SpecificationForm).props('rules') ?? {} }
}

let setting: string | undefined
/** What the service says of each address. */
const said = vi.fn()
beforeEach(() => {
  setActivePinia(createPinia())
  // Both lists are shared by all tests of the module, so they are emptied in place.
  toasts.length = questions.length = 0
  // Without a setting the answer holds undefined instead of a record, which is how the case of a
  // missing setting is played.
  vi.spyOn(ApiService, 'getApplicableSetting').mockImplementation(async () => answer(setting && { value: setting }))
  vi.spyOn(ApiService, 'get').mockImplementation(async (path) => answer(said(path)))
  said.mockReturnValue({ messages: ['Keep the pump'] })
})

// Case does not matter for TRUE, and any other word such as yes turns both off. A missing setting
// is different for each: codes are not needed, but warranties are shown.
it.each([
  ['TRUE', true, true],
  ['yes', false, false],
  [undefined, false, true],
])(
  'with the settings at "%s" needs codes: %s, and shows warranties: %s',
  async (value, needsCodes, showsWarranties) => {
    setting = value
    const { rules } = await open()
    // An empty object leaves a field the rules of the schema, while an empty list of rules takes
    // them away.
    expect(rules().failureCodeId).toEqual(needsCodes ? {} : { rules: [] })
    expect(toasts.map(({ reasons }) => reasons)).toEqual(showsWarranties ? [['Keep the pump']] : [])
  },
)

it('leaves a new task the rules that it came with', async () => {
  const { rules } = await open({ taskId: 0 })
  expect(rules().workAccomplishedCodeId).toEqual({})
  expect(ApiService.getApplicableSetting).not.toHaveBeenCalled()
})

it('needs a component once a system is chosen, and checks the deepest code against the warranty', async () => {
  setting = 'false'
  // Only the address that ends with system 1 is answered with this warranty, so the assembly and
  // system 3 below do not bring it.
  said.mockImplementation((path) => ({ message: path.endsWith('systemCodeId=1') ? 'Under warranty' : '' }))
  const { item, rules, view } = await open()
  expect(rules()).not.toHaveProperty('componentCodeId')

  Object.assign(item, { systemCodeId: 1 })
  await flushPromises()
  expect(rules().componentCodeId).toEqual({ required: true })
  expect(questions).toMatchObject([{ title: 'Warranty Notification', message: 'Under warranty' }])

  // The deeper code now goes into the address in place of the system. The warning stays all the
  // same, because system 1, which caused it, is still chosen.
  Object.assign(item, { assemblyCodeId: 2 })
  await flushPromises()
  expect(said).toHaveBeenLastCalledWith(expect.stringMatching(/\?assetId=6&assemblyCodeId=2$/))
  expect(view.text()).toContain('Under warranty')

  // With another system and no assembly, nothing that caused the warning is left, and it has to
  // go.
  Object.assign(item, { systemCodeId: 3, assemblyCodeId: null })
  await flushPromises()
  expect(view.text()).not.toContain('Under warranty')
})
