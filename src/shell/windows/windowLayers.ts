import { reactive } from 'vue'

/** In front of the page, behind its menu. */
const LOWEST = 1001

/** The open windows, the one in front last. */
const windows = reactive<string[]>([])

export const layerOf = (i: string) => LOWEST + windows.indexOf(i)

export function bringToFront(i: string) {
  removeLayer(i)
  windows.push(i)
}

export function removeLayer(i: string) {
  const index = windows.indexOf(i)
  if (index >= 0) windows.splice(index, 1)
}
