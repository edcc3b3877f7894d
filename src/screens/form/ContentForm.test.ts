import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { type FormHost, formHostKey } from '../../core/contexts'
import type { SchemaProperty } from '../../core/schema'
import { schemaToEditMetadata } from '../../core/schemaFields'
import { useEntities } from '../../core/stores/entities'
import type { DataRecord } from '../../core/types'
import ContentForm from './ContentForm.vue'

/** Keeps showing the value that it was made with. */
const control = vi.hoisted(() => ({ made: [] as string[] }))
// Vitest moves this call above the imports, so the form already gets these controls when it is
// loaded. `control` is hoisted as well, to be shared between the factory and the tests.
vi.mock('../../inputs/formInputs', () => {
  const InputText = defineComponent({
    inheritAttrs: false,
    props: { modelValue: { type: null, default: null } },
    emits: ['update:modelValue', 'input-ready'],
    // Taking `modelValue` out of the props here loses its reactivity. A later value therefore
    // shows only if the form makes the control anew, which is what the test with another record
    // relies on.
    setup({ modelValue }, { attrs, emit }) {
      // Setup runs once per control made, so this list tells which fields got a new one.
      control.made.push(String(attrs.field))
      const onInput = ({ target }: Event) =>
        target instanceof HTMLInputElement && emit('update:modelValue', target.value)
      // Ties readiness to the focus, so that a test decides when, and how often, a control reports
      // it.
      const onFocus = () => emit('input-ready')
      return () =>
        h('div', { tabindex: -1 }, [
          h('input', { name: attrs.field, value: modelValue, disabled: attrs.readonly, onInput, onFocus }),
        ])
    },
  })
  // Renders no input, so `shown` leaves it out and a change of control can be seen.
  const InputNumber = { render: () => h('output') }
  return { formInputs: { InputText, InputNumber, InputBarcode: InputText, InputNineDigitOptional: InputText } }
})

beforeEach(() => {
  setActivePinia(createPinia())
  control.made = []
})

/**
 * A property that is visible in a form by default; what a test passes comes last and wins.
 */
const text = (more: SchemaProperty = {}): SchemaProperty => ({ inputType: 'InputText', detailVisible: true, ...more })

/**
 * `more` overrides the props built here, including schema and edit metadata. Unless overridden,
 * `name` is required. The form is attached to the page because an element outside the document
 * can't take the focus, and a host is provided only where a test needs one.
 */
function open(properties: Record<string, SchemaProperty>, item: DataRecord, more: DataRecord = {}, host?: object) {
  const schema = { name: 'task', entityId: 'taskId', required: ['name'], properties }
  return mount(ContentForm, {
    attachTo: document.body,
    props: { item, schema, editMetadata: schemaToEditMetadata(schema), ...more },
    global: { provide: host ? { [formHostKey as symbol]: host } : {} },
  })
}
type Form = ReturnType<typeof open>
const shown = (form: Form) => form.findAll('input').map(({ element }) => element.name)
const messages = (form: Form) => form.findAll('.error-message').map((message) => message.text())

// Each property but `name` and `Tag` has its own reason to be missing: the key, not visible in
// details, hidden by the edit metadata, without a control, or with an unknown one. `Tag` is
// defined before `name` but comes after it, as a barcode. The edit metadata says `Secret` where
// the schema says `secret`, and both must be taken for the same field.
it('shows the fields that the person may see, barcodes last', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const barcode = {
    fieldTypeId: 1,
    dataTypeId: 1,
    dataType: { dataTypeId: 1, dataTypeName: 'IBarcode', typeDescription: '' },
  }
  const form = open(
    {
      taskId: text(),
      Tag: text({ fieldType: barcode }),
      name: text(),
      hidden: text({ detailVisible: false }),
      secret: text(),
      listed: { title: 'Only in lists' },
      strange: text({ inputType: 'InputMood' }),
    },
    { taskId: 4 },
    { editMetadata: [{ fieldName: 'Secret', visible: false, fieldType: { dataTypeId: 1 } }] },
  )

  await vi.waitFor(() => expect(shown(form)).toEqual(['name', 'Tag']))
  expect(form.get('h2').text()).toBe('Barcodes')
  expect(log.mock.calls).toEqual([['The field strange needs the unknown control "InputMood".']])
})

