/*
 * Keeps the people in a shared store that loads through `referenceList` and adds a joined
 * `fullName` to each one.
 */
import { defineStore } from 'pinia'
import { ApiService } from '../api/ApiService'
import { referenceList } from '../referenceList'

interface Person {
  personId: number
  firstName: string
  lastName: string
  fullName: string
}

export const usePersonnel = defineStore('personnel', () => {
  const {
    items,
    status,
    fetch: fetchPersonnel,
  } = referenceList<Person>(async () => {
    const { data } = await ApiService.fetchPersonnelList<Person[]>()
    // Picks the fields by name, so whatever else the service sends is dropped: “Ann” and “Lee”
    // give “Ann Lee”.
    return data.map(({ personId, firstName, lastName }) => ({
      personId,
      firstName,
      lastName,
      fullName: `${firstName} ${lastName}`,
    }))
  })

  return { items, status, fetchPersonnel }
})
