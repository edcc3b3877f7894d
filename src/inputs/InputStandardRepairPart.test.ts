/*
 * Checks which standard part the input keeps for a component code, and which filter it asks the
 * list of parts with. The code 112 is read first, because its assembly 11 and system 1 are needed
 * for that filter. `open` mounts the input with the code in `relatedItem` and returns the text
 * shown once the answers are in.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import InputStandardRepairPart from './InputStandardRepairPart.vue'
import { mountInput } from './mountInput.fixture'

/**
 * A level left out is undefined, which stands for a part that is not tied to that level.
 */
const part = (partId: number, systemCodeId: number, assemblyCodeId?: number, componentCodeId?: number) => ({
  partId,
  description: `Part ${partId}`,
  systemCodeId,
  assemblyCodeId,
  componentCodeId,
})
/**
 * Shares system 1 and assembly 11 with the code but has component 119 instead of 112, so it does
 * not fit.
 */
const elsewhere = part(7, 1, 11, 119)
const component = { componentCodeId: 112, assemblyCodeId: 11, assemblyCode: { systemCodeId: 1 } }

async function open(modelValue: number | null, isNew: boolean, componentCodeId: number | null = 112) {
  const props = { title: 'Part', modelValue, relatedItem: { componentCodeId } }
  const mounted = mountInput(InputStandardRepairPart, props, isNew)
  await flushPromises()
  // Takes whichever of the two is rendered: the drop-down or the status that replaces it.
  return { ...mounted, text: mounted.input.get('[role=combobox], [role=status]').text() }
}

it.each([
  ['keeps a fitting part of a new record', 4, true, 'Part 4', []],
  ['keeps a fitting part beyond the list', 5, true, 'Part 5', []],
  ['clears what does not fit a new record', 7, true, '', [null]],
  ['keeps what a stored record has', 7, false, 'Part 7', []],
])('%s', async (_, partId, isNew, shown, changes) => {
  // The list holds part 4 only. Part 5 has to be read by itself, and fits because it has system 1
  // and assembly 11 and no component.
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([part(4, 1)]))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, resource) =>
    answer(resource === 'componentcodes' ? component : partId === 5 ? part(5, 1, 11) : elsewhere),
  )
  const { input, text, written } = await open(partId, isNew)
  expect(text).toBe(shown)
  expect(written).toEqual(changes)
  expect(input.emitted('input-ready')).toHaveLength(1)

  const isNull = (field: string) => ({ field, operator: 'isnull' })
  const equals = (field: string, value: number) => ({ field, operator: 'eq', value })
  // A part fits at any depth: for all of system 1, for all of assembly 11, or for component 112
  // itself.
  expect(read.mock.lastCall?.[2]).toMatchObject({
    filter: {
      logic: 'or',
      filters: [
        { logic: 'and', filters: [equals('systemCodeId', 1), isNull('assemblyCodeId')] },
        { logic: 'and', filters: [equals('assemblyCodeId', 11), isNull('componentCodeId')] },
        equals('componentCodeId', 112),
      ],
    },
  })
})

it.each([
  ['there is no code', null, 'Part 7'],
  ['the code can not be read', 112, 'This could not be loaded'],
])('keeps the part and offers no other when %s', async (_, componentCodeId, shown) => {
  const read = vi.spyOn(ApiService, 'fetchItemList')
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, resource) => {
    if (resource === 'componentcodes') throw { status: 500 }
    return answer(elsewhere)
  })
  // The record is new, where part 7 would be cleared if the code were known. Without the code
  // nothing can be judged, so the part stays and no list is read.
  const { input, text, written } = await open(7, true, componentCodeId)
  expect(text).toBe(shown)
  expect(written).toEqual([])
  expect(read).not.toHaveBeenCalled()
  expect(input.emitted('input-ready')).toHaveLength(1)
})
