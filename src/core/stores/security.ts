/*
 * Answers what a person may do or open, from two lists that are filled separately: the person's
 * permissions and the navigation permissions. The lists by type are computed from the former, so
 * they follow when `setUserPermissions` replaces it. `permissionsMatch` brings both together for
 * menu entries and cards. Before the lists are filled, the answer is no.
 */
import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import type { UserPermission } from '../types'

/** Which of a person's permissions open the menu entry or card of that name; any one of them does. */
export interface NavigationPermission {
  name: string
  card?: string[]
  action?: string[]
  object?: string[]
}

/**
 * Names must be equal to the letter, upper and lower case included.
 */
const holds = (permissions: UserPermission[], name: string) => permissions.some((held) => held.name === name)

export const useSecurity = defineStore('security', () => {
  // Shallow, so only a new array is noticed. Pushing into the present one would leave the computed
  // lists as they were.
  const permissions = shallowRef<UserPermission[]>([])
  const navigationPermissions = shallowRef<NavigationPermission[]>([])
  const ofType = (type: number) => permissions.value.filter(({ permissionTypeId }) => permissionTypeId === type)
  // A permission with a type other than 1, 2 or 3 is in none of these lists, but `hasPermission`
  // still finds it.
  const objectPermissions = computed(() => ofType(1))
  const actionPermissions = computed(() => ofType(2))
  const cardPermissions = computed(() => ofType(3))

  const permission = (name: string) => permissions.value.find((held) => held.name === name)
  const hasPermission = (name: string) => holds(permissions.value, name)
  const hasObjectPermission = (name: string) => holds(objectPermissions.value, name)
  const hasActionPermission = (name: string) => holds(actionPermissions.value, name)
  const hasCardPermission = (name: string) => holds(cardPermissions.value, name)

  /** Whether one of the given permissions of that type opens what the navigation permissions list under the name. */
  function permissionsMatch(type: 'card' | 'action' | 'object', held: UserPermission[], name: string) {
    // Without an entry, or without a list of this type in it, nothing is opened by way of the
    // navigation permissions.
    const opening = navigationPermissions.value.find((entry) => entry.name === name)?.[type] ?? []
    // `held` is taken as given and not checked against `type`, so the caller has to pass the list
    // that belongs to it.
    return held.some((permission) => opening.includes(permission.name)) || (type === 'card' && holds(held, name))
  }

  async function fetchNavigationPermissions() {
    navigationPermissions.value = (await ApiService.fetchNavigationPermissions<NavigationPermission[]>()).data
  }

  function setUserPermissions(list: UserPermission[]) {
    permissions.value = list
  }

  const getUserPermissions = async () => permissions.value

  return {
    permissions,
    navigationPermissions,
    fetchNavigationPermissions,
    objectPermissions,
    actionPermissions,
    cardPermissions,
    permission,
    hasPermission,
    hasObjectPermission,
    hasActionPermission,
    permissionsMatch,
    setUserPermissions,
    // For others, as all of `offered/`.
    hasCardPermission,
    getUserPermissions,
  }
})
