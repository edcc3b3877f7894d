import type { Disposition } from '../../core/types'

/** The dispositions of a document that is open or closed, and nothing else. Their ids are 1 and 2. */
export const openAndClosed = ['Open', 'Closed'].map((name, index): Disposition => {
  const id = index + 1
  return { dispositionId: id, dispositionName: name, statusId: id, status: { statusId: id, name } }
})
