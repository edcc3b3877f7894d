/*
 * Mounts the template tree with a given list or a mocked service, and checks the drawn order, the
 * emitted choice and what a reload does to both. The four templates form one hierarchy by
 * parentTemplateId, and leaving some of them out of a list makes the gaps that the cases need.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { toasts } from '../../core/messages'
import TemplateTree from './TemplateTree.vue'

const template = (templateId: number, templateName: string, parentTemplateId: number | null = null) => ({
  templateId,
  templateName,
  parentTemplateId,
  entityId: 4,
})
const [asset, vehicle, truck, machine] = [
  template(1, 'Asset'),
  template(2, 'Vehicle', 1),
  template(3, 'Truck', 2),
  template(4, 'Machine', 1),
]

async function show(props: object) {
  const tree = mount(TemplateTree, { props: { entityId: 4, ...props } })
  await flushPromises()
  return tree
}

/** The names, each indented below its parent. */
const shown = (tree: Awaited<ReturnType<typeof show>>) =>
  tree.findAll('.q-tree__node-header-content').map(({ element }) => {
    let depth = 0
    // Each group around a node adds one dash. The search goes on from the parent, since closest
    // also matches the element it starts at and would find the same group forever.
    for (let at = element.closest('[role=group]'); at; at = at.parentElement?.closest('[role=group]') ?? null) depth++
    return '-'.repeat(depth) + element.textContent
  })

// With a base in the list, a template whose parent is absent is not drawn: Truck goes when Vehicle
// is missing. Without a base, creating decides: if set, templates with absent parents move to the
// top, otherwise the tree stays empty and the first choice is undefined.
it.each([
  [
    'children before their parents',
    false,
    [truck, vehicle, machine, asset],
    ['Asset', '-Vehicle', '--Truck', '-Machine'],
    asset,
  ],
  ['a gap', true, [asset, truck, machine], ['Asset', '-Machine'], asset],
  ['no base to create from', true, [truck, vehicle, machine], ['Vehicle', '-Truck', 'Machine'], vehicle],
  ['no base to create from, and a gap', true, [truck, machine], ['Truck', 'Machine'], truck],
  ['no base at all', false, [vehicle, truck], [], undefined],
])('draws templates with %s', async (_, creating, templateList, names, first) => {
  const tree = await show({ creating, templateList })
  expect(shown(tree)).toEqual(names)
  expect(tree.emitted('template-select')).toEqual([[first, 0]])
})

it('keeps what is chosen through a reload, and says how deep it lies', async () => {
  const fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([asset, vehicle]))
  const tree = await show({ creating: true })
  expect(fetchItemList.mock.lastCall?.[2]).toEqual({
    filter: {
      logic: 'and',
      filters: [
        { field: 'entityId', operator: 'eq', value: 4 },
        { field: 'allowEntityCreation', operator: 'eq', value: true },
      ],
    },
  })

  await tree.findAll('[role=treeitem]')[1].trigger('keydown', { keyCode: 13 })
  // The same id comes back with a new name and a new parent. The choice follows the id, so the new
  // object is emitted, now at depth 2 below Asset and Machine.
  const renamed = { ...vehicle, templateName: 'Road Vehicle', parentTemplateId: 4 }
  fetchItemList.mockResolvedValue(answer([asset, machine, renamed]))
  await tree.vm.load()
  expect(tree.emitted('template-select')).toEqual([
    [asset, 0],
    [vehicle, 1],
    [renamed, 2],
  ])
})

it('leaves the choice to its host, who may refuse another one', async () => {
  // The host holds modelValue at 1 and ignores the update, so the tree may ask for 2 but must
  // neither select it nor emit template-select for it.
  const tree = await show({ templateList: [asset, vehicle], modelValue: 1, 'onUpdate:modelValue': () => {} })
  await tree.findAll('[role=treeitem]')[1].trigger('keydown', { keyCode: 13 })
  expect(tree.emitted('update:modelValue')).toEqual([[2]])
  expect(tree.emitted('template-select')).toEqual([[asset, 0]])
  expect(tree.get('.q-tree__node--selected .q-tree__node-header-content').text()).toBe('Asset')
})

it('keeps the tree when a reload fails, and offers another try when there is none yet', async () => {
  const fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockRejectedValueOnce({ status: 500 })
  // The calls are answered in this order: the first load fails, the retry succeeds, the reload
  // fails.
  fetchItemList.mockResolvedValueOnce(answer([asset])).mockRejectedValueOnce({ status: 500 })
  const tree = await show({})
  expect(tree.text()).toContain('could not be loaded')

  await tree.get('button').trigger('click')
  await flushPromises()
  // Emptied so that the count below covers the failed reload alone.
  toasts.length = 0
  await tree.vm.load()
  expect(shown(tree)).toEqual(['Asset'])
  expect(toasts).toHaveLength(1)
})
