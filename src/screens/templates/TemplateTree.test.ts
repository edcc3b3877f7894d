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
    for (let at = element.closest('[role=group]'); at; at = at.parentElement?.closest('[role=group]') ?? null) depth++
    return '-'.repeat(depth) + element.textContent
  })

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
  expect(tree.emitted('template-select')).toEqual([[first]])
})

it('reports the base template before a reload, and then the one that its host names', async () => {
  const fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([asset, vehicle]))
  const events: unknown[] = []
  const tree = await show({
    creating: true,
    'onTemplate-select': (chosen: typeof asset) => events.push(chosen?.templateName),
    onReloaded: () => events.push('reloaded'),
    'onSelected-template-by-name': () => events.push('named'),
  })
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
  fetchItemList.mockResolvedValue(answer([asset, vehicle, truck]))
  await tree.setProps({ reload: true })
  await flushPromises()
  await tree.setProps({ reload: false, selectTemplateByNameTrigger: 'Truck' })
  await tree.setProps({ selectTemplateByNameTrigger: 'truck' })

  expect(events).toEqual(['Asset', 'Vehicle', 'Asset', 'reloaded', 'Truck', 'named', undefined, 'named'])
})

it('keeps the tree when a reload fails, and offers another try when there is none yet', async () => {
  const fetchItemList = vi.spyOn(ApiService, 'fetchItemList').mockRejectedValueOnce({ status: 500 })
  fetchItemList.mockResolvedValueOnce(answer([asset])).mockRejectedValueOnce({ status: 500 })
  const tree = await show({})
  expect(tree.text()).toContain('could not be loaded')

  await tree.get('button').trigger('click')
  await flushPromises()
  toasts.length = 0
  await tree.setProps({ reload: true })
  await flushPromises()
  expect(shown(tree)).toEqual(['Asset'])
  expect(tree.emitted('reloaded')).toBeUndefined()
  expect(toasts).toHaveLength(1)
})
