/*
 * Drives the logic of a dropdown field from its first read to the value, the related record and
 * the events that come out of it. `field` mounts it without a component: it builds reactive props
 * and a model, provides a form, starts the first read and lets pending promises run. A test then
 * changes a prop, the model or the search text, settles again and looks at the outcome. Answers
 * come from spies on `ApiService`, which have to be set before `field` is called. Time is faked,
 * so retries happen only when a test moves the clock.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, effectScope, reactive, ref, watch, type EffectScope } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { answer } from '../../core/api/answer.fixture'
import { formKey } from '../../core/contexts'
import { toasts } from '../../core/messages'
import { useDevice } from '../../core/stores/device'
import { useUser } from '../../core/stores/user'
import type { DataRecord, DataValue, QueryOperation } from '../../core/types'
import type { DropDownProps, DropDownValue } from './dropDownProps'
import { useChoice } from './useChoice'

/**
 * Fits the definition `sites`, with `siteId` as the value and `name` as the text.
 */
const site = (siteId: number) => ({ siteId, name: `Site ${siteId}` })
const sites = { service: 'sites', resource: 'sites', value: 'siteId', text: 'name' }
const where = (...filters: DataRecord[]): QueryOperation => ({ filter: { logic: 'and', filters } })

/**
 * Until a test gives it an answer, the spy calls the real method.
 */
const fetchList = () => vi.spyOn(ApiService, 'fetchItemList')
const fetchOne = () => vi.spyOn(ApiService, 'fetchItem')

/**
 * Holds the effects that `field` creates. Stopping it stands for the removal of the field.
 */
let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  scope = effectScope()
  // The array is imported and shared, so it is emptied in place; otherwise messages would be
  // counted again in the next test.
  toasts.length = 0
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

/**
 * Runs what waits on promises, but stays short of the 5000 ms after which a failed read is tried
 * again.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

/** A field over sites, after its first read. */
async function field(given: Partial<DropDownProps> = {}, value: DropDownValue = null, isNew = true) {
  // `given` comes last and can override each default. The object is reactive so that later changes
  // to a prop reach the field.
  const props = reactive<DropDownProps>({ clearable: true, fetchSelectedValue: true, resource: sites, ...given })
  const model = ref<DropDownValue | undefined>(value)
  const events = { onNewList: vi.fn(), onChange: vi.fn() }
  const form = createApp({}).provide(formKey, { isNew, validationErrors: null, unfinished: new Set<string>() })
  // The form is injected, which needs the app's context, while the effects need the scope to end
  // with. The call therefore runs inside both.
  const choice = form.runWithContext(() => scope.run(() => useChoice(props, model, events)))
  if (!choice) throw new Error('The scope has ended')
  // Not awaited: a failed read waits for the faked clock, which nobody would move in the meantime.
  void choice.fetchData()
  await settle()
  const ids = () => choice.list.value.map(({ siteId }) => siteId)
  return { props, model, events, choice, ids }
}

it('asks for the options with the values of the record, the person and the rules', async () => {
  const read = fetchList().mockResolvedValue(answer([site(1), site(7)]))
  useUser().data = { personId: 5 }
  const suppressed = {
    ruleOperatorId: 1,
    ruleOperator: { ruleOperatorId: 1, name: 'SuppressedValue' },
    ruleValue: '[7]',
  }
  const { choice, ids } = await field({
    item: { ouId: 3 },
    validationRules: [suppressed],
    resource: {
      ...sites,
      operation: where(
        { field: 'ouId', operator: 'eq', sourceValue: 'ouId' },
        { field: 'managerId', operator: 'eq', value: '@personId' },
      ),
    },
  })
  const conditions = [
    { field: 'ouId', operator: 'eq', value: 3 },
    { field: 'managerId', operator: 'eq', value: 5 },
  ]
  const allowed = { field: 'siteId', operator: 'neq', value: 7 }
  expect(read).toHaveBeenLastCalledWith('sites', 'sites', { page: 1, amount: 1000, ...where(...conditions, allowed) })
  // The answer contains site 7 in spite of the condition, and the list leaves it out all the same.
  expect(ids()).toEqual([1])

  await choice.handleQueryChange('yard')
  const search = { logic: 'or', filters: [{ field: 'name', operator: 'contains', value: 'yard' }] }
  // Arrays are compared place by place, so this also fixes the order: the definition's conditions,
  // then the search, then the rule.
  expect(read.mock.lastCall?.[2]).toMatchObject(where(...conditions, search, allowed))
})

