import type { Feature } from '../../definitions/feature.ts'
import { everyone, kind, text, yesNo } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'

/** Keeps a drawing as a picture of its own. */
export const addPicture = ({ add }: Records, name: string, drawing: string) =>
  add('Document', { name: `${name}.svg`, isActive: true, file: `data:image/svg+xml;base64,${btoa(drawing)}` })
    .documentId

export const documents: Feature = {
  kinds: [
    kind('Document', 'documents', 'attachment', {
      may: { create: everyone },
      fields: { name: text('Name'), isActive: yesNo('Active') },
    }),
  ],
  actions: {
    'GET documents/attachment/getdocuments': ({ fleet: { records }, url }) => {
      const wanted = url.searchParams.getAll('documentIds').map((id) => records.find('Document', id))
      return { documents: wanted.flatMap((one) => (one ? [{ documentId: one.documentId, name: one.name }] : [])) }
    },
  },
}
