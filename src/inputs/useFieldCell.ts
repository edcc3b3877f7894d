import { computed, inject, provide, reactive, useId, watchEffect } from 'vue'
import { type FieldCell, fieldCellKey, formHostKey } from '../core/contexts'

/** As long as something is faulty, the Save around is refused, whatever its host looks at. */
export function useRefusedSave(isFaulty: () => boolean) {
  const host = inject(formHostKey, undefined)
  watchEffect((onCleanup) => {
    if (!host || !isFaulty()) return
    const fault = {}
    host.faulty.add(fault)
    onCleanup(() => host.faulty.delete(fault))
  })
}

/** A place for a control outside forms. It also has messages while its host has marked it. */
export function provideFieldCell(isMarked = () => false): FieldCell {
  const id = useId()
  const faults = reactive(new Map<unknown, string>())
  const hasMessages = () => [...faults.values()].some(Boolean) || isMarked()
  const cell = reactive({ faults, messagesId: computed(() => (hasMessages() ? id : undefined)) })
  provide(fieldCellKey, cell)
  useRefusedSave(() => faults.size > 0)
  return cell
}

/** The place of the control that asks: in a form, in a row, or its own. */
export function useFieldCell(): FieldCell {
  const around = inject(fieldCellKey, undefined)
  return around ?? Object.assign(provideFieldCell(), { standsAlone: true })
}

/**
 * Says why the control's entry can't be stored, as soon as that is due, and keeps it from being saved until it is mended.
 */
export function useFault(faultOf: () => string | undefined, { faults } = useFieldCell(), isDue = () => true) {
  watchEffect((onCleanup) => {
    const fault = faultOf()
    if (!fault) return
    faults.set(faultOf, isDue() ? fault : '')
    onCleanup(() => faults.delete(faultOf))
  })
}
