import type { Entity } from '../../core/types'

/** The paths of the fields that name a record of that kind. None where the service doesn't say. */
export function displayPaths(entity: Entity | null): string[] {
  try {
    const paths: unknown = JSON.parse(entity?.displayValue ?? '')
    return Array.isArray(paths) ? paths.map(String) : []
  } catch {
    return []
  }
}
