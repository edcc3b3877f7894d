/*
 * Tests reporting a problem with asset 18, from the template that fills in the request to storing
 * it with its custom fields and documents. The form and the list of documents are stubs, and the
 * service is mocked so that there is one template and one disposition. The request gets id 70 when
 * it is created, and what is stored afterwards has to refer to that id.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { LostAnswer } from '../../core/api/LostAnswer'
import { toasts } from '../../core/messages'
import type { Schema } from '../../core/schema'
import type { DataRecord } from '../../core/types'
import TemplateChoice from '../../screens/templates/TemplateChoice.vue'
import AddWorkRequest from './AddWorkRequest.vue'
import ProblemForm from './ProblemForm.vue'

const entity = {
  entityId: 159,
  entityName: 'Vantrel.WorkRequest',
  service: 'maintenance',
  resource: 'workrequests',
  friendlyName: 'Work Request',
  primaryKey: 'workRequestId',
}
const requested = { dispositionId: 4, dispositionName: 'Requested', statusId: 1, status: { statusId: 1, name: 'Open' } }
/**
 * The mock below reads this only when it is called, so a test can empty it after the setup.
 */
let dispositions: DataRecord[]
const fieldType = {
  fieldTypeId: 1,
  dataType: { dataTypeId: 1, dataTypeName: 'System.String', typeDescription: 'Plain Text' },
}
/**
 * A value as a template gives it: its own id is 0, since nothing has been stored for a request
 * yet.
 */
const onCall = {
  entityCustomFieldValueId: 0,
  customFieldId: 6,
  value: 'Night Shift',
  customField: { customFieldId: 6, customFieldName: 'On Call', fieldTypeId: 1, fieldType },
}

/**
 * The name is the same as that of the custom field above, which the template thereby demands.
 */
const editMetadata = [{ fieldName: 'On Call', custom: true, required: true, fieldType }]

/** In place of the form and the documents, which have tests of their own. */
const stubs = {
  ContentForm: {
    props: ['schema'],
    // Reports at once that the form is ready and valid, so that saving needs no real input. It
    // renders the titles of the schema, by which a test can tell what the form would ask for.
    setup({ schema }: { schema?: Schema }, { emit }: { emit: (event: string, valid?: boolean) => void }) {
      emit('form-ready')
      emit('set-valid', true)
      return () =>
        h(
          'p',
          Object.values(schema?.properties ?? {})
            .map(({ title }) => title)
            .join(),
        )
    },
  },
  DocumentList: {
    // The request has no id yet, so the mapping refers to 0 until it is stored.
    data: () => ({ documentMappings: [{ entityId: 159, referencedEntityId: 0, documentId: 9 }] }),
    render: () => null,
  },
}

beforeEach(() => {
  toasts.length = 0
  dispositions = [{ entity, disposition: requested }]
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async () => answer([entity]))
  // Two kinds of lists are asked for through the same method, so the resource decides. The
  // templates also need the header with their total count; it says 1, in keeping with the single
  // template.
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource) =>
    resource === 'templates'
      ? { ...answer([{ templateId: 3, templateName: 'Defect' }]), headers: { 'vantrel-total-count': '1' } }
      : answer(dispositions),
  )
  vi.spyOn(ApiService, 'fetchEntityTemplate').mockImplementation(async () =>
    answer({ workRequestId: 0, templateId: 3, customFieldContent: [onCall], editMetadata }),
  )
})

/**
 * Each call has a Pinia of its own, so that nothing an earlier one has loaded is still there. The
 * first test depends on that when it opens the screen twice.
 */
async function open() {
  setActivePinia(createPinia())
  const problem = mount(AddWorkRequest, {
    props: { item: {}, referencedEntityId: 18 },
    global: { stubs },
  })
  await flushPromises()
  return problem
}

it('fills in what it knows, and asks for the only template once that has failed', async () => {
  const problem = await open()
  // The template gives its id, the referenced entity becomes the asset, and the disposition is the
  // one named "Requested".
  expect(problem.getComponent(ProblemForm).props('request')).toMatchObject({
    templateId: 3,
    assetId: 18,
    dispositionId: 4,
    timeReported: expect.any(Date),
  })

  // Without dispositions the request can't be filled in. The choice of a template then appears,
  // though there is only one.
  dispositions = []
  const other = await open()
  expect(toasts.map(({ text }) => text)).toEqual(['Error retrieving default values for Work Request.'])
  expect(other.findComponent(TemplateChoice).exists()).toBe(true)
})

it('stores what the template has laid down, and attaches the documents, also when the person leaves while the request is being created', async () => {
  // Will resolve the creation, so that the test can unmount the screen first.
  let create = () => {}
  vi.spyOn(ApiService, 'createItem').mockImplementation(
    () => new Promise((resolve) => (create = () => resolve(answer({ workRequestId: 70 })))),
  )
  const attach = vi.spyOn(ApiService, 'createCollection').mockResolvedValue(answer([]))
  const storeValues = vi.spyOn(ApiService, 'post').mockResolvedValue(answer([]))
  const problem = await open()
  await problem.get('.command-link.main').trigger('click')
  await flushPromises()
  problem.unmount()
  create()
  await flushPromises()
  // The id of the new request has to arrive in both places, the address and the value itself.
  expect(storeValues.mock.calls).toEqual([
    [
      '/entities/entitycustomfieldvalues/updatelist?templateId=3&referencedEntityId=70',
      [expect.objectContaining({ customFieldId: 6, value: 'Night Shift', referencedEntityId: 70 })],
    ],
  ])
  // The mapping that referred to 0 now refers to 70.
  expect(attach.mock.calls).toEqual([
    ['entities', 'documentmappings', [{ entityId: 159, referencedEntityId: 70, documentId: 9 }]],
  ])
})

it('asks for what the template demands, and attaches the documents once, whatever becomes of that', async () => {
  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({ workRequestId: 70 }))
  const attach = vi.spyOn(ApiService, 'createCollection').mockResolvedValue(answer([]))
  // The request is created, but the answer to storing its custom fields is lost. The documents
  // have to be attached in spite of that.
  vi.spyOn(ApiService, 'post').mockRejectedValue(new LostAnswer('Offline.'))
  const problem = await open()
  expect(problem.text()).toContain('On Call')
  const save = async () => {
    await problem.get('.command-link.main').trigger('click')
    await flushPromises()
  }
  await save()
  // Saving again must not attach the same documents a second time.
  await save()
  expect(attach).toHaveBeenCalledTimes(1)
  expect(toasts).toMatchObject([{ reasons: [expect.stringContaining('look there')] }])
})
