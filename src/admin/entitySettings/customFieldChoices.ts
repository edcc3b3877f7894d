import { ApiService } from '../../core/api/ApiService'
import { unlessGone } from '../../core/api/isRefusal'
import type { AvailableCustomFieldValue } from '../../inputs/dropdown/availableValues'

const resource = ['entities', 'availablecustomfieldvalues'] as const

export const newChoice = (value: string): AvailableCustomFieldValue => ({
  availableCustomFieldValueId: 0,
  customFieldId: 0,
  value,
  ordinal: 0,
})

/**
 * Stores what has been added to the choices, and deletes what is missing from them. Both lists are kept up to date with
 * each answer, so that a second try goes on where the first one failed.
 */
export async function storeChoices(
  customFieldId: number,
  choices: AvailableCustomFieldValue[],
  stored: AvailableCustomFieldValue[],
) {
  for (const choice of choices.filter(({ availableCustomFieldValueId }) => !availableCustomFieldValueId)) {
    const { data } = await ApiService.createItem<AvailableCustomFieldValue>(...resource, { ...choice, customFieldId })
    Object.assign(choice, data)
    stored.push(data)
  }
  const kept = new Set(choices.map(({ availableCustomFieldValueId }) => availableCustomFieldValueId))
  for (const choice of [...stored]) {
    if (kept.has(choice.availableCustomFieldValueId)) continue
    await unlessGone(ApiService.deleteItem(...resource, choice.availableCustomFieldValueId))
    stored.splice(stored.indexOf(choice), 1)
  }
}
