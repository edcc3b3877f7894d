import type { Component } from 'vue'
import InputBoolean from './InputBoolean.vue'
import InputNumber from './InputNumber.vue'
import InputString from './InputString.vue'
import InputText from './InputText.vue'

/** The controls that a form can show, by the name that schemas use. They come as one chunk: one by one, forms would jump. */
export const formInputs: Record<string, Component> = {
  InputBoolean,
  InputNumber,
  InputString,
  InputText,
}
