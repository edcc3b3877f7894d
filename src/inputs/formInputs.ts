import type { Component } from 'vue'

/** The controls that a form can show, by the name that schemas use. They come as one chunk: one by one, forms would jump. */
export const formInputs: Record<string, Component> = {}
