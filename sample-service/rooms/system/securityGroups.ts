/*
 * Keeps the accounts of users, the security groups they belong to and what those groups grant.
 * Rights and enrolments are records of their own: both point to their group, and an enrolment also
 * to its user. The actions find group and user by the address, and they ask for the right to
 * update the group before they touch its rights or members. One enrolment can be reached from the
 * group's address or from the user's, and the two differ only in how the result is shown.
 */
import { asRecord, asRecords, type Call, parameter } from '../../call.ts'
import { toUtc } from '../../conditions.ts'
import { type Card, plainCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { everyone, kind, notes, referTo, type Role, text } from '../../definitions/kind.ts'
import { answer, create, existing, requireRight, update } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'
import { list } from '../../resources.ts'
import { rightsOfGroups, userNamed } from '../../rights.ts'
import { permissionRows, rightsIn, rightsOfRole } from './permissions.ts'

/** Each with the people who have that job. */
const firstGroups: Record<Role, { name: string; jobTitle: string }> = {
  driver: { name: 'Drivers', jobTitle: 'Driver' },
  technician: { name: 'Technicians', jobTitle: 'Technician' },
  manager: { name: 'Fleet Managers', jobTitle: 'Fleet Manager' },
  clerk: { name: 'Parts Clerks', jobTitle: 'Parts Clerk' },
  administrator: { name: 'Administrators', jobTitle: 'Administrator' },
}

/**
 * Gives each role its group, the rights of that role and the users whose job title fits. People
 * and users must be in the records already, or the groups start without members.
 */
const fill = (records: Records, cards: Card[]) => {
  const { add, all, find } = records
  // A user without a known person has no job title here, which matches none of the groups.
  const jobOf = ({ personId }: Row) => find('Person', personId)?.jobTitle
  for (const role of everyone) {
    const { name, jobTitle } = firstGroups[role]
    const { id: securityGroupId } = add('SecurityGroup', { name })
    for (const right of rightsOfRole(role, { cards, records }))
      add('SecurityGroupRight', { securityGroupId, name: right })
    for (const { id: userId } of all('User').filter((user) => jobOf(user) === jobTitle)) {
      add('SecurityGroupAssignment', { userId, securityGroupId, expirationDate: null })
    }
  }
}

const groupOf = (call: Call) => existing('SecurityGroup', call.place.group, call)
/**
 * Users are addressed by username and not by id, so an unknown one is refused here, before an
 * action can work with nothing.
 */
const userOf = ({ fleet, place }: Call) => {
  const user = userNamed(place.username, fleet.records)
  if (!user) throw new Refusal(404, `There is no user "${place.username}".`)
  return user
}

/**
 * Reads the rights from the records each time, so after a change it shows what is stored and not
 * what was sent.
 */
const permissionsOfGroup = (call: Call) => {
  const { fleet } = call
  return permissionRows(rightsOfGroups([groupOf(call).id], fleet.records), fleet)
}

/** The group, for somebody who may change what it allows and whom. */
const changedGroup = (call: Call) => {
  const group = groupOf(call)
  requireRight(call.fleet.records.kindNamed('SecurityGroup'), 'update', group, call)
  return group
}

/**
 * Changes just the rights that the sent rows name. If a group has A, B and C, and the rows grant A
 * and withhold B, then A and B are removed, A is added again and C stays untouched.
 */
const keepPermissions = (call: Call) => {
  const { all, add, remove } = call.fleet.records
  const { id: securityGroupId } = changedGroup(call)
  const rights = rightsIn(asRecords(call.body))
  for (const right of all('SecurityGroupRight')) {
    const isMeant = right.securityGroupId === securityGroupId && rights.has(String(right.name))
    if (isMeant) remove('SecurityGroupRight', right.securityGroupRightId)
  }
  // Adding has to come after removing: the loop above would otherwise take the new rights away
  // again. It also keeps a right that was granted before from standing there twice.
  for (const [name, isGranted] of rights) if (isGranted) add('SecurityGroupRight', { securityGroupId, name })
  return permissionsOfGroup(call)
}

/** An enrolment as its group sees it, and as its user does. */
const seenFromGroup = ({ find }: Records, { userId, expirationDate }: Row) => {
  // If the user is gone, the enrolment is still shown, with its date but without a name.
  const { username, personId } = find('User', userId) ?? {}
  return { username, personId, expirationDate }
}
const seenFromUser = ({ find }: Records, { securityGroupId, expirationDate }: Row) => {
  const { id, name } = find('SecurityGroup', securityGroupId) ?? {}
  return { id, name, expirationDate }
}

/**
 * The owner names the column to compare, so one search serves both directions: the groups of a
 * user and the users of a group. Dates are not looked at, so enrolments that have run out are
 * listed too.
 */
const enrolmentsOf = ({ fleet: { records } }: Call, owner: 'userId' | 'securityGroupId', { id }: Row) =>
  records.all('SecurityGroupAssignment').filter((one) => one[owner] === id)

/**
 * The group is looked up only while there are enrolments to compare. Both callers have checked it
 * through changedGroup by then.
 */
const enrolment = (call: Call) =>
  enrolmentsOf(call, 'userId', userOf(call)).find(({ securityGroupId }) => securityGroupId === groupOf(call).id)

/** Nobody is twice in one group: the last date counts. */
const enrol = (call: Call) => {
  const { id: securityGroupId } = changedGroup(call)
  // Without a date the enrolment gets null, the same value that the first enrolments have.
  const expirationDate = toUtc(parameter(call, 'expirationDate')) ?? null
  const known = enrolment(call)
  // Changes the stored enrolment itself, so it keeps its id. Somebody enrolled until January and
  // then until December has one enrolment, until December.
  if (known) return Object.assign(known, { expirationDate })
  const { add } = call.fleet.records
  return add('SecurityGroupAssignment', { userId: userOf(call).id, securityGroupId, expirationDate })
}

const unenrol = (call: Call) => {
  // Called for its check alone: whoever may not update the group is refused before learning
  // whether the user is in it.
  changedGroup(call)
  const known = enrolment(call)
  if (!known) throw new Refusal(404, `${call.place.username} is not in this group.`)
  call.fleet.records.remove('SecurityGroupAssignment', known.securityGroupAssignmentId)
  return {}
}

/**
 * For a new account there is no own record, so whoever holds the name stands in the way. For a
 * change, the user's own record may hold it.
 */
const requireFreeName = (sent: Row, own: Row | undefined, { fleet }: Call) => {
  const holder = userNamed(String(sent.username), fleet.records)
  // Compares the records themselves, not their ids. That works because userOf finds the user
  // through userNamed as well.
  if (holder && holder !== own) throw new Refusal(400, `There is a user "${sent.username}" already.`)
}

/** Which sites somebody may reach goes along as one value. */
const keepSites = (user: Row, { sitePermissions }: Row, call: Call) =>
  answer('User', Object.assign(user, sitePermissions && { sitePermissions }), call)

/** Who may sign in, and what security groups let them do. */
export const securityGroups: Feature = {
  kinds: [
    kind('SecurityGroup', 'security', 'securityGroups', {
      key: 'id',
      shownBy: ['name'],
      fields: {
        name: text('Name', { required: true, column: true }),
        description: notes('Description', { column: true }),
      },
    }),
    kind('SecurityGroupRight', 'security', 'securityGroupRights', { references: referTo('SecurityGroup') }),
    kind('SecurityGroupAssignment', 'security', 'securityGroupAssignments', {
      references: referTo('SecurityGroup', 'User'),
    }),
  ],
  cards: [
    plainCard('security-groups-list', 'Security Groups', 'SecurityList', {
      for: ['administrator'],
      section: 'admin',
      icon: 'security_settings',
    }),
    plainCard('security-details', 'Security Group', 'SecurityDetails', { for: ['administrator'] }),
  ],
  actions: {
    'GET security/securitygroups/:group/permissions': permissionsOfGroup,
    'PUT security/securitygroups/:group/permissions': keepPermissions,
    'GET security/securitygroups/:group/users': (call) =>
      enrolmentsOf(call, 'securityGroupId', groupOf(call)).map((one) => seenFromGroup(call.fleet.records, one)),
    'POST security/securitygroups/:group/users/:username': (call) => seenFromGroup(call.fleet.records, enrol(call)),
    'DELETE security/securitygroups/:group/users/:username': unenrol,

    'GET security/users': (call) => {
      // The parameter is text, so the ids are turned into text to compare them. Without it the
      // list has every user.
      const personId = parameter(call, 'personId')
      const users = call.fleet.records.all('User')
      return list('User', call, personId ? users.filter((user) => String(user.personId) === personId) : users)
    },
    'POST security/users': (call) => {
      const sent = asRecord(call.body)
      // Must come before create, or a refused name would leave an account behind.
      requireFreeName(sent, undefined, call)
      return keepSites(create('User', sent, call), sent, call)
    },
    'GET security/users/:username': (call) => answer('User', userOf(call), call),
    'PUT security/users/:username': (call) => {
      const sent = asRecord(call.body)
      const user = userOf(call)
      // The sent fields are laid over the stored ones, so a change that leaves out the username is
      // checked with the present name, which its owner may keep.
      requireFreeName({ ...user, ...sent }, user, call)
      return keepSites(update('User', user.id, sent, call), sent, call)
    },
    'GET security/users/:username/securitygroups': (call) =>
      enrolmentsOf(call, 'userId', userOf(call)).map((one) => seenFromUser(call.fleet.records, one)),
    'POST security/users/:username/securitygroups/:group': (call) => seenFromUser(call.fleet.records, enrol(call)),
    'DELETE security/users/:username/securitygroups/:group': unenrol,
  },
  fill,
}
