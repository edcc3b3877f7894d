import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo, type Role } from '../../definitions/kind.ts'

const may: Record<'create' | 'update' | 'delete', Role[]> = {
  create: ['clerk', 'manager'],
  update: ['clerk', 'manager'],
  delete: ['clerk', 'manager'],
}

/** What vendors charge for a task: parts, and hours. */
export const vendorWork: Feature = {
  kinds: [
    kind('ExternalWorkOrderPartUsage', 'maintenance', 'externalWorkOrderPartUsages', {
      references: referTo('Task'),
      may,
    }),
    kind('ExternalWorkOrderLaborItem', 'maintenance', 'externalWorkOrderLaborItems', {
      references: referTo('Task'),
      may,
    }),
  ],
}
