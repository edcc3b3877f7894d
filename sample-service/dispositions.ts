import type { Records } from './records.ts'

/** A place in the workflow of one kind of record, by its name. */
export const dispositionId = ({ kindNamed, all }: Records, kind: string, name: string) => {
  const { entityId } = kindNamed(kind)
  const names = new Map(all('Disposition').map((one) => [one.dispositionId, one.dispositionName]))
  const mapping = all('EntityDispositionMapping').find(
    (one) => one.entityId === entityId && names.get(one.dispositionId) === name,
  )
  if (!mapping) throw new Error(`${kind} has no disposition "${name}".`)
  return mapping.dispositionId
}
