/*
 * Declares, as plain data, the kinds for sites, people, users, working time and driver
 * assignments, and the cards on which managers find sites and people. Both lists are spread into
 * those of rooms.ts, from which menu and permissions follow. Kinds and cards point to one another
 * by name: the path site.name in a card follows the foreign key siteId of a Person, so a renamed
 * field or kind must change wherever its string stands.
 */
import { type Card, detailsCard, listCard } from './card.ts'
import { disposition, instant, is, kind, lookUp, managers, now, photo, referTo, text, workshop, yesNo } from './kind.ts'
import { region } from './locations.ts'

/**
 * The first disposition named is where a new record starts, so Active has to stay ahead of
 * Inactive. The presets of a template match the saved conditions: New Driver sets isDriver to
 * true, which is what Drivers asks for. A DriverAssignment is shown by person.firstName, which
 * relationOf resolves by adding Id to person and finding the field personId.
 */
export const peopleKinds = [
  kind('OrganizationalUnit', 'sites', 'organizationalUnits', { shownBy: ['organizationalUnitName'] }),
  kind('Site', 'sites', 'sites', {
    entityId: 3,
    shownBy: ['name'],
    references: referTo('OrganizationalUnit'),
    dispositions: { Active: 'Active', Inactive: 'Inactive' },
    fields: {
      name: text('Name', { required: true, column: true }),
      regionId: region('Region'),
      dispositionId: disposition(),
    },
  }),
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
    key: 'username',
    references: referTo('Person'),
  }),
  kind('LaborActivity', 'personnel', 'laborActivities', { shownBy: ['code', 'name'] }),
  kind('TimeManager', 'personnel', 'timeManagers', { references: referTo('Person') }),
  kind('TimeSegment', 'personnel', 'timeSegments', {
    references: referTo('TimeManager', 'Task', 'LaborActivity'),
    may: { create: ['technician', 'manager'], update: ['technician', 'manager'], delete: ['manager'] },
  }),
  kind('DriverAssignment', 'personnel', 'personsAssets', {
    key: 'personsAssetsId',
    entityId: 104,
    shownBy: ['person.firstName', 'person.lastName'],
    references: referTo('Asset'),
    may: { create: ['manager'], update: ['manager'], delete: ['manager'] },
    fields: {
      personId: lookUp('Driver', 'Person', { required: true, column: true }),
      startTime: instant('From', { column: true, initially: now }),
      stopTime: instant('Until', { column: true }),
    },
  }),
]

/**
 * The people list opens personnel-details, so the last card has to keep exactly that name. The
 * where condition leaves people with the last name Unspecified out of this list only. A site also
 * lists the assets whose siteId leads to it.
 */
export const peopleCards: Card[] = [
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
  listCard({
    name: 'sites-list',
    title: 'Sites',
    for: managers,
    section: 'admin',
    icon: 'site',
    lists: 'Site',
    orderBy: 'name',
  }),
  detailsCard({
    for: managers,
    shows: 'Site',
    related: [{ lists: 'Asset', by: 'siteId', orderBy: 'primaryAssetIdentifier' }],
  }),
  detailsCard({ name: 'personnel-details', for: managers, shows: 'Person' }),
]
