import { inAnySpelling } from '../core/registry'
import type { SchemaProperty } from '../core/schema'
import { formInputs } from './formInputs'

/** The property with its control under the name that we use, by which much else is told. Few schemas differ. */
export function inOurSpelling(property: SchemaProperty): SchemaProperty {
  const { inputType = '' } = property
  const known = inAnySpelling(inputType, (name) => (Object.hasOwn(formInputs, name) ? name : undefined))
  return known && known !== inputType ? { ...property, inputType: known } : property
}
