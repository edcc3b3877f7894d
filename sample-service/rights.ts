import { type Change, type Kind, upperFirst } from './definitions/kind.ts'
import type { Row } from './query.ts'
import type { Records } from './records.ts'

/** The right to read or change such records, by its name. */
export const rightTo = (change: Change | 'read', { name }: Kind) => `${name}Objects-${upperFirst(change)}`

const DAY = 86_400_000

/** People are enrolled in a security group until the end of a day, which is kept as its noon in UTC, wherever they are. */
const isPast = ({ expirationDate }: Row) =>
  Boolean(expirationDate) && Date.parse(String(expirationDate)) + DAY < Date.now()

export const rightsOfGroups = (groupIds: unknown[], { all }: Records) => {
  const given = all('SecurityGroupRight').filter(({ securityGroupId }) => groupIds.includes(securityGroupId))
  return new Set(given.map(({ name }) => String(name)))
}

/** What somebody may do: the names of all rights that their security groups give them today. */
export const rightsOf = ({ id }: Row, records: Records) => {
  const enrolments = records.all('SecurityGroupAssignment').filter((one) => one.userId === id && !isPast(one))
  return rightsOfGroups(
    enrolments.map(({ securityGroupId }) => securityGroupId),
    records,
  )
}

export const userNamed = (username: string, { all }: Records) =>
  all('User').find((user) => String(user.username).toLowerCase() === username.toLowerCase())
