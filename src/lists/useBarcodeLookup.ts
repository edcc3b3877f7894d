/*
 * Turns a barcode into the id of the record that carries it. Codes reach `lookUp` from its caller
 * or from the keys that `createKeyboardWedge` handles, and the answer goes to `onFound` or into a
 * message. Each code starts a newer request, and an overtaken one reports nothing.
 */
import { onBeforeUnmount, onMounted, ref } from 'vue'
import { ApiService } from '../core/api/ApiService'
import { equals } from '../core/api/query'
import { QueryBuilder } from '../core/api/queryBuilder'
import { constants } from '../core/constants'
import { messages } from '../core/messages'
import { asUpcA } from '../core/phone/barcodeScanner'
import type { Entity } from '../core/types'
import { useNewestRequest } from '../core/useNewestRequest'
import { createKeyboardWedge } from './keyboardWedge'

/** A code that may be a UPC-A barcode is stored in either form, depending on the field. */
function valueIs(code: string) {
  const upcA = asUpcA(code)
  return upcA === code
    ? { string: `value eq ${code}` }
    : { logic: 'or', filters: [equals('value', code), equals('value', upcA)] }
}

/** Finds the record that carries a barcode, read by the camera or by a reader that acts as a keyboard. */
export function useBarcodeLookup(entity: Entity | null, onFound: (recordId: number) => void) {
  const isLookingUp = ref(false)
  const beginLookUp = useNewestRequest()

  async function lookUp(code?: string | null) {
    if (!code) return messages.showWarningMessage('Unable to read the barcode.')
    // Begins only once there is a code, so an unreadable one does not overtake a search that still
    // runs.
    const isCurrent = beginLookUp()
    isLookingUp.value = true
    try {
      const { data } = await ApiService.fetchItemList<{ referencedEntityId: number }[]>(
        'entities',
        'entitycustomfieldvalues',
        {
          filter: QueryBuilder.buildFilters([
            valueIs(code),
            { string: `customField.fieldType.dataType.dataTypeName eq ${constants.DataTypes.DataTypeNames.BARCODE}` },
            { number: `customField.entity.entityId eq ${entity?.entityId}` },
          ]),
        },
      )
      if (!isCurrent()) return
      // Where several values match, the first in the answer wins.
      if (data[0]) onFound(data[0].referencedEntityId)
      else messages.showWarningMessage(`No match was found for barcode ${code}.`)
    } catch (failure) {
      if (isCurrent()) messages.showErrorMessage(failure)
    } finally {
      // An overtaken search leaves the flag alone, because the newer one is still running.
      if (isCurrent()) isLookingUp.value = false
    }
  }

  const handleKey = createKeyboardWedge(lookUp)
  // Listens in the capture phase, ahead of handlers on the elements within the page.
  onMounted(() => entity && document.addEventListener('keydown', handleKey, true))
  // Needs the same function and capture flag as above, or the listener would stay. Without an
  // entity there is none to remove, which does no harm.
  onBeforeUnmount(() => document.removeEventListener('keydown', handleKey, true))

  return { lookUp, isLookingUp }
}
