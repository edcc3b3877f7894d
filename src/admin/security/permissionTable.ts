import type { InjectionKey } from 'vue'
import type { GroupPermission } from './securityGroup'

/** For the cells of a table of permissions. */
export interface PermissionChoices {
  /** What the status in that field is about, as "Read". */
  titleOf: (field: string) => string | undefined
  choose: (permission: GroupPermission, field: string, status: string) => void
}

/** The service's words for what a status is about, if it has any. */
export const descriptionOf = (permission: GroupPermission, field: string): string | undefined =>
  permission[field.replace('AssignmentStatus', 'Description').replace('assignmentStatus', 'description')]

export const permissionChoicesKey: InjectionKey<PermissionChoices> = Symbol('permission choices')
