/*
 * Mounts the document list with the service played by spies that read and change two module
 * variables. `mappings` is what the service holds, and `changes` logs the successful writes, so a
 * test can check both what is shown and which calls led there in which order. Each test gets its
 * list from `open`, acts through the helpers that come with it, and lets pending promises settle
 * before it looks. A failure is queued for one call, after which the usual answers return.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import * as blobs from '../../core/browser/blobs'
import { formHostKey } from '../../core/contexts'
import { answerQuestion, questions, toasts } from '../../core/messages'
import { useSecurity } from '../../core/stores/security'
import type { DataRecord } from '../../core/types'
import DocumentList from './DocumentList.vue'
import UploadArea from './UploadArea.vue'

// Vitest hoists this above the imports, so the list already gets this reader. The content is never
// looked at, as New.txt is no picture.
vi.mock('../../core/browser/readDataUri', () => ({ readDataUri: async () => 'data:,' }))

/** The documents as the service keeps them. */
const names: Record<number, string> = { 1: 'Tire.JPG', 2: 'Bill.pdf', 3: 'Page.pdf' }
/**
 * The index is the document id: 1 is a JPEG, 2 a PDF, and 3 is HTML although its name is Page.pdf.
 * Index 0 only fills the gap.
 */
const contents = ['', 'image/jpeg', 'application/pdf', 'text/html'].map((type) => `data:${type};base64,AAAA`)
let mappings: DataRecord[] = []
/** What was stored and deleted there, in this order. */
const changes: string[] = []

beforeEach(() => {
  // The message arrays belong to the imported module, so they are emptied in place and not
  // replaced.
  toasts.length = questions.length = changes.length = 0
  // Mapping ids equal document ids here, so "delete documentmappings 1" in the log means Tire.JPG.
  mappings = [1, 2, 3].map((documentId) => ({
    entityId: 5,
    referencedEntityId: 7,
    documentId,
    documentMappingId: documentId,
  }))

  // Applies the filters as sent, so one spy serves both the read by record and the search by
  // document before a removal. A query without a filter would throw: tests pass either a key or
  // `shouldFetchAllDocuments: false`.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, _resource, query) => {
    const { filters }: DataRecord = Object(query).filter
    return answer(mappings.filter((one) => filters.every(({ field, value }: DataRecord) => one[field] === value)))
  })
  vi.spyOn(ApiService, 'fetchEntityDocuments').mockImplementation(async (ids) =>
    answer({ documents: ids.map((id) => ({ documentId: id, name: names[Number(id)] ?? 'New.txt' })) }),
  )
  vi.spyOn(ApiService, 'createDocument').mockImplementation(async () => {
    changes.push('create document')
    return answer({ documentId: 9, name: 'New.txt' })
  })
  vi.spyOn(ApiService, 'createItem').mockImplementation(async (_area, _resource, mapping) => {
    changes.push('create mapping')
    // Keeps the new mapping, so that the reload after attaching finds document 9 too.
    mappings.push({ ...mapping, documentMappingId: 99 })
    return answer(mapping)
  })
  vi.spyOn(ApiService, 'deleteItem').mockImplementation(async (_area, resource, id) => {
    changes.push(`delete ${resource} ${id}`)
    // Goes by mapping id whatever the resource. Deleting attachment 9 therefore leaves the
    // mappings alone.
    mappings = mappings.filter(({ documentMappingId }) => documentMappingId !== id)
    return answer(null)
  })
})

/**
 * The Pinia must be active before the security store is used, and the permission set before
 * mounting. `waitFor` takes the place of the form that would hold back its save during an upload.
 */
async function open(props: { referencedEntityId?: number; shouldFetchAllDocuments?: boolean }, mayDelete = true) {
  setActivePinia(createPinia())
  if (mayDelete) useSecurity().setUserPermissions([{ name: 'Documents-Delete', permissionTypeId: 1 }])
  const waitFor = vi.fn()
  const list = mount(DocumentList, {
    props: { entityId: 5, ...props },
    global: { provide: { [formHostKey]: { refusedSaves: 0, waitFor } } },
  })
  await flushPromises()
  const press = async (selector: string) => {
    await list.get(selector).trigger('click')
    await flushPromises()
  }
  const add = async () => {
    // Emitting the event skips the file picker; the flush then covers the upload, the attaching
    // and the reload.
    list.getComponent(UploadArea).vm.$emit('add', new File([''], 'New.txt'))
    await flushPromises()
  }
  const shown = () => list.findAll('.name').map((name) => name.text())
  return { list, press, add, shown, waitFor }
}

it('says when a new document is not attached, and the next try only attaches it', async () => {
  const { list, press, add, shown, waitFor } = await open({ referencedEntityId: 7 })
  vi.mocked(ApiService.createItem).mockRejectedValueOnce({ status: 500 })
  await add()
  expect(toasts.map(({ text }) => text)).toEqual([expect.stringContaining('not attached to this record')])
  expect(list.text()).toContain('Not attached yet')

  await press('[aria-label="Attach New.txt"]')
  // The rejected call never reached the spy's usual code, so it left no entry. A single "create
  // document" proves that the retry did not upload again.
  expect(changes).toEqual(['create document', 'create mapping'])
  expect(list.text()).not.toContain('Not attached yet')
  expect(shown()).toEqual(['Tire.JPG', 'Bill.pdf', 'Page.pdf', 'New.txt'])
  // The record can be saved without it.
  expect(waitFor).not.toHaveBeenCalled()
})

