/*
 * Checks the fields that are switched or chosen with buttons: when a default is written, and what
 * a press writes or emits. Each case mounts one component through mountInput and looks at written,
 * the values that reached the record, because some presses are only reported as events.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import InputBoolean from './InputBoolean.vue'
import InputBooleanDict from './InputBooleanDict.vue'
import InputButtonGroup from './InputButtonGroup.vue'
import InputFilterButton from './InputFilterButton.vue'
import InputRadioButtonList from './InputRadioButtonList.vue'
import { mountInput } from './mountInput.fixture'

it.each([
  ['new', undefined, [true]],
  ['new', null, [true]],
  ['new', false, []],
  ['stored', null, []],
])('takes a default only into a new record without a value: %s, %s', async (record, modelValue, expected) => {
  // The third argument makes the record a new one. False is an answer already given, so the
  // default replaces undefined and null but not false.
  const { input, written } = mountInput(InputBoolean, { modelValue, resource: { default: true } }, record === 'new')
  await nextTick()
  expect(written).toEqual(expected)
  // The switch is on exactly in the rows where the default was written.
  expect(input.get('[role=switch]').attributes('aria-checked')).toBe(String(expected.length > 0))
})

it('shows a switch for each flag', async () => {
  const { input, written } = mountInput(InputBooleanDict, { modelValue: { allowEdit: true, showAll: false } })
  expect(input.findAll('label').map((label) => label.text())).toEqual(['AllowEdit', 'ShowAll'])
  await input.findAll('[role=switch]')[1].trigger('click')
  // The whole object is written, with the flag that was not touched, so that allowEdit is not
  // lost.
  expect(written).toEqual([{ allowEdit: true, showAll: true }])
})

it('offers texts as choices, and a default that stands for null', async () => {
  const { input, written } = mountInput(InputButtonGroup, { data: ['Sunday', 'Monday'], showDefault: true })
  // The third button is the one that showDefault adds after the two texts.
  const [, monday, byDefault] = input.findAll('button')
  await monday.trigger('click')
  expect(monday.attributes('aria-pressed')).toBe('true')
  await byDefault.trigger('click')
  expect(written).toEqual(['Monday', null])
})

it('only reports a choice from a list of buttons', async () => {
  const { input, written } = mountInput(InputRadioButtonList, { data: [{ identifier: 4, label: 'Pre-trip' }] })
  await input.get('button').trigger('click')
  expect(input.emitted('input-changed')).toEqual([[4]])
  expect(written).toEqual([])
})

it('turns the asset filter off', async () => {
  const { input, written } = mountInput(InputFilterButton, { modelValue: true })
  expect(input.get('button').attributes('aria-label')).toBe('Asset Filter on')
  await input.get('button').trigger('click')
  expect(written).toEqual([false])
  expect(input.emitted('toggle')).toHaveLength(1)
})
