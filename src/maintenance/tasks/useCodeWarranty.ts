import { ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { codeFields, type VmrsCodeTriple } from '../../core/maintenanceCodes'
import { useMessages } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { useNewestRequest } from '../../core/useNewestRequest'

/** A deeper code under the same system leaves standing what was said of that. */
const isOtherCode = ([system, assembly, component]: VmrsCodeTriple, before: VmrsCodeTriple) =>
  Boolean(
    (system && system !== before[0]) || (before[1] && assembly !== before[1]) || (before[2] && component !== before[2]),
  )

/** Says when what a task is about is under warranty, each time that its maintenance code changes. */
export function useCodeWarranty(task: () => DataRecord) {
  const messages = useMessages()
  const beginRequest = useNewestRequest()
  const notice = ref('')
  let checked: VmrsCodeTriple = []

  async function check() {
    const isCurrent = beginRequest()
    const codes: VmrsCodeTriple = codeFields.map((field) => task()[field])
    if (isOtherCode(codes, checked)) notice.value = ''
    const deepest = codeFields.findLast((field) => task()[field])
    const { assetId } = task().workRequest ?? {}
    if (!assetId || !deepest) return
    checked = codes
    const query = `assetId=${assetId}&${deepest}=${task()[deepest]}`
    try {
      const { data } = await ApiService.get<{ message?: string | null }>(
        `/warranties/warrantyclaims/checkassetwarrantynotifications?${query}`,
        null,
      )
      if (!isCurrent() || !data.message) return
      notice.value = data.message
      void messages.showAlert(data.message, 'Warranty Notification')
    } catch (failure) {
      if (isCurrent()) messages.showErrorMessage(failure)
    }
  }

  watch(
    () => [...codeFields, 'workRequestId'].map((field) => task()[field] ?? '').join(),
    () => void check(),
    // By then, the fields have put what was chosen beside its id.
    { flush: 'post' },
  )
  return notice
}
