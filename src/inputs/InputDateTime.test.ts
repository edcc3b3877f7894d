import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import InputDate from './InputDate.vue'
import InputDateTime from './InputDateTime.vue'
import { mountInput } from './mountInput.fixture'

const now = new Date('2026-03-06T03:00:09.000Z')
beforeEach(() => void vi.useFakeTimers({ now, toFake: ['Date'] }))

it.each([
  [InputDate, now, ['2026-03-05']],
  [InputDate, '2026-03-05', []],
  [InputDate, '1/1/0001', [null]],
  [InputDateTime, undefined, [now]],
  [InputDateTime, null, []],
  [InputDateTime, new Date('0001-01-01T00:00:00Z'), [now]],
  [InputDateTime, new Date('1975-03-07T03:00:09Z'), [new Date('1975-03-07T03:00:09Z')]],
  [InputDateTime, new Date('1975-03-05T03:00:09Z'), [now]],
])('fills in a new record: %#', (component, modelValue, expected) => {
  expect(mountInput(component, { modelValue }, true).written).toEqual(expected)
})

it.each([
  ['object', new Date('0002-03-05T08:30:00')],
  ['string', '0002-03-05T08:30:00'],
])('lets a year be typed digit by digit, and writes an emptied field as null (%s)', async (returnType, early) => {
  const { input, written } = mountInput(InputDateTime, { modelValue: null, returnType }, true)
  const field = input.get('input')
  await field.setValue('0002-03-05T08:30')
  expect(field.element.value).toBe('0002-03-05T08:30')
  await field.setValue('')
  expect(written).toEqual([early, null])
})

it('follows a later value', async () => {
  const { input, value } = mountInput(InputDate, { modelValue: '2026-03-05' })
  value.value = '2026-04-01'
  await nextTick()
  expect(input.get('input').element.value).toBe('2026-04-01')
})
