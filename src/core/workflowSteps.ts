import { constants } from './constants'
import { useSettings } from './stores/settings'
import { useWorkflows } from './stores/workflows'
import type { DataRecord, Disposition } from './types'

const { APPROVAL_PROCESS_ENABLED, SCHEDULE_PROCESS_ENABLED, REVIEW_PROCESS_ENABLED } = constants.Maintenance

/** The steps of a work order that a fleet can do without, each with the setting that turns it on. */
const optionalSteps = new Map<string, string>([
  ['Approved', APPROVAL_PROCESS_ENABLED],
  ['Scheduled', SCHEDULE_PROCESS_ENABLED],
  ['Review', REVIEW_PROCESS_ENABLED],
])

/**
 * How far a record of that kind has come, as it is chosen on the screen: the disposition that was read along with it is the
 * one before.
 */
export function dispositionOf(entity: string, { dispositionId, disposition }: DataRecord): Partial<Disposition> {
  const known = useWorkflows().dispositions(entity)
  return known.find((one) => one.dispositionId === dispositionId) ?? disposition ?? {}
}

/** The disposition that records of that kind have under this name, if the service knows it. */
export const dispositionNamed = (entity: string, name: string) =>
  useWorkflows()
    .dispositions(entity)
    .find(({ dispositionName }) => dispositionName === name)

/** The disposition with which a new record begins. */
export async function requireDisposition(entity: string, name: string) {
  const workflows = useWorkflows()
  // Right after the start the workflows may still be on their way.
  if (!workflows.dispositions(entity).length) await workflows.fetchAllStates()
  const disposition = dispositionNamed(entity, name)
  if (!disposition) throw new Error(`Nothing new can be "${name}" here.`)
  return disposition
}

/** Whether the fleet's records of this kind go through the disposition. */
export function isStepEnabled(entity: string | undefined, dispositionName: string) {
  const key = entity === 'WorkOrder' && optionalSteps.get(dispositionName)
  return !key || useSettings().isOn(key)
}