it('asks to choose a file again whose answer got lost, and then makes room for the choice', async () => {
  const { press, add } = await open({ referencedEntityId: 7 })
  vi.mocked(ApiService.createDocument).mockRejectedValueOnce(new LostAnswer('Offline.'))
  await add()
  const text = 'New.txt has not been added. Choose it again.'
  expect(toasts).toMatchObject([{ text, reasons: ['Offline.'], stays: false }])
  await press('.upload-area')
  expect(toasts).toEqual([])
})

it('holds what is uploaded for a record that is not stored yet, until it is removed', async () => {
  const { list, press, add, shown, waitFor } = await open({ shouldFetchAllDocuments: false })
  await add()
  expect(changes).toEqual(['create document'])
  // Without a key the mapping carries 0 as its reference; whoever stores the record has to put in
  // the real one.
  expect(list.vm.documentMappings).toEqual([{ entityId: 5, referencedEntityId: 0, documentId: 9 }])
  await expect(waitFor.mock.calls[0][0]).resolves.toBeUndefined()

  await press('[aria-label="Delete New.txt"]')
  // The question comes up although document 9 has no mapping at all: "every mapping is our own"
  // also holds for an empty list.
  answerQuestion(true)
  await flushPromises()
  expect(changes).toEqual(['create document', 'delete attachment 9'])
  expect([list.vm.documentMappings, shown()]).toEqual([[], []])
})

it('lets people who may delete nothing take back what is only held here', async () => {
  const { list, press, add, shown } = await open({ shouldFetchAllDocuments: false }, false)
  await add()
  // A 500 keeps the document, which the check at the start of the second pass proves. A 403 is
  // passed over for a held document, so that pass empties the list.
  for (const status of [500, 403]) {
    vi.mocked(ApiService.deleteItem).mockRejectedValueOnce({ status })
    expect(shown()).toEqual(['New.txt'])
    await press('[aria-label="Delete New.txt"]')
    answerQuestion(true)
    await flushPromises()
  }
  expect([list.vm.documentMappings, shown()]).toEqual([[], []])
})

it('takes a document from this record only while another one has it, and asks before it is gone for good', async () => {
  // Document 1 now also belongs to record 8. Removing it from record 7 deletes just mapping 1,
  // with no question and no deletion of the attachment.
  mappings.push({ entityId: 5, referencedEntityId: 8, documentId: 1, documentMappingId: 50 })
  const { press, shown } = await open({ referencedEntityId: 7 })
  await press('[aria-label="Delete Tire.JPG"]')
  expect(changes).toEqual(['delete documentmappings 1'])

  await press('[aria-label="Delete Bill.pdf"]')
  // The question about Bill.pdf is still open, so this second removal is ignored and asks nothing.
  // After the refusal both documents remain.
  await press('[aria-label="Delete Page.pdf"]')
  expect(questions).toHaveLength(1)
  answerQuestion(false)
  await flushPromises()
  expect(shown()).toEqual(['Bill.pdf', 'Page.pdf'])

  // What has been done of it stays done: the next try does the rest.
  vi.mocked(ApiService.deleteItem).mockImplementationOnce(async () => {
    // The mapping goes, yet the call fails, so the document still shows. On the second attempt no
    // mapping is found, the question is asked again and only the attachment is left to delete,
    // which is why the log has no "delete documentmappings 2".
    mappings = mappings.filter(({ documentId }) => documentId !== 2)
    throw { status: 500 }
  })
  for (let attempt = 0; attempt < 2; attempt++) {
    await press('[aria-label="Delete Bill.pdf"]')
    answerQuestion(true)
    await flushPromises()
  }
  expect(changes).toEqual(['delete documentmappings 1', 'delete attachment 2'])
  expect(shown()).toEqual(['Page.pdf'])

  // Somebody else has removed it meanwhile.
  vi.mocked(ApiService.deleteItem).mockImplementation(async () => {
    mappings = []
    throw { status: 404 }
  })
  // Both deletions, of the mapping and of the attachment, get the 404. It counts as done, so the
  // document leaves the list without an error.
  await press('[aria-label="Delete Page.pdf"]')
  answerQuestion(true)
  await flushPromises()
  expect(shown()).toEqual([])
})

it('opens one file at a time, and no page that somebody has uploaded', async () => {
  vi.spyOn(ApiService, 'fetchDocument').mockImplementation(async (id) =>
    answer({ name: names[Number(id)], file: contents[Number(id)] }),
  )
  const opened = vi.spyOn(blobs, 'openBlob').mockResolvedValue(true)
  const saved = vi.spyOn(blobs, 'downloadBlob').mockResolvedValue()
  const { list } = await open({ referencedEntityId: 7 })
  // Skips Tire.JPG, which would show as a picture and reach neither spy.
  const [, bill, page] = list.findAll('.opener')
  await bill.trigger('click')
  // Nothing is flushed between the clicks, so Bill.pdf is still being opened and this one only
  // brings the warning.
  await page.trigger('click')
  expect(toasts.map(({ text }) => text)).toEqual(['Only one file may be downloaded at a time.'])
  await flushPromises()
  await page.trigger('click')
  await flushPromises()
  // The type of the content decides, not the name: Page.pdf holds HTML and is downloaded, while
  // the real PDF is opened. The name is the second argument of both functions.
  expect([opened, saved].map(({ mock }) => mock.calls.map(([, name]) => name))).toEqual([['Bill.pdf'], ['Page.pdf']])
})
