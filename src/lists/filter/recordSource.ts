import type { SchemaProperty } from '../../core/schema'
import { codeResource } from '../../inputs/codeResource'

/** Where these controls find their records, whatever the definition of a field says of it. */
const sources: Record<string, { service: string; resource: string }> = {
  InputAnnualDueType: { service: 'maintenance', resource: 'annualduetypes' },
  InputComplaints: { service: 'maintenance', resource: 'complaints' },
  InputLocation: { service: 'locations', resource: 'regions' },
  InputPersonnel: { service: 'personnel', resource: 'personnel' },
  InputPriority: { service: 'maintenance', resource: 'priorities' },
}

const codeLevels = ['System', 'Assembly', 'Component'] as const

/** How a query chooses a record by its id. None where a text must do, as for parts, which forms offer to a task alone. */
export function recordSource(name: string, property: SchemaProperty): SchemaProperty | undefined {
  const { inputType = '', resource } = property
  if (['InputState', 'InputStatusOnly'].includes(inputType)) return property

  // A query may name any level of a maintenance code without the ones above.
  const level = codeLevels.find((one) => name.toLowerCase().endsWith(`${one}CodeId`.toLowerCase()))
  if (level && inputType.startsWith('InputNineDigit')) {
    return { ...property, inputType: 'InputDropDown', resource: codeResource(level) }
  }
  if (sources[inputType]) return { ...property, resource: { ...sources[inputType], ...resource } }
  return inputType && resource?.service ? property : undefined
}