it('writes into the record, checks it after every change and shows the messages under the field', async () => {
  // Reactive, because the form writes into this very object and also has to notice changes that
  // its host makes.
  const item = reactive<DataRecord>({ taskId: 4, name: 'Brakes', notes: null })
  const form = open({ name: text(), notes: text() }, item)
  await form.get('[name=name]').setValue('')

  expect(item.name).toBe('')
  expect(form.emitted('set-valid')).toEqual([[true], [false]])
  expect(form.emitted('form-ready')).toHaveLength(1)
  expect(form.get('.danger').text()).toBe('Required')

  // Messages set from outside replace those of the form's own check, so "Required" gives way to
  // "Too short" although `name` is still empty.
  form.vm.validationErrors = { notes: ['Too short'] }
  await nextTick()
  expect(messages(form)).toEqual(['Too short'])
  // Any change of the record runs the check again, which drops the message set from outside and
  // brings back the one for the empty name.
  item.notes = 'changed by its host'
  await nextTick()
  expect(messages(form)).toEqual(['Required'])
})

// A person can't correct `mood` here, so its fault is named but doesn't make the form invalid;
// otherwise the record could never be saved. `elsewhere` is required too, but isn't among the
// properties of this form and goes unmentioned. An empty `name`, which has a control, does make it
// invalid.
it('names the faults that it has no control for, and leaves them to the service', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const properties = { name: text(), mood: text({ title: 'Mood', inputType: 'InputMood' }) }
  const editMetadata = schemaToEditMetadata({
    name: 'task',
    required: ['name', 'mood', 'elsewhere'],
    properties: { ...properties, elsewhere: text() },
  })
  const form = open(properties, { taskId: 4, name: 'Brakes' }, { editMetadata })

  expect(messages(form)).toEqual(['This form has no field for Mood (Required).'])
  await form.get('[name=name]').setValue('')
  expect(form.emitted('set-valid')).toEqual([[true], [false]])
})

// The rule is on `systemCodeId`, while the only control belongs to `componentCodeId`. The fault
// has to appear there, and it counts as one that can be corrected: the form is invalid.
it('shows faults in any level of a maintenance code at its one control', () => {
  const schema = { name: 'task', required: ['systemCodeId'], properties: { systemCodeId: text() } }
  const properties = { componentCodeId: text({ inputType: 'InputNineDigitOptional' }) }
  const form = open(properties, { taskId: 4 }, { editMetadata: schemaToEditMetadata(schema) })
  expect(messages(form)).toEqual(['Required'])
  expect(form.emitted('set-valid')).toEqual([[false]])
})

// An operator that the form can't evaluate must not block saving: the record counts as valid, and
// the gap is logged.
it('leaves a record to the service whose rules it does not know', () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const validationRules = [{ ruleOperatorId: 99, ruleOperator: { ruleOperatorId: 99, name: 'Rhymes' }, ruleValue: 'a' }]
  const editMetadata = [{ fieldName: 'Name', visible: true, fieldType: { dataTypeId: 1 }, validationRules }]
  const form = open({ name: text() }, { taskId: 4, name: 'b' }, { editMetadata })
  expect(form.emitted('set-valid')).toEqual([[true]])
  expect(log).toHaveBeenCalled()
})

// Only the entity in the store says that `taskId` is the key. Without it, the record with key 4
// could be taken for a new one, its site overwritten with "Depot 7" and the key shown as a field.
it('knows a stored record by the key of its entity when the schema names none', () => {
  const names = { entityName: 'Vantrel.Task', friendlyName: 'Task', service: 'maintenance', resource: 'tasks' }
  useEntities().items = [{ expiration: '2999-01-01T00:00', entity: { entityId: 1, primaryKey: 'taskId', ...names } }]
  const schema = { name: 'task', resource: 'tasks', properties: { taskId: text(), site: text() } }
  const item = { taskId: 4, site: 'Depot 9' }
  const form = open({}, item, { schema, view: { relatedItem: { site: {} } }, relatedItem: { site: 'Depot 7' } })

  expect(item.site).toBe('Depot 9')
  expect(shown(form)).toEqual(['site'])
})

// The schema requires `name`, but the rules are taken from the edit metadata alone, so emptying it
// changes nothing.
it('checks nothing without edit metadata', async () => {
  const item = reactive({ taskId: 4, name: 'Brakes' })
  const form = open({ name: text() }, item, { editMetadata: null })
  item.name = ''
  await nextTick()
  expect(form.emitted('set-valid')).toEqual([[true]])
})

