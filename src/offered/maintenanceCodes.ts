/*
 * Turns the ids of a maintenance code into its label by reading just the deepest level that has an
 * id, since that answer brings its parents along.
 */
import { fetchCode, fetchComponentCode, processMaintenanceCode, type VmrsCodeTriple } from '../core/maintenanceCodes'

export const fetchSystemCode = (id: number) => fetchCode('systemcodes', id)

export const fetchAssemblyCode = (id: number, withParent = true) =>
  fetchCode('assemblycodes', id, withParent ? 'SystemCode' : undefined)

/** The label of the deepest code given: the ids of all levels, or that of a component. */
export async function fetchMaintenanceCode(ids: number | null | VmrsCodeTriple) {
  // A lone number counts as a component: 3 becomes [null, null, 3].
  const [systemId, assemblyId, componentId] = Array.isArray(ids) ? ids : [null, null, ids]
  if (componentId) {
    const component = await fetchComponentCode(componentId)
    return processMaintenanceCode(component.assemblyCode?.systemCode, component.assemblyCode, component)
  }
  // For [1, 2, null] only assembly 2 is read; the system in the label comes from its answer, not
  // from id 1.
  if (assemblyId) {
    const assembly = await fetchAssemblyCode(assemblyId)
    return processMaintenanceCode(assembly.systemCode, assembly)
  }
  return systemId ? processMaintenanceCode(await fetchSystemCode(systemId)) : ''
}