// Put into the "or" itself, the search would add results instead of narrowing them. Both groups
// therefore stand side by side under a new "and".
it('keeps an "or" of the definition as it is when a search narrows it', async () => {
  const read = fetchList().mockResolvedValue(answer([site(4)]))
  const either = { logic: 'or', filters: [{ field: 'a', operator: 'gt', value: 1 }] }
  const { choice } = await field({ resource: { ...sites, operation: { filter: either } } }, 4)
  await choice.handleQueryChange('x')
  const search = [{ field: 'name', operator: 'contains', value: 'x' }]
  expect(read.mock.lastCall?.[2]).toMatchObject(where(either, { logic: 'or', filters: search }))
})

it('asks nothing while a value is missing', async () => {
  const read = fetchList().mockResolvedValue(answer([site(1)]))
  const operation = where({ field: 'ouId', operator: 'eq', sourceValue: 'ouId' })
  const { props, choice, ids } = await field({ item: { ouId: null }, resource: { ...sites, operation } })
  expect(read).not.toHaveBeenCalled()
  expect(choice.obstacle.value).toBe('incomplete')

  // `item` is optional in the props, hence the check. Filling the field is enough to start the
  // read; nobody calls `fetchData` again.
  if (props.item) props.item.ouId = 3
  await settle()
  expect(choice.obstacle.value).toBeUndefined()
  expect(ids()).toEqual([1])
})

// Only a change between two real values clears the choice, even though the new list still offers
// site 1. Where either side is empty, the choice stays.
it.each([
  ['from one value to another', 3, 4, null],
  ['from nothing to a value', null, 4, 1],
  ['from a value to nothing', 3, null, 1],
])('reads again when the record changes %s', async (_, before, after, kept) => {
  const read = fetchList().mockResolvedValue(answer([site(1)]))
  fetchOne().mockResolvedValue(answer(site(1)))
  // In a group, so that it may stay empty.
  const operation = where({ filters: [{ field: 'ouId', operator: 'eq', sourceValue: 'ouId' }] })
  const { props, model } = await field({ item: { ouId: before }, resource: { ...sites, operation } }, 1)
  if (props.item) props.item.ouId = after
  await settle()
  expect(read).toHaveBeenCalledTimes(2)
  expect(model.value).toBe(kept)
})

it('offers nothing of the former list while the next one is on its way', async () => {
  const read = fetchList().mockResolvedValue(answer([site(1), site(2)]))
  const operation = where({ field: 'ouId', operator: 'eq', sourceValue: 'ouId' })
  const { props, ids } = await field({ item: { ouId: 3 }, resource: { ...sites, operation } })
  // This promise never settles, which holds the field in the gap between two lists.
  read.mockReturnValue(new Promise(() => {}))
  if (props.item) props.item.ouId = 4
  await settle()
  expect(ids()).toEqual([])
})

it('leaves the value of another record alone', async () => {
  fetchList().mockResolvedValue(answer([site(1)]))
  const operation = where({ field: 'ouId', operator: 'eq', sourceValue: 'ouId' })
  const { props, model } = await field({ item: { ouId: 3 }, resource: { ...sites, operation } }, 1)
  // Here the whole record is exchanged, not a field within it. The value 1 belongs to the new
  // record, so the change of `ouId` from 3 to 4 must not clear it.
  props.item = { ouId: 4 }
  await settle()
  expect(model.value).toBe(1)
})

