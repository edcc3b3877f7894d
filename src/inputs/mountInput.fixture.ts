import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { h, ref, type Component } from 'vue'
import { formKey } from '../core/contexts'
import type { DataRecord } from '../core/types'

/** A control whose `value` is bound as a form binds it. `written` holds what it has written there, in order. */
export function mountInput(component: Component, { modelValue, ...props }: DataRecord, isNew = false) {
  setActivePinia(createPinia())
  const value = ref(modelValue)
  const written: unknown[] = []
  const write = (newValue: unknown) => {
    written.push(newValue)
    value.value = newValue
  }
  const form = mount(() => h(component, { ...props, modelValue: value.value, 'onUpdate:modelValue': write }), {
    attachTo: document.body,
    global: { provide: { [formKey]: { isNew, validationErrors: null, unfinished: new Set() } } },
  })
  return { input: form.getComponent(component), value, written }
}
