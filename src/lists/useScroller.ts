import { useQuasar } from 'quasar'
import { computed, type Ref } from 'vue'

/**
 * What scrolls in place of the list itself: where a page is so low that the styles let its bars scroll along, the whole
 * page.
 */
export function useScroller(list: Readonly<Ref<HTMLElement | null>>) {
  const { screen } = useQuasar()
  return computed(() => {
    const isLow = screen.height <= 300 && matchMedia('(pointer: fine)').matches
    return (isLow && list.value?.closest<HTMLElement>('.page-view')) || undefined
  })
}