// A failure is read once and then tried again three times, 5 seconds apart, which fits well into
// the minute that passes. A refusal is final after one read.
it.each([
  ['is down', 500, 4, 'failed', 'Could not fetch options data for Site.'],
  ['refuses the list', 403, 1, 'refused', 'Not for you'],
])('locks the field when the service %s', async (_, status, reads, obstacle, words) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await useDevice().getDeviceInformation()
  const read = fetchList().mockRejectedValue({ status, data: { friendlyMessage: 'Not for you' } })
  const { choice, events } = await field({ title: 'Site', required: true })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(read).toHaveBeenCalledTimes(reads)
  expect(choice.obstacle.value).toBe(obstacle)
  expect(choice.settled.value).toBe(true)
  expect(toasts.map(({ text }) => text)).toEqual([expect.stringContaining(words)])
  // A refusal still reports a list, while a failure reports none.
  expect(events.onNewList).toHaveBeenCalledTimes(status === 403 ? 1 : 0)
})

it('does not try again once the field is gone', async () => {
  const read = fetchList().mockRejectedValue({ status: 500 })
  await field()
  // The field goes while the wait before the next try is running. Whether anybody still wants the
  // list is asked only after that wait.
  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(read).toHaveBeenCalledTimes(1)
})

it('drops an answer that a later one has overtaken', async () => {
  const answers: ((data: DataValue) => void)[] = []
  // Each read leaves its resolver here, so the test can answer the second before the first.
  fetchList().mockImplementation(() => new Promise((resolve) => answers.push((data) => resolve(answer(data)))))
  const { choice, ids } = await field()
  // The first read is no longer shared by now, so this call gets a read of its own, at place 1.
  void choice.fetchData()
  answers[1]([site(2)])
  await settle()
  answers[0]([site(1)])
  await settle()
  expect(ids()).toEqual([2])
})

it('reads a list once for all fields that ask for it in the same moment, and anew for a later one', async () => {
  const read = fetchList().mockResolvedValue(answer([site(1)]))
  // Both fields ask before the microtask that ends the sharing has run. The third one below asks
  // after it, and so reads anew.
  await Promise.all([field(), field()])
  expect(read).toHaveBeenCalledTimes(1)
  await field()
  expect(read).toHaveBeenCalledTimes(2)
})

// "Site 9" is no number and can't be read as an id, so the name is looked up through the list with
// an "eq" condition.
it('finds a chosen name that the list lacks', async () => {
  const list = fetchList()
    .mockResolvedValueOnce(answer([site(1)]))
    .mockResolvedValue(answer([site(9)]))
  const { choice } = await field({ alternateValueFetch: true, resource: { ...sites, value: 'name' } }, 'Site 9')
  expect(choice.optionOf('Site 9')).toEqual(site(9))
  expect(list.mock.lastCall?.[2]).toMatchObject(where({ field: 'name', operator: 'eq', value: 'Site 9' }))
})

// The path depends on the kind: "sites" is read below its list, "vendorstores/list" loses its
// ending, and with `alternateValueFetch` no read by id takes place.
it.each([
  ['sites', {}, 'sites/list'],
  ['vendorstores/list', {}, 'vendorstores'],
  ['sites', { alternateValueFetch: true }, undefined],
])('reads the chosen record of "%s" that the list lacks', async (resource, given, path) => {
  const list = fetchList()
    .mockResolvedValueOnce(answer([site(1)]))
    .mockResolvedValue(answer([site(9)]))
  const one = fetchOne().mockResolvedValue(answer(site(9)))
  const item: DataRecord = { siteId: 9 }
  const operation = where({ field: 'active', operator: 'eq', value: true })
  const { ids, model } = await field(
    { ...given, item, field: 'siteId', resource: { ...sites, resource, operation } },
    9,
  )

  // The empty query shows that the filter on `active` is dropped. A chosen record that the filter
  // excludes can still be found this way.
  if (path) expect(one).toHaveBeenCalledExactlyOnceWith('sites', path, 9, {})
  else expect(list.mock.lastCall?.[2]).toMatchObject(where({ field: 'siteId', operator: 'eq', value: 9 }))
  expect(ids()).toEqual([1, 9])
  expect(model.value).toBe(9)
  // The record goes beside its id, under the field's name without "Id".
  expect(item.site).toEqual(site(9))
})

it('reads only the chosen record for a locked field', async () => {
  const list = fetchList()
  const one = fetchOne().mockResolvedValue(answer(site(9)))
  const { ids } = await field({ readonly: true }, 9)
  // Without a value there is nothing to read, so two locked fields make one read between them.
  await field({ readonly: true })
  expect(ids()).toEqual([9])
  expect(one).toHaveBeenCalledTimes(1)
  expect(list).not.toHaveBeenCalled()
})

