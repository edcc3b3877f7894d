import { computed, ref } from 'vue'
import { useMessages } from '../core/messages'
import { navigate } from '../core/navigation'
import { canCreate } from '../core/permissions'
import { useCards } from '../core/stores/cards'
import type { Entity, Template } from '../core/types'
import type { ViewDefinition } from '../core/views'
import { onlyTemplate } from '../screens/templates/onlyTemplate'
import { isOffered } from './rowLayout'

/** The way from a list to a new record of its kind, by way of a template where the person has a choice. */
export function useAddRecord({ view, entity }: { readonly view: ViewDefinition; readonly entity: Entity | null }) {
  const messages = useMessages()
  const { customAdd } = view.mobile ?? {}
  const isChoosingTemplate = ref(false)

  const canAdd = computed(() => {
    const card = customAdd ?? view.details?.view
    if (!card || !isOffered(view.mobile, 'canAdd') || !useCards().isAllowed(card)) return false
    return Boolean(customAdd || (entity && canCreate(entity)))
  })

  const openNew = (template?: Template) =>
    view.details && navigate.to(view.details.view, { templateId: template?.templateId ?? null, contentId: null })

  async function add() {
    if (customAdd) return navigate.to(customAdd)
    if (!entity?.isTemplated) return openNew()
    try {
      const template = await onlyTemplate(entity)
      if (template) return openNew(template)
    } catch (failure) {
      messages.showErrorMessage(failure)
    }
    isChoosingTemplate.value = true
  }

  return { canAdd, add, isChoosingTemplate, openNew }
}
