import type { DataRecord } from './types'
import type { ViewDefinition } from './views'

/** A record that must be created before the one on screen can be opened. */
export interface CreateRequest {
  action: 'create'
  schema: string
  /** Fields that the created record starts with. */
  item: DataRecord
  /** What follows once it is created. */
  callback?: {
    /** Is given the created record; may answer with fields for the record to open. */
    function?: (created: DataRecord) => Promise<DataRecord | void>
    name: 'open'
    /** The schema of the record to open. */
    schema: string
  }
}

/** Records of which one must be chosen first. */
export interface SelectRequest {
  action: 'select'
  schema: string
  list: DataRecord[]
}

/** Asked in an overlay that takes the place of the screen. */
export type OverlayRequest = CreateRequest | SelectRequest

/** How an overlay ends: the record is opened, a new one with these fields; or, with "close", its screen is left. */
export interface OverlayAnswer {
  action: 'create' | 'addToItem' | 'open' | 'ok' | 'close'
  item?: DataRecord
}

export type OverlayAction = OverlayRequest | OverlayAnswer | { action: 'message' | 'warn'; message: string }

type Logic = (relatedItem: DataRecord) => Promise<OverlayAction[]>

const logicOf = new Map<string, Logic>()

/** For higher rooms: what a new record of that schema asks first when it is opened from another record. */
export function registerNewItemLogic(schema: string, logic: Logic) {
  logicOf.set(schema, logic)
}

const open: OverlayAction[] = [{ action: 'ok' }]

export async function newItemLogic({ schema }: ViewDefinition, relatedItem: DataRecord) {
  const logic = logicOf.get((typeof schema === 'object' ? schema.name : schema) ?? '')
  return logic ? logic(relatedItem) : open
}

/** A stored record has all that it belongs to. */
export const existingItemLogic: typeof newItemLogic = async () => open
