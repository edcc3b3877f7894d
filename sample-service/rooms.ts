import { join } from './definitions/feature.ts'
import { accounting } from './rooms/accounting/room.ts'
import { assets } from './rooms/assets/room.ts'
import { fuel } from './rooms/fuel/room.ts'
import { inventory } from './rooms/inventory/room.ts'
import { maintenance } from './rooms/maintenance/room.ts'
import { people } from './rooms/people/room.ts'
import { measures } from './rooms/reference/measures.ts'
import { reference } from './rooms/reference/room.ts'
import { system } from './rooms/system/room.ts'
import { workboards } from './rooms/workboards/room.ts'

/** The first records of each room lean on those of the rooms before it. */
export const rooms = join(
  reference,
  measures,
  people,
  assets,
  maintenance,
  inventory,
  fuel,
  accounting,
  system,
  workboards,
)
