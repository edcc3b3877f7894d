import { ApiService } from './api/ApiService'

/** One level of the three-level maintenance code, with the levels above it when they were asked for. */
export interface MaintenanceCode {
  code: string
  description: string
  systemCodeId?: number
  systemCode?: MaintenanceCode
  assemblyCodeId?: number
  assemblyCode?: MaintenanceCode
}

type Id = number | null | undefined
/** The ids of a system, of its assembly and of the component in that. Levels that are not chosen are null or missing. */
export type VmrsCodeTriple = Id[]
/** The fields in which a record keeps these ids. */
export const codeFields = ['systemCodeId', 'assemblyCodeId', 'componentCodeId']

type Level = MaintenanceCode | null

/** "013-001-002 Alternator": the codes down to the deepest one given, and its description. */
export function processMaintenanceCode(system?: Level, assembly?: Level, component?: Level) {
  if (!system) return ''
  if (!assembly) return `${system.code} ${system.description}`
  if (!component) return `${system.code}-${assembly.code} ${assembly.description}`
  return `${system.code}-${assembly.code}-${component.code} ${component.description}`
}

export const fetchComponentCode = (id: number, withParents = true) =>
  fetchCode('componentcodes', id, withParents ? 'AssemblyCode.SystemCode' : undefined)

export async function fetchCode(resource: string, id: number, parents?: string) {
  const operation = parents ? { expands: [{ name: parents }] } : undefined
  const { data } = await ApiService.fetchItem<MaintenanceCode>('maintenance', resource, id, operation)
  return data
}

export async function fetchCodeTriple(componentId: number): Promise<VmrsCodeTriple> {
  const { assemblyCodeId, assemblyCode } = await fetchComponentCode(componentId)
  return [assemblyCode?.systemCodeId, assemblyCodeId, componentId]
}
