import { ref } from 'vue'
import { messages } from '../../core/messages'
import type { Entity, Template } from '../../core/types'
import { onlyTemplate } from './onlyTemplate'

/**
 * The way to a new record: straight to it, or by way of a template where the person has a choice. Whoever uses it shows
 * `TemplateChoice` while `isChoosingTemplate` is set.
 */
export function useTemplateChoice(openNew: (template?: Template) => unknown) {
  const isChoosingTemplate = ref(false)

  async function startNew(entity?: Entity | null) {
    if (!entity?.isTemplated) return openNew()
    try {
      const template = await onlyTemplate(entity)
      if (template) return openNew(template)
    } catch (failure) {
      messages.showErrorMessage(failure)
    }
    isChoosingTemplate.value = true
  }

  return { isChoosingTemplate, startNew }
}
