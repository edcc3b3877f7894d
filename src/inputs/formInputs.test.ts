/*
 * Mounts the controls registered in formInputs and checks two promises. A table gives a stored
 * value, the text expected in the field and extra props; merely showing the value, or passing
 * through the field, must write nothing back. A second test hands every registered control the
 * same schema members, so a newly registered one is covered without further work here.
 */
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import type { DataRecord } from '../core/types'
import { formInputs } from './formInputs'
import { mountInput } from './mountInput.fixture'

const choices = [
  { label: 'Yes', value: true },
  { label: 'No', value: false },
]

// Without a third entry neither text nor focus is checked, only that nothing is written. The Date
// rows need a zone six hours behind UTC in March: 03:00Z on the 6th shows as 21:00 on the 5th.
it.each<[string, unknown, string?, DataRecord?]>([
  ['InputText', ' Oil ', ' Oil '],
  ['InputString', 'Oil\nFilter', 'Oil\nFilter'],
  ['InputNumber', 0.07, '7', { format: 'p' }],
  ['InputNumber', '12.50', '12.5', { format: 'n2' }],
  ['InputCurrency', -1234.5678, '$-1,234.57', { format: 'c2' }],
  ['InputCurrency', 1200000, '$1200000', { format: 'c0' }],
  ['InputCurrency', null, ''],
  ['InputDate', '2026-03-05', '2026-03-05'],
  ['InputDate', new Date('2026-03-06T03:00:00Z'), '2026-03-05'],
  ['InputDate', '1/1/0001', ''],
  ['InputDateTime', new Date('2026-03-06T03:00:09.045Z'), '2026-03-05T21:00'],
  ['InputDateTime', new Date('1931-07-01T12:00:00Z'), '1931-07-01T07:00'],
  ['InputDateTime', new Date('0001-01-01T00:00:00Z'), ''],
  ['InputDateTime', undefined, ''],
  ['InputDateTime', '2026-03-05T21:00:09', '2026-03-05T21:00', { returnType: 'string' }],
  ['InputTime', '08:05', '08:05'],
  ['InputHoursMinutes', '1:05', '1'],
  ['InputMonth', 0, ''],
  ['InputYear', 1899, '1899'],
  ['InputBoolean', null, undefined, { resource: { default: true } }],
  ['InputBooleanDict', { allowEdit: true }, undefined],
  ['InputAllowedCharacter', 'B', undefined, { allowedCharacters: ['A', 'B'] }],
  ['InputButtonGroup', false, undefined, { data: choices }],
  ['InputRadioGroup', null, undefined, { options: choices }],
])('%s shows the stored %j as %j and leaves it as it is', async (name, modelValue, shown, props = {}) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const { input, written } = mountInput(formInputs[name], { modelValue, title: 'Field', ...props })
  const field = input.find<HTMLInputElement>('input, textarea')
  if (shown !== undefined) {
    expect(field.element.value).toBe(shown)
    // A control that rewrites its value on leaving, say 12.50 as 12.5, would show up in `written`.
    for (const event of ['focus', 'focusin', 'blur', 'focusout']) await field.trigger(event)
  }

  expect(written).toEqual([])
  expect(input.emitted('input-ready')).toHaveLength(1)
})

it('takes nothing from a schema but what a control declares', () => {
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([]))
  vi.spyOn(console, 'error').mockReturnValue()
  const members = { rules: [{ name: 'requireWhen' }], innerHTML: '<b>x</b>', type: 'string', detailVisible: true }
  for (const [name, component] of Object.entries(formInputs)) {
    const { input } = mountInput(component, {
      title: 'Field',
      format: 'n',
      options: [],
      field: 'note',
      entity: 'Task',
      ...members,
    })
    // Vue puts undeclared props on the root element as attributes, and innerHTML as its content,
    // so leaks appear in the markup.
    expect(input.html(), name).not.toMatch(/<b>|rules|detailvisible/i)
  }
})
