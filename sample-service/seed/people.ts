/*
 * Seeds the organization, its sites and everybody who works there, with a user name and role for
 * those who can sign in. Sites come first, because each person is placed by an index into the
 * stored sites. Time managers follow once all the people exist. Other seeds rely on the result:
 * messages take users by their order, and saved queries find their owners by user name.
 */
import { dispositionId } from '../dispositions.ts'
import type { Records } from '../records.ts'
import { regionId } from './locations.ts'
import { addPicture } from './pictures.ts'

const sites = ['Harbor Street Yard', 'North Depot', 'Mill Road Workshop', 'Airport Garage']

/** The people who can sign in: what they do, what they may do, and where they work. */
const accounts = [
  ['Dana Reyes', 'Driver', 'driver', 1],
  ['Theo Lindqvist', 'Technician', 'technician', 0],
  ['Maya Okafor', 'Fleet Manager', 'manager', 0],
  ['Piotr Zielak', 'Parts Clerk', 'clerk', 0],
  ['Alice Novak', 'Administrator', 'administrator', 2],
] as const
const colleagues = ['Ben Carver', 'Ines Duarte', 'Omar Haddad', 'Ruth Ames', 'Liam Foster', 'Yuki Tanabe']

const portrait = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><path fill="#cfe0f2" d="M0 0h40v40H0z"/>
<circle cx="20" cy="15" r="8" fill="#8a5a3c"/><path fill="#00346c" d="M4 40c0-20 32-20 32 0"/></svg>`

export const fillPeople = (records: Records) => {
  const { add, all } = records
  const active = dispositionId(records, 'Person', 'Active')
  const { organizationalUnitId } = add('OrganizationalUnit', { organizationalUnitName: 'Brightwater County' })
  for (const name of sites) {
    const place = { organizationalUnitId, regionId: regionId(records, 'Minnesota') }
    add('Site', { name, ...place, dispositionId: dispositionId(records, 'Site', 'Active') })
  }
  const documentId = addPicture(records, 'portrait', portrait)

  const addPerson = (name: string, jobTitle: string, site: number) => {
    const [firstName, lastName] = name.split(' ')
    // The number of people stored so far gives the employee number, so with an empty table the
    // first is 1001 and the second 1002.
    return add('Person', {
      firstName,
      lastName,
      jobTitle,
      employeeNumber: String(1001 + all('Person').length),
      siteId: all('Site')[site].siteId,
      photoDocumentId: jobTitle === 'Fleet Manager' ? documentId : null,
      isDriver: jobTitle === 'Driver',
      isTechnician: jobTitle === 'Technician',
      defaultLaborActivityId: 1,
      dispositionId: active,
    })
  }
  for (const [name, jobTitle, role, site] of accounts) {
    const { personId } = addPerson(name, jobTitle, site)
    // 'Dana Reyes' becomes 'dana.reyes', the name by which the saved queries refer to their
    // owners.
    add('User', { username: name.toLowerCase().replace(' ', '.'), personId, role })
  }
  // Even positions drive and odd ones repair, and sites repeat after the fourth: index 5 is a
  // technician at site 1.
  colleagues.forEach((name, index) => addPerson(name, index % 2 ? 'Technician' : 'Driver', index % sites.length))
  // Stands where nobody knows who it was. Look-ups offer this last name at the end.
  addPerson('Person Unspecified', '', 0)
  // Runs after the last addPerson, so that the unspecified person gets a time manager as well.
  for (const { personId } of all('Person')) add('TimeManager', { personId })

  const activities = ['Shop Cleaning', 'Training', 'Meeting', 'Parts Run', 'Break']
  activities.forEach((name, index) => add('LaborActivity', { code: `L${index + 1}0`, name }))
}
