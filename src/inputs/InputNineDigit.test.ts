/*
 * Checks the two inputs for a maintenance code of three levels, one holding the id of the
 * component and the other an array of all three ids. A mocked service derives the codes from their
 * numbers: a child is its parent times ten plus 1 or 2. `open` mounts either input and returns
 * helpers that read the rows and choose in them by level, 0 being the system. Each test compares
 * the texts, the rows that can be used and the values written.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { reactive, type Component } from 'vue'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { conditionsOf } from '../core/api/recordFilter'
import type { DataRecord, QueryOperation } from '../core/types'
import InputDropDown from './InputDropDown.vue'
import InputNineDigit from './InputNineDigit.vue'
import InputNineDigitOptional from './InputNineDigitOptional.vue'
import { mountInput } from './mountInput.fixture'

/** Systems 1 and 2 hold the assemblies 11, 12 and 21, 22; those hold the components 111, 112 and so on. */
const ids = [1, 2].flatMap((id) => [id, id * 10 + 1, id * 10 + 2])
/**
 * Parent 1 gives 11 and 12. Without a parent only the ids below ten are left, which are the
 * systems 1 and 2.
 */
const codesUnder = (parent: unknown) =>
  parent ? [1, 2].map((last) => Number(parent) * 10 + last) : ids.filter((id) => id < 10)
/**
 * Finds the parent by a condition on a field that ends in `Id`, such as
 * `assemblyCode.systemCodeId`; the condition on the status name is passed over. The list of
 * systems has no such condition and yields undefined.
 */
const parentIn = ({ filter }: QueryOperation) =>
  filter && conditionsOf(filter).find(({ field }) => field?.endsWith('Id'))?.value

beforeEach(() => {
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) => {
    // `assemblycodeconfigs` becomes `assembly`, from which the answer builds the keys
    // `assemblyCodeId` and `assemblyCode`.
    const level = resource.replace('codeconfigs', '')
    const codes = codesUnder(query && 'filter' in query && parentIn(query))
    return answer(codes.map((id) => ({ [`${level}CodeId`]: id, [`${level}Code`]: { code: id, description: level } })))
  })
  // Component 112 names its assembly directly but its system only through the nested assembly
  // code.
  vi.spyOn(ApiService, 'fetchItem').mockResolvedValue(
    answer({ componentCodeId: 112, assemblyCodeId: 11, assemblyCode: { systemCodeId: 1 } }),
  )
})

async function open(control: Component, modelValue: unknown, item?: DataRecord) {
  const mounted = mountInput(control, { title: 'Code', modelValue, item, field: 'componentCodeId' })
  await flushPromises()
  const rows = () => mounted.input.findAllComponents(InputDropDown)
  const shown = () => mounted.input.findAll('[role=combobox]').map((box) => box.text())
  const offered = () =>
    mounted.input.findAll('[role=combobox]').map((box) => box.attributes('aria-disabled') !== 'true')
  const choose = async (level: number, value: number | null) => {
    rows()[level].vm.$emit('update:modelValue', value)
    await flushPromises()
  }
  return { ...mounted, shown, offered, choose }
}

it('opens on the levels of the stored component, and empties those below another choice', async () => {
  const item = reactive({ systemCodeId: 1, assemblyCodeId: 11 })
  const { input, shown, offered, choose, written } = await open(InputNineDigit, 112, item)
  expect(shown()).toEqual(['1 system', '11 assembly', '112 component'])
  expect(written).toEqual([])
  expect(input.emitted('input-ready')).toHaveLength(1)

  // Another system leaves the assembly and the component empty, and the component stays disabled
  // until there is an assembly again.
  await choose(0, 2)
  expect(shown()).toEqual(['2 system', '', ''])
  expect(offered()).toEqual([true, true, false])
  expect(item).toEqual({ systemCodeId: 2, assemblyCodeId: null })

  await choose(1, 22)
  await choose(2, 221)
  expect(shown()).toEqual(['2 system', '22 assembly', '221 component'])
  // Choosing assembly 22 writes nothing, since the component was already null; only the first and
  // the last choice change the value.
  expect(written).toEqual([null, 221])
  expect(input.emitted('selected-values-changed')).toEqual([[[2, null, null]], [[2, 22, null]], [[2, 22, 221]]])
  // The one read is that of the opening; the choices need no other.
  expect(ApiService.fetchItem).toHaveBeenCalledTimes(1)
})

it.each([
  [[], ['', '', ''], [true, false, false]],
  [
    [2, null, null],
    ['2 system', '', ''],
    [true, true, false],
  ],
  [
    [null, null, 112],
    ['1 system', '11 assembly', '112 component'],
    [true, true, true],
  ],
])('shows the code %j as deep as it is known, and leaves it as it is', async (code, texts, isOffered) => {
  const { shown, offered, choose, written } = await open(InputNineDigitOptional, code)
  expect(shown()).toEqual(texts)
  expect(offered()).toEqual(isOffered)
  expect(written).toEqual([])

  // Each choice writes the whole code with null below its level, even where system 1 was already
  // shown with 112 under it.
  await choose(0, 1)
  await choose(1, 12)
  expect(written).toEqual([
    [1, null, null],
    [1, 12, null],
  ])
})

it('keeps a code that can not be read, and reads it again on request', async () => {
  // Fails the first read only, so that the button gets the answer laid down in `beforeEach`.
  vi.mocked(ApiService.fetchItem).mockRejectedValueOnce({ status: 500 })
  const { input, shown, written } = await open(InputNineDigit, 112)
  expect(input.text()).toContain('This could not be loaded')
  await input.get('[aria-label="Load it again"]').trigger('click')
  await flushPromises()
  expect(shown()[2]).toBe('112 component')
  expect(written).toEqual([])
  expect(input.emitted('input-ready')).toHaveLength(1)
})
