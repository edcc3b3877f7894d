/*
 * Mounts the form with a schema of one field and an empty value, and lays a rule for that field
 * over the metadata made from the schema. The rule's required or hidden outweighs the schema's
 * list, while readonly alone leaves the demand in place.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import type { SchemaProperty } from '../../core/schema'
import { schemaToEditMetadata } from '../../core/schemaFields'
import SpecificationForm from './SpecificationForm.vue'

it.each<[string, string[], Partial<SchemaProperty>, boolean]>([
  ['demands what a rule requires', [], { required: true }, false],
  ['leaves it out where a rule says so', ['notes'], { required: false }, true],
  ['demands nothing of a hidden field', ['notes'], { hidden: true }, true],
  ['demands the rest as the service does', ['notes'], { readonly: true }, false],
])('%s', async (_, required, rule, isValid) => {
  setActivePinia(createPinia())
  const notes = { inputType: 'InputText', detailVisible: true }
  const schema = { name: 'task', entityId: 'taskId', required, properties: { notes } }
  const form = mount(SpecificationForm, {
    props: {
      schema,
      item: { taskId: 4, notes: null },
      editMetadata: schemaToEditMetadata(schema),
      rules: { notes: rule },
    },
  })
  // The form may emit more than once, so the last answer is the one that counts.
  expect(form.emitted('set-valid')?.at(-1)).toEqual([isValid])
})
