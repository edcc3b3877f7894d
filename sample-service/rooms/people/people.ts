/*
 * Defines the Person and User kinds, the cards on which managers see people, and the people a
 * fleet starts with. When fill runs, sites must already be stored, because every person gets the
 * siteId of one. It adds the entries of accounts first, each with a User to sign in with, then the
 * colleagues without one, and last the unspecified person. The job title decides the driver and
 * technician flags, the photo and the default activity, so a changed title in the lists changes
 * those too.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import {
  disposition,
  is,
  kind,
  lookUp,
  managers,
  photo,
  referTo,
  text,
  workshop,
  yesNo,
} from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'
import { glBlock } from '../accounting/glSpecs.ts'
import { addPicture } from '../system/documents.ts'

/** The people who can sign in: what they do, which also says what they may do, and where they work. */
const accounts = [
  ['Dana Reyes', 'Driver', 1],
  ['Theo Lindqvist', 'Technician', 0],
  ['Maya Okafor', 'Fleet Manager', 0],
  ['Piotr Zielak', 'Parts Clerk', 0],
  ['Alice Novak', 'Administrator', 2],
] as const
/**
 * These get a Person record but no User. Their position decides the rest: Ben Carver at 0 becomes
 * a Driver, Ines Duarte at 1 a Technician.
 */
const colleagues = ['Ben Carver', 'Ines Duarte', 'Omar Haddad', 'Ruth Ames', 'Liam Foster', 'Yuki Tanabe']

const portrait = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><path fill="#cfe0f2" d="M0 0h40v40H0z"/>
<circle cx="20" cy="15" r="8" fill="#8a5a3c"/><path fill="#00346c" d="M4 40c0-20 32-20 32 0"/></svg>`

const fill = (records: Records) => {
  const { add, all } = records
  const active = dispositionId(records, 'Person', 'Active')
  // The numbers in accounts are positions in this list, counted from 0, not ids. Alice Novak has
  // 2, so at least three sites must exist or reading siteId throws.
  const sites = all('Site')
  const documentId = addPicture(records, 'portrait', portrait)

  const addPerson = (name: string, jobTitle: string, site: number) => {
    // Names need exactly two words: a third would be dropped. "Person Unspecified" gives the last
    // name "Unspecified", which the list card filters out by its where clause.
    const [firstName, lastName] = name.split(' ')
    // The employee number is worked out before the record is added. With nobody stored yet, Dana
    // Reyes gets 1001, Theo Lindqvist 1002, and so on.
    return add('Person', {
      firstName,
      lastName,
      jobTitle,
      employeeNumber: String(1001 + all('Person').length),
      siteId: sites[site].siteId,
      photoDocumentId: jobTitle === 'Fleet Manager' ? documentId : null,
      isDriver: jobTitle === 'Driver',
      isTechnician: jobTitle === 'Technician',
      // Parts are fetched all day.
      defaultLaborActivityId: jobTitle === 'Parts Clerk' ? 4 : null,
      dispositionId: active,
    })
  }
  for (const [name, jobTitle, site] of accounts) {
    const { personId } = addPerson(name, jobTitle, site)
    // Only the first space is replaced, which is enough for two words: "Dana Reyes" becomes
    // "dana.reyes". The same text serves as username and email.
    const username = name.toLowerCase().replace(' ', '.')
    const sitePermissions = { hasAccessToAllSites: true, accessibleSites: [] }
    add('User', { username, email: username, personId, sitePermissions })
  }
  // The remainder wraps around the sites. With four of them, Liam Foster at index 4 is a Driver at
  // the first site again, and Yuki Tanabe at 5 a Technician at the second.
  colleagues.forEach((name, index) => addPerson(name, index % 2 ? 'Technician' : 'Driver', index % sites.length))
  // Stands where nobody knows who it was. Look-ups offer this last name at the end.
  addPerson('Person Unspecified', '', 0)
}

const signOn = {
  name: 'SecurityCredentials',
  title: 'Security Credentials',
  visible: { permissions: ['UserObjects-Update'] },
}

/**
 * The Drivers and Technicians queries go by the flags, not by the job title. That is why the two
 * templates preset both, just as addPerson sets both.
 */
export const people: Feature = {
  kinds: [
    kind('Person', 'personnel', 'personnel', {
      entityId: 2,
      shownBy: ['firstName', 'lastName'],
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
      may: { create: ['manager'], update: ['manager'] },
      readers: workshop,
      templates: {
        Person: {},
        'New Driver': { under: 'Person', presets: { jobTitle: 'Driver', isDriver: true } },
        'New Technician': { under: 'Person', presets: { jobTitle: 'Technician', isTechnician: true } },
      },
      queries: { Drivers: [is('isDriver', true)], Technicians: [is('isTechnician', true)] },
      fields: {
        photoDocumentId: photo('Photo'),
        firstName: text('First Name', { required: true, column: true }),
        lastName: text('Last Name', { required: true, column: true }),
        jobTitle: text('Job Title', { column: true }),
        employeeNumber: text('Employee Number', { column: true }),
        siteId: lookUp('Site', 'Site', { required: true, column: true }),
        isDriver: yesNo('Driver'),
        isTechnician: yesNo('Technician'),
        dispositionId: disposition(),
      },
    }),
    kind('User', 'security', 'users', {
      key: 'id',
      shownBy: ['username'],
      references: referTo('Person'),
      fields: { username: text('Email Address', { required: true, column: true }) },
    }),
  ],
  cards: [
    listCard({
      name: 'personnel-list',
      title: 'People',
      for: managers,
      section: 'admin',
      icon: 'personnel',
      lists: 'Person',
      details: 'personnel-details',
      rows: [
        ['firstName', 'lastName'],
        ['jobTitle', 'site.name'],
      ],
      orderBy: 'lastName',
      where: [{ field: 'lastName', operator: 'neq', value: 'Unspecified' }],
    }),
    detailsCard({ name: 'personnel-details', for: managers, shows: 'Person', blocks: [signOn, glBlock] }),
  ],
  fill,
}
