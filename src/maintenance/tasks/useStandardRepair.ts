import { inject, ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { formHostKey } from '../../core/contexts'
import { inTime } from '../../core/inTime'
import { NamedFailure } from '../../core/messages'
import type { DataRecord } from '../../core/types'
import { useNewestRequest } from '../../core/useNewestRequest'

/** The codes that a standard repair can bring along. */
const codes = ['workReason', 'failureCode', 'workAccomplishedCode']

/** Fills in the codes of the standard repair that is chosen for a task. Returns which fields it locks until it is cleared. */
export function useStandardRepair(task: () => DataRecord) {
  const beginRequest = useNewestRequest()
  const locked = ref<string[]>([])
  const form = inject(formHostKey, undefined)

  async function fillIn(code: string, id: number | null | undefined, isCurrent: () => boolean) {
    if (!id) return
    try {
      const { data } = await inTime(ApiService.fetchItem<DataRecord>('maintenance', `${code.toLowerCase()}s`, id))
      if (!isCurrent()) return
      Object.assign(task(), { [code]: data, [`${code}Id`]: id })
      locked.value.push(`${code}Id`)
    } catch (failure) {
      throw new NamedFailure('Not all codes of the standard repair are filled in:', failure)
    }
  }

  watch(
    () => [task(), task().standardRepairId] as const,
    ([record, id], [former, formerId]) => {
      // Read anew, the task brings its own codes along.
      if (id === formerId || record !== former) return
      const isCurrent = beginRequest()
      locked.value = []
      for (const code of codes) {
        const filling = fillIn(code, id && record.standardRepair?.[`${code}Id`], isCurrent)
        filling.catch(console.error)
        form?.waitFor(filling, code)
      }
    },
  )

  return (field: string) => locked.value.includes(field)
}
