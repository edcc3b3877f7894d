import { ref, watch } from 'vue'
import { codeFields, type VmrsCodeTriple } from '../../core/maintenanceCodes'
import type { DataRecord } from '../../core/types'
import { useWarrantyNotice } from './useWarrantyNotice'

/** A deeper code under the same system leaves standing what was said of that. */
const isOtherCode = ([system, assembly, component]: VmrsCodeTriple, before: VmrsCodeTriple) =>
  Boolean(
    (system && system !== before[0]) || (before[1] && assembly !== before[1]) || (before[2] && component !== before[2]),
  )

/** Says when what a task is about is under warranty, each time that its maintenance code changes. */
export function useCodeWarranty(task: () => DataRecord) {
  const ask = useWarrantyNotice()
  const notice = ref('')
  let checked: VmrsCodeTriple = []

  async function check() {
    const codes: VmrsCodeTriple = codeFields.map((field) => task()[field])
    if (isOtherCode(codes, checked)) notice.value = ''

    const deepest = codeFields.findLast((field) => task()[field])
    const { assetId } = task().workRequest ?? {}
    const isKnown = assetId && deepest
    if (isKnown) checked = codes
    const said = await ask(
      isKnown ? `checkassetwarrantynotifications?assetId=${assetId}&${deepest}=${task()[deepest]}` : undefined,
    )
    if (said) notice.value = said
  }

  watch(
    () => [...codeFields, 'workRequestId'].map((field) => task()[field] ?? '').join(),
    () => void check(),
    // By then, the fields have put what was chosen beside its id.
    { flush: 'post' },
  )
  return notice
}
