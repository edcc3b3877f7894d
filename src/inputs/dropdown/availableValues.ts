import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { getObjectValueFromApi } from '../../core/fieldValues'
import type { DataValue } from '../../core/types'
import type { DropDownValue } from './dropDownProps'

/** One of the values that a custom field offers. */
export interface AvailableCustomFieldValue {
  /** 0 until it is stored. */
  availableCustomFieldValueId: number
  customFieldId: number
  value: string
  ordinal: number
}

export async function readAvailableValues(customFieldId: number) {
  const { data } = await ApiService.fetchItemList<AvailableCustomFieldValue[]>(
    'entities',
    'availablecustomfieldvalues',
    {
      filter: allOf(equals('customFieldId', customFieldId)),
      orderBy: [
        { field: 'ordinal', dir: 'asc' },
        { field: 'value', dir: 'asc' },
      ],
    },
  )
  return data
}

/** What a default value still stands for: choices may have been removed since it was laid down. */
export function stillOffered(
  stored: DataValue,
  offered: Pick<AvailableCustomFieldValue, 'availableCustomFieldValueId'>[],
): DropDownValue {
  const chosen: DropDownValue = getObjectValueFromApi(stored) ?? null
  const isOffered = (id: unknown) =>
    offered.some(({ availableCustomFieldValueId }) => availableCustomFieldValueId === id)
  if (Array.isArray(chosen)) return chosen.filter(isOffered)
  return isOffered(chosen) ? chosen : null
}
