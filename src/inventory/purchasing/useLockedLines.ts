import { inject, watch } from 'vue'
import { detailsScreenKey } from '../../core/contexts'

/** Locks the lines that come into being with a new document, for as long as it takes none. `title` is that of their schema. */
export function useLockedLines(title: string, isLocked: () => boolean) {
  const screen = inject(detailsScreenKey, undefined)
  watch(
    isLocked,
    (locks) => {
      if (!screen) return
      const others = screen.disableChildTemplateSchemata.filter((one) => one !== title)
      screen.disableChildTemplateSchemata = locks ? [...others, title] : others
    },
    { immediate: true },
  )
}