// With a missing value the first query is never sent, so the alternate's read is the only one. In
// the other cases it is the second.
it.each([
  ['there is nothing', () => Promise.resolve(answer([])), {}, 2],
  ['the list is refused', () => Promise.reject({ status: 403 }), {}, 2],
  ['a value is missing', undefined, where({ field: 'ouId', operator: 'eq', sourceValue: 'ouId' }), 1],
])('asks the alternate when %s, once and for good', async (_, first, operation, reads) => {
  const alternate = { operation: { amount: 5 }, value: 'yardId', text: 'yard' }
  const read = fetchList().mockResolvedValue(answer([{ yardId: 2 }]))
  if (first) read.mockImplementationOnce(first)
  const { choice } = await field({ resource: { ...sites, operation, alternate } })
  // The amount of 5 comes from the alternate and replaces the usual 1000. Its `value` takes over
  // as well, or the ids of its records would not be found.
  expect(read.mock.lastCall?.[2]).toEqual({ page: 1, amount: 5 })
  expect(choice.dropDownValue.value).toBe('yardId')
  expect(choice.obstacle.value).toBeUndefined()

  await choice.handleQueryChange('x')
  // The search adds no read to the count, and the alternate isn't asked a second time.
  expect(read).toHaveBeenCalledTimes(reads)
})

it('does not take the alternate for a search without a result', async () => {
  const read = fetchList()
    .mockResolvedValueOnce(answer([site(1)]))
    .mockResolvedValue(answer([]))
  const { choice, ids } = await field({ resource: { ...sites, alternate: { operation: {} } } })
  await choice.handleQueryChange('x')
  expect(ids()).toEqual([])
  await choice.handleQueryChange('')
  expect(ids()).toEqual([1])
  // Emptying the search brings back the first list without a third read.
  expect(read).toHaveBeenCalledTimes(2)
})

// 0 counts as nothing chosen, just like null. A field for several keeps its empty list, and a
// locked one is left untouched, even if neither can be cleared.
it.each([
  ['that must have a value', { clearable: false }, null, 1],
  ['that has 0 for none', { clearable: false }, 0, 1],
  ['that can stay empty', {}, null, null],
  ['for several', { clearable: false, multiple: true }, [], []],
  ['that is locked', { clearable: false, readonly: true, fetchSelectedValue: false }, null, null],
])('takes a lone option for a field %s', async (_, given, before, after) => {
  const { model } = await field({ data: [site(1)], ...given }, before)
  expect(model.value).toEqual(after)
})

it('writes nothing of its own into a stored record', async () => {
  // The last argument marks the record as stored. In a new record the same field would take site
  // 1, as the test above shows.
  const empty = await field({ data: [site(1)], clearable: false }, null, false)
  expect(empty.model.value).toBeNull()

  // The chosen site is no longer on offer.
  const retired = await field({ resource: { ...sites, data: [site(1), site(2)] } }, 2, false)
  // Site 2 leaves the options, yet it stays the value and can still be shown.
  retired.props.resource = { ...sites, data: [site(1)] }
  await settle()
  expect(retired.model.value).toBe(2)
  expect(retired.choice.optionOf(2)).toEqual(site(2))
  // A value that was never on offer is kept too, as long as the record is a stored one.
  retired.model.value = 8
  await settle()
  expect(retired.model.value).toBe(8)
})

it('shows what the record itself says of a choice whose options are refused', async () => {
  fetchList().mockRejectedValue({ status: 403 })
  fetchOne().mockRejectedValue({ status: 403 })
  const { choice } = await field({ field: 'siteId', item: { siteId: 3, site: site(3) } }, 3, false)
  // The record's own `site` stands in for the option with id 3. It says nothing about 4, so that
  // one stays undefined.
  expect([3, 4].map(choice.shownOption)).toEqual([site(3), undefined])
  expect([choice.isWithheld(3), toasts]).toEqual([true, []])
})

