import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import type { Schema } from '../../core/schema'
import type { CustomFieldValue, DataRecord, EntityCustomFieldValue } from '../../core/types'
import { customFieldMembers, customFieldsForApi, readCustomFields } from '../../screens/details/customFields'

type StepField = EntityCustomFieldValue['customField'] & { customFieldId: number }

const readValues = (fields: StepField[], recordId: number) =>
  ApiService.fetchItemList<EntityCustomFieldValue[]>('entities', 'entitycustomfieldvalues', {
    filter: {
      logic: 'or',
      filters: fields.map(({ customFieldId }) =>
        allOf(equals('customFieldId', customFieldId), equals('referencedEntityId', recordId)),
      ),
    },
  })

/** The fields of a step, with what was entered while it was worked on. Without a record of that they are blank. */
export async function readStepFields(stepId: number, recordId?: number): Promise<CustomFieldValue[]> {
  const { data: fields } = await ApiService.fetchItemList<StepField[]>('entities', 'customfields', {
    filter: { filters: [equals('stepId', stepId)] },
    expands: [{ name: 'FieldType', expands: [{ name: 'DataType' }] }],
  })
  // Asked for the values of no field, the service would answer all that there are.
  const stored = recordId && fields.length ? (await readValues(fields, recordId)).data : []
  return readCustomFields(
    fields.map((customField) => {
      const { customFieldId } = customField
      const blank = { entityCustomFieldValueId: 0, customFieldId, value: null }
      return { ...(stored.find((value) => value.customFieldId === customFieldId) ?? blank), customField }
    }),
  )
}

/** Two fields of a step may have the same name. */
const keyOf = ({ customFieldId }: EntityCustomFieldValue) => `field${customFieldId}`

export const stepFieldMembers = (fields: CustomFieldValue[]) => customFieldMembers(fields, keyOf)

/** Resolves with the fields as they are stored: each has a key from then on. */
export async function storeStepFields(fields: CustomFieldValue[], values: DataRecord, recordId: number) {
  const { data: stored } = await ApiService.post<EntityCustomFieldValue[]>(
    `/entities/entitycustomfieldvalues/updatelistforstep?taskInteractiveListStepId=${recordId}`,
    customFieldsForApi(fields, values, recordId, keyOf),
  )
  return readCustomFields(
    fields.map(({ storedValue, ...field }) => ({
      ...field,
      value: storedValue,
      ...stored.find(({ customFieldId }) => customFieldId === field.customFieldId),
      customField: field.customField,
    })),
  )
}

const { BOOLEAN, DATETIME, DECIMAL, DOUBLE, STRING } = constants.DataTypes.DataTypeNames
const controls: Record<string, string> = {
  [BOOLEAN]: 'InputBoolean',
  [STRING]: 'InputText',
  [DATETIME]: 'InputDateTime',
  [DOUBLE]: 'InputNumber',
  [DECIMAL]: 'InputCurrency',
}

/** Lets a form show the fields. Those of other types can't be filled in here, and keep what they hold. */
export const stepSchema = (fields: CustomFieldValue[]): Schema => ({
  name: 'step-fields',
  entityId: 'taskInteractiveListStepId',
  properties: Object.fromEntries(
    fields.map((field) => {
      const { customFieldName: title, fieldType } = field.customField
      const inputType = controls[fieldType?.dataType?.dataTypeName ?? '']
      return [keyOf(field), { title, inputType, ...(inputType === 'InputNumber' && { format: 'n' }) }]
    }),
  ),
})
