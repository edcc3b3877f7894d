/*
 * Joins the eleven features of this folder into one, so that the service can take them on as a
 * single room. A feature written beside them has no effect here until it stands in this list too.
 */
import { join } from '../../definitions/feature.ts'
import { auditing } from './auditing.ts'
import { customerSettings } from './customerSettings.ts'
import { documents } from './documents.ts'
import { labels } from './labels.ts'
import { notifications } from './notifications.ts'
import { queries } from './queries.ts'
import { reports } from './reports.ts'
import { screens } from './screens.ts'
import { securityGroups } from './securityGroups.ts'
import { settings } from './settings.ts'
import { today } from './today.ts'

export const system = join(
  today,
  queries,
  settings,
  customerSettings,
  notifications,
  documents,
  labels,
  reports,
  screens,
  securityGroups,
  auditing,
)
