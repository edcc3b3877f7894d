/*
 * Runs a conversion command inside a real ContentDetails screen while the stored record keeps
 * changing behind it. Each new change by others must stop the command once and be told; pressing
 * again with nothing new then saves and creates. Reads, updates and creation are spies, and the
 * toasts show what the person was told.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { answerQuestion, messages, toasts } from '../../core/messages'
import { registerComponents } from '../../core/registry'
import ContentDetails from '../details/ContentDetails.vue'
import { useConversion } from './useConversion'

const place = { service: 'maintenance', resource: 'tasks' }
const task = { ...place, entityId: 4, entityName: 'Vantrel.Task', friendlyName: 'Task', primaryKey: 'taskId' }
const schema = {
  ...place,
  name: 'task',
  entityId: 'taskId',
  properties: { notes: { title: 'Notes', inputType: 'InputText' } },
}
const written = (notes: string) => answer({ taskId: 12, notes, editMetadata: [] })

it('tells once what a colleague has written, and before it is overwritten', async () => {
  setActivePinia(createPinia())
  vi.spyOn(ApiService, 'fetchSchema').mockResolvedValue(answer(schema))
  vi.spyOn(ApiService, 'fetchEntity').mockResolvedValue(answer([task]))
  const read = vi.spyOn(ApiService, 'fetchEditItem').mockResolvedValue(written('Front axle'))
  const update = vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, __, ___, item) => answer(item))
  const create = vi.fn(async () => ({ taskId: 78 }))
  // A command as a screen would offer it. It shows failures as messages, which is how refusals end
  // up among the toasts.
  const Repeat = defineComponent({
    props: { item: { type: Object, required: true } },
    setup(props) {
      const { convert } = useConversion({ item: () => props.item, from: 'tasks', into: 'tasks', card: 'task-details' })
      return () => h('button', { onClick: () => convert(create).catch(messages.showErrorMessage) }, 'Repeat')
    },
  })
  registerComponents({ RepeatTask: async () => ({ default: Repeat }) })
  const view = {
    name: 'ContentDetails',
    schema: 'task',
    data: place,
    canRemove: true,
    commands: [{ name: 'RepeatTask' }],
  }
  const props = { view, parameters: { contentId: 12 } }
  const screen = mount(ContentDetails, { props, attachTo: document.body })
  await flushPromises()
  async function press(label: string) {
    await screen
      .findAll('button')
      .find((button) => button.text().includes(label))
      ?.trigger('click')
    // Agrees to whatever the press has asked.
    answerQuestion(true)
    await flushPromises()
  }
  const said = () => toasts.map(({ text }) => text)
  // An unsaved entry in the same field that others change, so saving would overwrite theirs.
  await screen.get('input').setValue('Both axles')

  // It comes when nobody waits for it any more.
  vi.useFakeTimers()
  // The extra argument of setTimeout is handed to resolve, so this one read answers after 70
  // seconds with "Rear axle".
  read.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 70_000, written('Rear axle'))))
  await press('Repeat')
  await vi.advanceTimersByTimeAsync(70_000)
  vi.useRealTimers()
  // The late answer adds no toast. It must not count as told either: the first round below expects
  // "Rear axle" to be announced still.
  expect(said()).toEqual(['The service does not answer.'])
  // Each round stores different notes, so each press meets something new and is refused, whether
  // it repeats or deletes.
  for (const [label, notes] of [
    ['Repeat', 'Rear axle'],
    ['Delete', 'Rear axle, left'],
    ['Repeat', 'Rear axle, right'],
  ]) {
    read.mockResolvedValue(written(notes))
    await press(label)
    expect(said().at(-1)).toContain(`Notes (now “${notes}”)`)
  }
  // Up to here nothing has been saved or created.
  expect([update.mock.calls, create.mock.calls]).toEqual([[], []])

  // The notes are still "Rear axle, right", which the last round has told, so this press goes
  // through.
  await press('Repeat')
  // The fourth argument is the record sent: the person's own entry is saved before the new record
  // is made.
  expect(update.mock.lastCall?.[3]).toMatchObject({ notes: 'Both axles' })
  expect(create).toHaveBeenCalledTimes(1)
})
