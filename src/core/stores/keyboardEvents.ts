import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { useDevice } from './device'

export interface KeyEvent {
  isMacOs: boolean
  /** Neither Alt, Meta nor Ctrl is held; Shift doesn't count. */
  unmodifiedKey: boolean
  /** Meta is held on macOS, Ctrl elsewhere. */
  modifierKey: boolean
  shiftKey: boolean
  altKey: boolean
  metaKey: boolean
  ctrlKey: boolean
  code: string
  key: string
  charCode: number
  keyCode: number
}

/** The newest keys, for screens that have some of their own. All keys stay the browser's, too. */
export const useKeyboardEvents = defineStore('keyboardEvents', () => {
  const isMacOs = ref(false)
  const keyEvents = ref<KeyEvent[]>([])
  const latestKeyEvent = computed<KeyEvent | undefined>(() => keyEvents.value[0])
  let listening = false

  /** Called after each sign-in. */
  function init() {
    isMacOs.value = !!useDevice().device.os?.name?.toLowerCase().startsWith('mac')
    if (listening) return
    document.addEventListener('keydown', (event) => {
      if (!event.repeat) pushKeyEvent(event)
    })
    listening = true
  }

  function pushKeyEvent(event: KeyboardEvent) {
    const { shiftKey, altKey, metaKey, ctrlKey, code, key, charCode, keyCode } = event
    const modifierKey = isMacOs.value ? metaKey : ctrlKey
    const unmodifiedKey = !altKey && !metaKey && !ctrlKey
    const keys = { shiftKey, altKey, metaKey, ctrlKey, code, key, charCode, keyCode }
    keyEvents.value = [{ isMacOs: isMacOs.value, unmodifiedKey, modifierKey, ...keys }, ...keyEvents.value].slice(0, 5)
  }

  function clearKeyEvents() {
    keyEvents.value = []
  }

  return {
    isMacOs,
    keyEvents,
    init,
    pushKeyEvent,
    // For others, as all of `offered/`.
    latestKeyEvent,
    clearKeyEvents,
  }
})
