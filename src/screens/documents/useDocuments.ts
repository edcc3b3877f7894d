import { computed, inject, ref, shallowReactive, shallowRef, watch } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { isForbidden, unlessGone } from '../../core/api/isRefusal'
import { withoutAdvice } from '../../core/api/LostAnswer'
import { allOf, equals } from '../../core/api/query'
import { formHostKey } from '../../core/contexts'
import { closeOutcomes, NamedFailure, messages } from '../../core/messages'
import { newDocument } from '../../core/newDocument'
import { useAnswer } from '../../core/useAnswer'
import { isPicture } from './fileKind'
import { fileTitle } from './fileTitle'

export interface StoredDocument {
  documentId: number
  name: string
}

/** Attaches a document to a record. A document may belong to several. */
export interface DocumentMapping {
  entityId: number
  referencedEntityId: number | string
  documentId: number
}

/** The record that documents belong to. */
export interface DocumentOwner {
  entityId: number
  /** Its key, once it is stored. */
  referencedEntityId?: number | string
  /** False: whoever stores the record attaches what is uploaded here, and reads it in `documentMappings`. */
  shouldFetchAllDocuments: boolean
}

const LAST_QUESTION =
  'This document will no longer be associated with any items. Deleting this document is permanent and cannot be reversed. Do you want to delete it?'

/** The documents of a record; without a record those of all, or none yet where they are held for it. */
export function useDocuments(owner: Readonly<DocumentOwner>) {
  const host = inject(formHostKey, undefined)
  const { answer, reading, failed, load } = useAnswer(read)

  /** Documents that were uploaded here and are attached to nothing yet: no read brings them. */
  const loose = shallowRef<StoredDocument[]>([])
  const documents = computed(() => answer.value && [...answer.value, ...loose.value])
  const isHeld = () => !owner.shouldFetchAllDocuments

  const mappingOf = ({ documentId }: StoredDocument): DocumentMapping => ({
    entityId: owner.entityId,
    referencedEntityId: owner.referencedEntityId ?? 0,
    documentId,
  })
  const documentMappings = computed(() => (isHeld() ? loose.value.map(mappingOf) : []))

  async function readAttached() {
    const { data: mappings } = await ApiService.fetchItemList<DocumentMapping[]>('entities', 'documentmappings', {
      filter: allOf(equals('entityId', owner.entityId), equals('referencedEntityId', owner.referencedEntityId)),
    })
    // A mapping may be there twice, when the answer to the first try was lost.
    const ids = new Set(mappings.map(({ documentId }) => documentId))
    if (!ids.size) return []
    return (await ApiService.fetchEntityDocuments<{ documents: StoredDocument[] }>([...ids])).data.documents
  }

  async function readAll() {
    const { data: providers } = await ApiService.fetchItemList<{ providerId: number }[]>('documents', 'providers')
    if (!providers.length) return []
    const { data } = await ApiService.fetchProviderDocuments<StoredDocument[]>(String(providers[0].providerId))
    return data || []
  }

  async function read() {
    if (owner.referencedEntityId) return readAttached()
    return isHeld() ? [] : readAll()
  }
  function begin() {
    // What shows beside a new record is not its own, and must not seem so once it is stored.
    answer.value = undefined
    void load()
  }
  watch(() => owner.referencedEntityId, begin, { immediate: true })

  const without = (list: StoredDocument[] = [], { documentId }: StoredDocument) =>
    list.filter((document) => document.documentId !== documentId)

  /** Attaches an uploaded document; also as the next try, after the first one has failed. */
  async function attach(document: StoredDocument) {
    try {
      await ApiService.createItem('entities', 'documentmappings', mappingOf(document))
    } catch (failure) {
      throw new NamedFailure(
        `${fileTitle(document.name)} has been uploaded, but is not attached to this record:`,
        failure,
      )
    }
    loose.value = without(loose.value, document)
    answer.value &&= [...answer.value, document]
    messages.showSuccessMessage('Document successfully uploaded.')
    void load()
  }

  const uploading = ref(false)
  /** The documents that were added here, by their ids, each with its picture if it is one. */
  const added = shallowReactive(new Map<number, string | undefined>())

  async function store(name: string, content: Promise<string>) {
    try {
      const { data } = await ApiService.createDocument<StoredDocument>(newDocument(name, await content))
      if (!data?.documentId) throw new Error('The service has not said where it is stored.')
      return data
    } catch (failure) {
      const advice = isHeld() ? 'Choose it again, or save without it.' : 'Choose it again.'
      throw new NamedFailure(`${fileTitle(name)} has not been added. ${advice}`, withoutAdvice(failure))
    }
  }

  async function upload(name: string, content: Promise<string>) {
    uploading.value = true
    try {
      const { documentId, name: storedName } = await store(name, content)
      const document = { documentId, name: storedName }
      added.set(documentId, isPicture(name) ? await content : undefined)
      loose.value = [...loose.value, document]
      if (!isHeld()) await attach(document)
    } finally {
      uploading.value = false
    }
  }

  /** Uploads a file, one at a time. */
  function add(name: string, content: Promise<string>) {
    if (uploading.value) return
    closeOutcomes()
    const uploaded = upload(name, content)
    // Else the record would be stored without the document.
    if (isHeld()) host?.waitFor(uploaded, loose)
    uploaded.catch(messages.showErrorMessage)
  }

  const isOwn = ({ entityId, referencedEntityId }: DocumentMapping) =>
    entityId === owner.entityId && String(referencedEntityId) === String(owner.referencedEntityId)

  async function deleteDocument({ documentId }: StoredDocument) {
    try {
      await unlessGone(ApiService.deleteItem('documents', 'attachment', documentId))
    } catch (failure) {
      // Whoever may not delete what is only held here takes it back all the same: the record is stored without it.
      if (!isHeld() || !isForbidden(failure)) throw failure
    }
  }

  async function detach(document: StoredDocument) {
    const { data: mappings } = await ApiService.fetchItemList<(DocumentMapping & { documentMappingId: number })[]>(
      'entities',
      'documentmappings',
      { filter: allOf(equals('documentId', document.documentId)) },
    )
    const isLast = mappings.every(isOwn)
    if (isLast && !(await messages.showConfirm(LAST_QUESTION, fileTitle(document.name)))) return false
    for (const { documentMappingId } of mappings.filter(isOwn)) {
      await unlessGone(ApiService.deleteItem('entities', 'documentmappings', documentMappingId))
    }
    if (isLast) await deleteDocument(document)
    return true
  }

  const removing = ref(false)

  /** From this record; for good when no other one has it. Resolves to whether it is gone. */
  async function remove(document: StoredDocument) {
    if (removing.value) return false
    removing.value = true
    try {
      if (!(await detach(document))) return false
    } finally {
      removing.value = false
    }
    loose.value = without(loose.value, document)
    answer.value &&= without(answer.value, document)
    messages.showSuccessMessage('Document successfully removed')
    void load()
    return true
  }

  return { documents, loose, documentMappings, reading, failed, load, uploading, add, added, attach, removing, remove }
}
