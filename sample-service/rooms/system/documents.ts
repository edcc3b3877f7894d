/*
 * Defines stored documents and the mappings that tie them to other records, with actions that list
 * them and give out the address of a file. A document holds its content as a data URL in its own
 * row, and mappings point to it by id, so one document can serve several records. Seeding runs in
 * fillLast, which looks up assets and work requests by their values and so needs those records to
 * be there already.
 */
import { readFileSync } from 'node:fs'
import type { Call } from '../../call.ts'
import type { Feature } from '../../definitions/feature.ts'
import { everyone, kind, referTo, type Role, text, yesNo } from '../../definitions/kind.ts'
import { complete, existing } from '../../editing.ts'
import { fileAddress } from '../../files.ts'
import { toPdf } from '../../pdf.ts'
import type { Row } from '../../query.ts'
import type { Records } from '../../records.ts'

/**
 * Returns the new id and not the row, because attach needs nothing else to link the document.
 */
const addDocument = ({ add }: Records, name: string, type: string, content: string) =>
  add('Document', { providerId: 1, name, isActive: true, file: `data:${type};base64,${content}` }).documentId

/** Keeps a drawing as a picture of its own. */
export const addPicture = (records: Records, name: string, drawing: string) =>
  addDocument(records, `${name}.svg`, 'image/svg+xml', btoa(drawing))

/**
 * Takes entityId and the name of the key field from the definition of the kind, so the same loop
 * serves assets and work requests.
 */
const attach = (records: Records, kind: string, record: Row, documentIds: unknown[]) => {
  const { entityId, key } = records.kindNamed(kind)
  for (const documentId of documentIds) {
    records.add('DocumentMapping', { entityId, referencedEntityId: record[key], documentId })
  }
}

/** Two trucks have their papers, which they share in part, and the newest request about a tire has its picture. */
const fillLast = (records: Records) => {
  const paper = (name: string, ...lines: string[]) =>
    addDocument(records, `${name}.pdf`, 'application/pdf', Buffer.from(toPdf([name, ...lines])).toString('base64'))
  const warranty = paper('Engine Warranty', 'Valid for all trucks of this model', 'Five years or 200,000 miles')
  const [truck, other] = ['2203', '2204'].map(
    (number) => records.all('Asset').find(({ primaryAssetIdentifier }) => primaryAssetIdentifier === number) ?? {},
  )
  // The warranty was added once and its id is used for both trucks, which makes one document with
  // two mappings.
  attach(records, 'Asset', truck, [warranty, paper('Insurance Card', 'Gravel Truck 2203')])
  attach(records, 'Asset', other, [warranty])

  const photo = readFileSync(new URL('./worn-tire.jpg', import.meta.url), 'base64')
  const request = records.all('WorkRequest').findLast(({ description }) => description === 'Tire is worn') ?? {}
  attach(records, 'WorkRequest', request, [
    addDocument(records, 'Left front.jpg', 'image/jpeg', photo),
    paper('Tread Depths', 'Left front: 2 mm', 'Right front: 6 mm'),
  ])
}

/**
 * Leaves out the file field, so that a list of documents doesn't carry the whole content of each.
 */
const shown = ({ documentId, name }: Row) => ({ documentId, name })

/** A number with a path is a place where documents are kept; without one it is a document. */
const readPlaceOrDocument = (call: Call) =>
  call.url.searchParams.has('path')
    ? call.fleet.records
        .all('Document')
        .filter(({ isActive }) => isActive)
        .map(shown)
    : complete('Document', existing('Document', call.place.id, call), call)

const keepers: Role[] = ['manager']

export const documents: Feature = {
  kinds: [
    kind('Document', 'documents', 'attachment', {
      may: { create: everyone, delete: keepers },
      fields: { name: text('Name'), isActive: yesNo('Active') },
    }),
    kind('DocumentMapping', 'entities', 'documentMappings', {
      references: referTo('Entity', 'Document'),
      may: { create: everyone, delete: keepers },
    }),
  ],
  actions: {
    'GET documents/providers': () => [{ providerId: 1, name: 'Vantrel' }],
    'GET documents/attachment/getdocuments': ({ fleet: { records }, url }) => {
      // An id that finds nothing is dropped in the flatMap below, so the answer can be shorter
      // than the list of ids asked for.
      const wanted = url.searchParams.getAll('documentIds').map((id) => records.find('Document', id))
      return { documents: wanted.flatMap((one) => (one ? [shown(one)] : [])) }
    },
    'GET documents/attachment/:id': readPlaceOrDocument,
    'GET documents/attachment/:id/file': (call) => ({
      url: fileAddress(existing('Document', call.place.id, call), call),
    }),
  },
  fillLast,
}