it('searches the options at hand when the service can not', async () => {
  const read = fetchList().mockResolvedValueOnce(answer([site(1), site(2)]))
  const { choice, ids } = await field()
  read.mockRejectedValue({ status: 500 })
  void choice.handleQueryChange('site 2')
  // Three further tries at 5000 ms each make up the 15 seconds. Only then does the search fall
  // back on the two sites already read.
  await vi.advanceTimersByTimeAsync(15_000)
  expect(ids()).toEqual([2])
  expect(toasts).toHaveLength(1)
})

it('never takes the only option that a search has left', async () => {
  fetchList()
    .mockResolvedValueOnce(answer([site(1), site(2)]))
    .mockResolvedValue(answer([site(2)]))
  // A field that can't be cleared takes a lone option by itself, so it would take site 2 here if a
  // search result counted as one.
  const { choice, model, ids } = await field({ clearable: false })
  await choice.handleQueryChange('2')
  await settle()
  expect(ids()).toEqual([2])
  expect(model.value).toBeNull()

  // Nor the one that a host has found.
  const hosted = await field({ clearable: false, useCustomQueryHandler: true, data: [site(1), site(2)] })
  // The search has to come before the host shortens `data`, since that order tells a found option
  // from a lone one.
  await hosted.choice.handleQueryChange('2')
  hosted.props.data = [site(2)]
  await settle()
  expect(hosted.model.value).toBeNull()
})

it('puts the chosen option into the record, beside its id, before it reports the id', async () => {
  const item = reactive<DataRecord>({ siteId: null })
  const { choice, model, events } = await field({ item, field: 'siteId', data: [site(1), site(2)] })
  const reported = vi.fn(() => item.site)
  // A synchronous watcher runs at the very moment the id is set, and so sees whether `site` is
  // already there. A deferred one would run after both writes and hide a wrong order.
  watch(model, reported, { flush: 'sync' })
  choice.handleSelect(site(2))
  expect(reported).toHaveReturnedWith(site(2))
  expect(model.value).toBe(2)
  expect(events.onChange).toHaveBeenLastCalledWith(site(2))

  choice.clear()
  expect([item.site, model.value]).toEqual([null, null])
})

// The field's name has to end in "Id" to yield a place for the record. With the value path
// "site.siteId" it is the nested site that is written, not the option around it.
it.each([
  ['"Id" is missing', { field: 'site' }, undefined],
  ['it holds settings', { field: 'siteId', formType: 'Settings' }, undefined],
  ['the option leads to the record', { field: 'siteId', resource: { value: 'site.siteId' } }, site(2)],
])('writes what belongs into the record where %s', async (_, given, written) => {
  const item: DataRecord = {}
  const data = [{ ...site(2), site: site(2) }]
  await field({ item, data, ...given }, 2)
  expect(item).toEqual(written ? { site: written } : {})
})

// A filled `data` proves that 8 is not on offer, while an empty one proves nothing yet. With a
// service, the missing record is read by its id before anything is decided.
it.each([
  ['clears one that a fixed list lacks', { data: [site(1)] }, null, ''],
  ['adds one that may be new', { data: [site(1)], resource: { ...sites, allowCreate: true } }, 8, 'shown'],
  ['keeps one whose list has yet to come', { data: [] }, 8, ''],
  ['keeps one that only the service knows', {}, 8, 'shown'],
])('follows a later value: %s', async (_, given, kept, shown) => {
  fetchList().mockResolvedValue(answer([site(1)]))
  fetchOne().mockResolvedValue(answer(site(8)))
  const { model, choice } = await field(given)
  model.value = 8
  await settle()
  expect(model.value).toBe(kept)
  expect(choice.optionOf(8) ? 'shown' : '').toBe(shown)
})

it('adds and removes one of several', async () => {
  const { choice, model } = await field({ multiple: true, data: [site(1), site(2), site(3)] }, [1, 2])
  choice.handleSelect(site(3))
  expect(model.value).toEqual([1, 2, 3])
  // Selecting a chosen option takes it out again and leaves [1, 3]. `handleRemoveTag` counts by
  // place, not by id, so 0 removes site 1.
  choice.handleSelect(site(2))
  choice.handleRemoveTag(0)
  expect(model.value).toEqual([3])
})
