import { messages } from '../../core/messages'
import type { DataRecord, Entity } from '../../core/types'
import type { ViewDefinition } from '../../core/views'
import { recordTitle } from './recordTitle'

/** Names the record: the person may have another one in mind. */
export const confirmDeletion = (view: ViewDefinition, entity: Entity, item: DataRecord) =>
  messages.showConfirm(recordTitle(view, entity, item), 'Delete this record?', 'warning', {
    confirmButtonText: 'Delete',
  })
