/*
 * Gives the steps of a checklist custom fields and stores what people enter in them. A field
 * belongs to a Step, but its values are kept for a TaskInteractiveListStep, so the same field can
 * hold another value on each task.
 */
import { asRecords, parameter } from '../../call.ts'
import { keepCustomValue } from '../../customFields.ts'
import { detailsCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { managers } from '../../definitions/kind.ts'
import { existing, requireRightToFillIn } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Records } from '../../records.ts'

/** What is to be entered at a step, each with the description of its data type. */
const fields: Record<string, Record<string, string>> = {
  'Brake Pads': { 'Thinnest Pad': 'Numeric', 'Replaced On': 'Date and/or Time', 'Price of New Pads': 'Cost or Rate' },
  'Parking Brake': { 'Holds on the Ramp': 'Boolean', 'Clicks to Full Stop': 'Numeric', Remarks: 'Plain Text' },
}

const fill = ({ all, add, kindNamed }: Records) => {
  // The fields are registered under the entity that holds the values, while stepId below ties each
  // one to the step that asks for it.
  const { entityId } = kindNamed('TaskInteractiveListStep')
  for (const [name, ofStep] of Object.entries(fields)) {
    // Steps and field types are found by name, so the names above must match theirs exactly;
    // without a match the id is left undefined.
    const stepId = all('Step').find(({ stepName }) => stepName === name)?.stepId
    for (const [customFieldName, description] of Object.entries(ofStep)) {
      const fieldType = all('FieldType').find(({ fieldTypeName }) => fieldTypeName === description)
      add('CustomField', { customFieldName, entityId, stepId, fieldTypeId: fieldType?.fieldTypeId })
    }
  }
}

/** What people enter at the steps of a checklist. */
export const stepFields: Feature = {
  cards: [
    detailsCard({ shows: 'Step', for: managers, blocks: [{ name: 'StepCustomFields', title: 'Custom Fields' }] }),
  ],
  actions: {
    'POST entities/entitycustomfieldvalues/updatelistforstep': (call) => {
      const { records } = call.fleet
      const stepRecordId = parameter(call, 'taskInteractiveListStepId')
      const step = existing('TaskInteractiveListStep', stepRecordId, call)
      // The right is checked once for the step, before the first value is stored.
      requireRightToFillIn(records.kindNamed('TaskInteractiveListStep'), step, call)
      return asRecords(call.body).map(({ customFieldId, value }) => {
        const kept = keepCustomValue(records, customFieldId, stepRecordId, value)
        // keepCustomValue returns nothing when it could not keep the value, and the whole call is
        // then refused instead of answering with a gap in the list.
        if (!kept) throw new Refusal(400, 'There is no such step or custom field.')
        return kept
      })
    },
  },
  fill,
}
