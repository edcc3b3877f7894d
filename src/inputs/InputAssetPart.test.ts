/*
 * Checks which parts the input offers, and when it keeps, clears or writes the chosen one. The
 * service is played by two lists, `usable` and `ofAsset`, which a test sets before it opens the
 * input. `open` mounts it, waits for the first reads and hands back helpers to search and to
 * switch the asset filter. What the input has written and the toasts show whether the person's
 * choice was touched.
 */
import { DOMWrapper, flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { conditionsOf } from '../core/api/recordFilter'
import { toasts } from '../core/messages'
import { useDevice } from '../core/stores/device'
import type { DataRecord } from '../core/types'
import InputAssetPart from './InputAssetPart.vue'
import InputDropDown from './InputDropDown.vue'
import { mountInput } from './mountInput.fixture'

const part = (partId: number) => ({ partId, manufacturerIdentifier: `P-${partId}`, description: 'Filter' })

/** The parts that are usable, and those of them for the asset. A search finds the part of that number. */
let usable: number[]
let ofAsset: number[]
const read = () => vi.mocked(ApiService.fetchItemListAction)
beforeEach(() => {
  toasts.length = 0
  // The action tells the lists apart, and the limit of two makes a part lie beyond the list: of 1,
  // 2 and 3 only a search or a lookup by key brings up 3.
  vi.spyOn(ApiService, 'fetchItemListAction').mockImplementation(async (_area, _resource, action, query) => {
    const conditions = query && 'filter' in query && query.filter ? conditionsOf(query.filter) : []
    const wanted = conditions.find(({ field }) => field === 'partId' || field === 'part.description')?.value
    const ids = action.includes('fetchassetparts=true') ? ofAsset : usable
    // No more than two at once.
    return answer(
      ids
        .filter((id) => !wanted || id === Number(wanted))
        .slice(0, 2)
        .map(part),
    )
  })
  // Answers for any number, so part 8 can be fetched although it is not among the usable ones.
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, _resource, id) => answer(part(Number(id))))
})

/**
 * A new usage has the id 0, a stored one 9. That decides whether a part that is not usable is
 * cleared or kept.
 */
async function open(modelValue: number | null, isNew: boolean, resource?: DataRecord) {
  const item = reactive({ taskId: 4, taskPartUsageId: isNew ? 0 : 9 })
  const mounted = mountInput(InputAssetPart, { title: 'Part', modelValue, item, resource }, isNew)
  await flushPromises()
  const dropDown = mounted.input.getComponent(InputDropDown)
  const offered = () => dropDown.props('data')?.map(({ partId }) => partId)
  const text = () => mounted.input.get('[role=combobox]').text()
  const search = async (words: string) => {
    dropDown.vm.$emit('query-change', words)
    await flushPromises()
  }
  const toggle = async () => {
    // Found by the start of its label, since the end changes with the state of the filter.
    await mounted.input.get('[aria-label^="Asset Filter"]').trigger('click')
    await flushPromises()
  }
  return { ...mounted, offered, text, search, toggle }
}

// Each case gives its name, the part at the start, whether the usage is new, what differs from the
// usual lists, the parts offered and the values written. Clearing writes 0, not null, and comes
// with one toast.
it.each<[string, number | null, boolean, DataRecord, number[], number[]]>([
  ['begins with the parts of the asset', null, true, {}, [1, 2], []],
  ['offers all when there are none', null, true, { ofAsset: [] }, [1, 2], []],
  ['leaves also the only usable part to the person', null, true, { usable: [3], ofAsset: [] }, [3], []],
  ['keeps a usable part beyond the list', 3, true, {}, [1, 2, 3], []],
  ['clears a part that is not usable', 8, true, {}, [1, 2], [0]],
  ['keeps the part of a stored usage', 8, false, {}, [1, 2, 8], []],
  ['clears a scanned part that is not usable', 8, false, { scannedPart: 'X1' }, [1, 2], [0]],
])('%s', async (_, partId, isNew, given, parts, changes) => {
  ;({ usable, ofAsset } = { usable: [1, 2, 3], ofAsset: [1, 2], ...given })
  const { input, offered, written } = await open(partId, isNew, given)
  expect(offered()).toEqual(parts)
  expect(written).toEqual(changes)
  expect(toasts).toHaveLength(changes.includes(0) ? 1 : 0)
  expect(input.emitted('input-ready')).toHaveLength(1)
})

it('keeps what is chosen through searches, the asset filter and failures', async () => {
  ;({ usable, ofAsset } = { usable: [1, 2, 3], ofAsset: [1] })
  const { offered, text, search, toggle, written, input } = await open(2, true)
  expect(read().mock.calls[0][2]).toBe('usableparts?taskid=4')
  await search('3')
  // The search finds only 3; the chosen 2 is added behind it, so that it can still be shown.
  expect(offered()).toEqual([3, 2])
  await search('')
  await toggle()
  expect(read().mock.lastCall?.[2]).toBe('usableparts?taskid=4&fetchassetparts=true')
  expect(offered()).toEqual([1, 2])

  read().mockRejectedValueOnce({ status: 500 })
  await toggle()
  // All parts would also read as 1 and 2 here, so it is the label that proves the filter has
  // stayed on after the failure.
  expect(offered()).toEqual([1, 2])
  expect(input.find('[aria-label="Asset Filter on"]').exists()).toBe(true)
  expect(toasts).toHaveLength(1)
  expect(text()).toContain('P-2')
  expect(written).toEqual([])
})

it('takes the part that is typed, also beyond the list, and begins the next search with all parts', async () => {
  ;({ usable, ofAsset } = { usable: [1, 2, 3], ofAsset: [1, 2, 3] })
  const { input, offered, written } = await open(null, true)
  await useDevice().getDeviceInformation()
  let find = () => {}
  // Holds the answer back until `find` is called, so that Tab is pressed while the search is still
  // under way. The part must be taken once the answer arrives.
  read().mockImplementationOnce(() => new Promise((resolve) => (find = () => resolve(answer([part(3)])))))
  await input.get('[role=combobox]').trigger('keydown', { key: '3' })
  await new DOMWrapper(document.body).get('[aria-label=Search]').trigger('keydown', { key: 'Tab' })
  await flushPromises()
  find()
  await flushPromises()

  expect(written).toEqual([3])
  // The words of the search are gone: 1 and 2 are back, with the chosen 3 added to them.
  expect(offered()).toEqual([1, 2, 3])
})

// An empty list has two reasons, and each has its own text: no part is usable at all, or the words
// match none.
it('says why there is nothing to choose from', async () => {
  ;({ usable, ofAsset } = { usable: [], ofAsset: [] })
  const { text, search } = await open(null, true)
  expect(text()).toBe('No usable parts')
  await search('5')
  expect(text()).toBe('Query not found')
})

it('searches all parts for whoever finds none among those of the asset', async () => {
  ;({ usable, ofAsset } = { usable: [1, 2, 3], ofAsset: [1] })
  const { input, offered, search } = await open(null, true)
  await input.get('[role=combobox]').trigger('click')
  await search('3')
  expect(offered()).not.toContain(3)
  // The dialog is looked up in the body of the document, as it is not rendered inside the input.
  const buttons = new DOMWrapper(document.body).findAll('[role=dialog] button')
  await buttons.find((button) => button.text() === 'Show all parts')?.trigger('click')
  await flushPromises()
  // Without the words the list would end at 2, so finding 3 shows that the search is repeated
  // among all parts.
  expect(offered()).toContain(3)
})
