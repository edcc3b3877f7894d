import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { ApiService } from '../api/ApiService'
import { CookieStorage } from '../browser/storage'
import type { CurrentUser } from '../types'
import { useEntityActions } from '../useEntityActions'
import { useAuth } from './auth'
import { useSecurity } from './security'

export const readCurrentUser = () => ApiService.get('/security/users/currentuserandperson')

export const useUser = defineStore('user', () => {
  const status = ref<'waiting' | 'loading' | 'success' | 'error'>('waiting')
  const username = ref<string | null>(null)
  const data = ref<CurrentUser | null>({})
  let request = 0

  /** What people see first if they may, unless they have asked for something else. */
  const initialCard = computed(() => {
    if (data.value?.isDriver) return 'my-assets'
    return data.value?.isTechnician ? 'my-tasks-list' : 'assets-list'
  })
  /** The initial card as far as it is known: whoever is still signed in most likely sees what they saw last time. */
  const expectedCard = computed(() => (data.value?.personId ? initialCard.value : CookieStorage.get('initialCard')))

  /** Answers at once with the person already held, who is then read again in the background. */
  async function fetchUser(): Promise<CurrentUser> {
    const held = status.value === 'success' ? data.value : null
    const reading = readUser()
    if (!held) return reading
    reading.catch(console.error)
    return held
  }

  async function readUser() {
    const thisRequest = ++request
    status.value = 'loading'
    try {
      const { data: answer } = await readCurrentUser()
      if (!answer.person) throw new Error('The service does not say who is signed in.')
      const person: CurrentUser = { ...answer.person, ...answer.user }
      if (thisRequest === request) {
        data.value = person
        status.value = 'success'
        CookieStorage.set('initialCard', initialCard.value)
        useSecurity().setUserPermissions(answer.permissions)
      }
      return person
    } catch (failure) {
      if (thisRequest === request) {
        data.value = null
        status.value = 'error'
      }
      throw failure
    }
  }

  // People also change their own name and photo.
  useEntityActions(({ entityName, itemId }) => {
    if (entityName === 'Vantrel.Person' && itemId === data.value?.personId) takeProfile(itemId).catch(console.error)
  })

  async function takeProfile(personId: number) {
    const { data: person } = await ApiService.fetchItem<CurrentUser>('personnel', 'personnel', personId)
    if (data.value?.personId !== personId) return
    const { firstName, lastName, photoDocumentId } = person
    data.value = { ...data.value, firstName, lastName, photoDocumentId }
  }

  function setUsername(name: string) {
    username.value = name
  }

  function clearUserData() {
    // An answer still on its way must not bring back the person who has just left.
    request++
    status.value = 'waiting'
    username.value = null
    CookieStorage.remove('initialCard')
    data.value = {}
    // The login page, too, offers only what people may use.
    useSecurity().setUserPermissions([])
  }
  const auth = useAuth()
  // Whoever is interrupted may come back: until then, their screens go by what they may do.
  auth.afterSignOut(() => auth.interrupted ?? clearUserData())

  return { status, username, data, initialCard, expectedCard, fetchUser, setUsername, clearUserData }
})
