/*
 * Decides whether a list offers a new record, and opens the card for it. A custom card of the
 * mobile definition takes precedence and opens directly; otherwise the template choice starts with
 * the entity and gets `openNew` as its way to the details view.
 */
import { computed } from 'vue'
import { navigate } from '../core/navigation'
import { canCreate } from '../core/permissions'
import { useCards } from '../core/stores/cards'
import type { CardParameters, Entity, Template } from '../core/types'
import type { ViewDefinition } from '../core/views'
import { useTemplateChoice } from '../screens/templates/useTemplateChoice'
import { isOffered } from './listDefinition'

/** The way from a list to a new record of its kind. */
export function useAddRecord(
  { view, entity }: { readonly view: ViewDefinition; readonly entity: Entity | null },
  rememberPlace: () => void,
) {
  const { customAdd } = view.mobile ?? {}

  const canAdd = computed(() => {
    // Either card must be offered and allowed, but only the details view also needs the right to
    // create the entity.
    const card = customAdd ?? view.details?.view
    if (!card || !isOffered(view.mobile, 'canAdd') || !useCards().isAllowed(card)) return false
    return Boolean(customAdd || (entity && canCreate(entity)))
  })

  function open(card?: string, parameters?: CardParameters) {
    if (!card) return
    // Comes before the navigation, while the list is still the current screen.
    rememberPlace()
    return navigate.to(card, parameters)
  }

  const openNew = (template?: Template) =>
    open(view.details?.view, { templateId: template?.templateId ?? null, contentId: null })
  const { isChoosingTemplate, startNew } = useTemplateChoice(openNew)

  const add = () => (customAdd ? open(customAdd) : startNew(entity))

  return { canAdd, add, isChoosingTemplate, openNew }
}
