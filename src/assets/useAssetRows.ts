import { watch } from 'vue'
import type { ViewProps } from '../core/plugs'
import { useAnswer } from '../core/useAnswer'

/** What a card about one asset lists. Beside a table it is about the asset of the chosen row. */
export function useAssetRows<Row>(props: ViewProps, fetchRows: (assetId: number) => Promise<Row[]>) {
  const assetId = (): number | undefined => props.parameters?.item?.assetId
  const { answer: rows, failed, load } = useAnswer(read)

  async function read(): Promise<Row[]> {
    rows.value = undefined
    const id = assetId()
    return id ? fetchRows(id) : []
  }
  watch(assetId, load, { immediate: true })

  return { rows, failed, load }
}
