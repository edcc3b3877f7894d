/*
 * Answers with the id and name of the documents asked for, in the order of the ids; an id without
 * a record is left out.
 */
import type { Call } from '../call.ts'

export const documentActions: Record<string, (call: Call) => unknown> = {
  'GET documents/attachment/getdocuments': ({ fleet: { records }, url }) => {
    const wanted = url.searchParams.getAll('documentIds').map((id) => records.find('Document', id))
    return { documents: wanted.flatMap((one) => (one ? [{ documentId: one.documentId, name: one.name }] : [])) }
  },
}
