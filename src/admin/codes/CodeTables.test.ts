/*
 * Mounts the card of code tables and checks which table opens first and whether the query reaches
 * it. A small list registered as ContentList prints its schema and whether it was given an
 * operation, so the text of the tab panel answers both questions. The tests open the card through
 * one helper, which waits for the asynchronous loaders before anything is read.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { registerComponents } from '../../core/registry'
import CodeTables from './CodeTables.vue'

const List = defineComponent({
  props: { view: { type: Object, required: true }, parameters: { type: Object, default: undefined } },
  template: '<p>{{ view.schema }}, {{ parameters?.operation ? "asked" : "its own" }}</p>',
})
registerComponents({ ContentList: async () => ({ default: List }) })

const tables = ['system-code-config', 'complaint-config', 'priority-config'].map((schema) => ({
  title: schema,
  view: { name: 'ContentList', schema },
}))
const query = { queryId: 4, operation: { amount: 5 } }

async function open(parameters?: object) {
  const card = mount(CodeTables, { props: { view: { tables }, parameters } })
  await flushPromises()
  const choose = async (tab: number) => {
    await card.findAll('[role=tab]')[tab].trigger('click')
    await flushPromises()
  }
  return { card, choose, shown: () => card.get('[role=tabpanel]').text() }
}

// A chosen tab outlives the card, as the last test shows. The state is emptied so that no test
// begins at a tab chosen in another.
beforeEach(() => history.replaceState(null, ''))

it.each([
  ['that of its kind of record', { ...query, entityId: 258 }, 'complaint-config, asked'],
  ['the first one', { ...query, entityId: 262 }, 'system-code-config, asked'],
  ['the first one', undefined, 'system-code-config, its own'],
])('shows a query in %s, and no other table with it', async (_, parameters, first) => {
  const { choose, shown } = await open(parameters)
  expect(shown()).toBe(first)
  await choose(2)
  expect(shown()).toBe('priority-config, its own')
  // In the first row this table was opened with the query. Coming back to it by its tab shows its
  // own records.
  await choose(1)
  expect(shown()).toBe('complaint-config, its own')
})

it('shows the table again that a person has left for one of its codes', async () => {
  const { card, choose } = await open({ ...query, entityId: 258 })
  await choose(2)
  card.unmount()
  // The parameters are the same again, but the tab chosen before goes ahead of the table for 258,
  // and the query is not applied.
  expect((await open({ ...query, entityId: 258 })).shown()).toBe('priority-config, its own')
})
