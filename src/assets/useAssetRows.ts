import { watch } from 'vue'
import type { ViewProps } from '../core/plugs'
import { useAnswer } from '../core/useAnswer'

/** What a card about one asset lists. Beside a table it is about the asset of the chosen row. */
export function useAssetRows<Row>(props: ViewProps, fetchRows: (assetId: number) => Promise<Row[]>) {
  const { answer: rows, failed, take } = useAnswer<Row[]>()
  const assetId = (): number | undefined => props.parameters?.item?.assetId

  function load() {
    rows.value = undefined
    const id = assetId()
    void take(id ? fetchRows(id) : Promise.resolve([]))
  }
  watch(assetId, load, { immediate: true })

  return { rows, failed, load }
}
