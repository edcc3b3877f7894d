import { useTemplateRef, watch } from 'vue'
import { readAhead } from '../../core/api/readAhead'
import type { SpecificationView } from '../../core/plugs'
import { componentNamed, firstRead, loadAhead } from '../../core/registry'
import type { ViewDefinition } from '../../core/views'

export type Specification = ReturnType<typeof useSpecificationView>
type Steps = Record<string, (() => unknown) | undefined>

/**
 * The component that shows the record in place of the plain form, if the view names one, and the part that it takes in
 * saving. The screen marks it with the template reference "specificationView".
 */
export function useSpecificationView(
  { specificationsView, specificationsCustomSave }: ViewDefinition,
  key?: number | null,
) {
  const { name, customSave } = {
    customSave: specificationsCustomSave,
    ...(typeof specificationsView === 'object' ? specificationsView : { name: specificationsView }),
  }
  const component = componentNamed<SpecificationView>(name)
  loadAhead([name])
  const read = firstRead(name)
  if (read && key) readAhead(() => read(key))

  let steps: Steps | null = null
  // The steps outlive the component: whoever leaves during a save still gets its last one done.
  watch(useTemplateRef<Steps>('specificationView'), (shown) => (steps = shown ?? steps), { flush: 'sync' })

  return {
    component,
    customSave: component && customSave,
    callStep(method: string) {
      const step = steps?.[method]
      if (!step) throw new Error(`Could not save ${name}: it has no step "${method}".`)
      return step()
    },
  }
}
