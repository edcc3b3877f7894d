import { ref, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import type { DataRecord } from '../../core/types'
import { useNewestRequest } from '../../core/useNewestRequest'

/** The codes that a standard repair can bring along. */
const codes = ['workReason', 'failureCode', 'workAccomplishedCode']

/** Fills in the codes of the standard repair that is chosen for a task. Returns which fields it locks until it is cleared. */
export function useStandardRepair(task: () => DataRecord) {
  const beginRequest = useNewestRequest()
  const locked = ref<string[]>([])

  async function fillIn(code: string, id: number, isCurrent: () => boolean) {
    const { data } = await ApiService.fetchItem<DataRecord>('maintenance', `${code.toLowerCase()}s`, id)
    if (!isCurrent()) return
    Object.assign(task(), { [code]: data, [`${code}Id`]: id })
    locked.value.push(`${code}Id`)
  }

  watch(
    () => [task(), task().standardRepairId] as const,
    ([record, id], [former, formerId]) => {
      // Read anew, the task brings its own codes along.
      if (id === formerId || record !== former) return
      const isCurrent = beginRequest()
      locked.value = []
      if (!id) return
      for (const code of codes) {
        const codeId = record.standardRepair?.[`${code}Id`]
        if (!codeId) continue
        fillIn(code, codeId, isCurrent).catch((failure) => console.error(`Unable to read the ${code}`, failure))
      }
    },
  )

  return (field: string) => locked.value.includes(field)
}