// One lock is enough: the `readonly: false` of `name` in the schema doesn't undo the lock in its
// edit metadata. `defaultShift` is open while it is empty and locked once the record holds a value
// for it, here 2.
it('locks what the form, the schema or the edit metadata locks', () => {
  const properties = { name: text({ readonly: false }), notes: text({ readonly: true }), defaultShift: text() }
  const locked = (form: Form) => form.findAll('input:disabled').map(({ element }) => element.getAttribute('name'))
  const entry = { fieldName: 'Name', visible: true, readonly: true, fieldType: { dataTypeId: 1 } }

  expect(locked(open(properties, { taskId: 4 }))).toEqual(['notes'])
  expect(locked(open(properties, { taskId: 4, defaultShift: 2 }))).toEqual(['notes', 'defaultShift'])
  expect(locked(open(properties, { taskId: 4 }, { editMetadata: [entry] }))).toEqual(['name', 'notes'])
  expect(locked(open(properties, { taskId: 4 }, { readonly: true }))).toEqual(['name', 'notes', 'defaultShift'])
})

it('requires a field while another holds the value of its rule, once every control is ready', async () => {
  const rule = { name: 'requireWhen', parameters: { field: 'priorityId', operator: 'eq', value: 2 } }
  const item = reactive<DataRecord>({ taskId: 4, name: 'Brakes', priorityId: 2, notes: null })
  const form = open({ name: text(), notes: text({ rules: [rule] }) }, item)
  const [name, notes] = form.findAll('input')

  await name.trigger('focus')
  // The same control reports twice, which must not pass for two ready controls: `notes` is still
  // outstanding, so no message may show.
  await name.trigger('focus')
  expect(messages(form)).toEqual([])
  await notes.trigger('focus')
  expect(messages(form)).toEqual(['Required'])

  // The comparison is strict about types: the text "2" isn't the number 2 of the rule, so `notes`
  // is no longer required.
  item.priorityId = '2'
  await nextTick()
  expect(messages(form)).toEqual([])
})

it('makes the controls anew whose values differ in another record', async () => {
  const dueOn = new Date('2024-03-05')
  const form = open({ name: text(), notes: text(), dueOn: text() }, { taskId: 4, name: 'Brakes', notes: 'a', dueOn })
  // Forgets the controls of the first record, so that only those made for the second are counted.
  control.made = []
  // The date is another object for the same moment. Comparing by identity would make its control
  // anew; only `notes` really differs.
  await form.setProps({ item: { taskId: 4, name: 'Brakes', notes: 'b', dueOn: new Date(dueOn) } })

  expect(control.made).toEqual(['notes'])
  expect(form.get<HTMLInputElement>('[name=notes]').element.value).toBe('b')
})

it('follows a definition that asks for another control', async () => {
  const form = open({ name: text(), factor: text() }, { taskId: 4, name: 'Brakes', factor: 5 })
  const properties = { name: text(), factor: text({ inputType: 'InputNumber' }) }
  await form.setProps({ schema: { name: 'task', entityId: 'taskId', properties } })

  expect(shown(form)).toEqual(['name'])
  expect(form.find('output').exists()).toBe(true)
})

// A key of 0 marks a new record. It takes the site of the record it was opened from, even over its
// own "Depot 9", while a stored one keeps what it has. The field is locked in both cases.
it.each([
  ['a new', 'Depot 7', 0],
  ['a stored', 'Depot 9', 4],
])('opened from a related record, %s record has the site %s', (_, site, taskId) => {
  const item = reactive({ taskId, site: 'Depot 9' })
  const view = { relatedItem: { site: { readonly: true } } }
  const form = open({ site: text() }, item, { view, relatedItem: { site: 'Depot 7' } })

  expect(item.site).toBe(site)
  expect(form.get('input').attributes()).toHaveProperty('disabled')
})

it('complains about untouched fields of a new record only once Save was refused, and leads to the first', async () => {
  const host = reactive<Pick<FormHost, 'refusedSaves'>>({ refusedSaves: 0 })
  const properties = { notes: text(), name: text(), site: text() }
  const editMetadata = ['Name', 'Site'].map((fieldName) => ({
    fieldName,
    visible: true,
    required: true,
    fieldType: { dataTypeId: 1 },
  }))
  const form = open(properties, { taskId: 0 }, { editMetadata }, host)
  // The form is invalid from the start and says so to its host, though no message shows yet.
  expect(form.emitted('set-valid')).toEqual([[false]])
  expect(messages(form)).toEqual([])

  // Leaving a field is enough to show its own fault, but not that of `name`, which nobody has
  // touched.
  await form.get('[name=site]').trigger('focusout')
  expect(messages(form)).toEqual(['Required'])

  // Stands for a Save that the host has refused. Now both faults show, and the focus goes to
  // `name`: `notes` comes earlier, but has no fault.
  Object.assign(host, { refusedSaves: 1 })
  await nextTick()
  expect(messages(form)).toEqual(['Required', 'Required'])
  expect(document.activeElement).toBe(form.get('[name=name]').element)
})
