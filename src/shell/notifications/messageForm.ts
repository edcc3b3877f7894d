/*
 * Describes the form for a new message in two parts: a schema with the inputs, and the demands on
 * each field. Both have to be given the same answer to whether the person may choose a recipient,
 * since each decides on its own whether that field is visible.
 */
import { equals } from '../../core/api/query'
import { constants } from '../../core/constants'
import type { EditMetadataEntry, InputResource, Schema } from '../../core/schema'

/**
 * Offers only people whose status is Active, by last name, and shows them as "Reyes, Dana". The
 * site is expanded because the second line of each row reads its name.
 */
const activePeople: InputResource = {
  service: 'personnel',
  resource: 'personnel',
  value: 'personId',
  labels: {
    selected: { fields: [{ field: 'lastName' }, { text: ', ' }, { field: 'firstName' }] },
    rows: [
      {
        columns: [
          { field: 'lastName', style: 'font-size: 1.1em' },
          { text: ', ' },
          { field: 'firstName', style: 'font-size: 1.1em' },
        ],
      },
      { columns: [{ field: 'site.name', style: 'font-size: 0.9em' }] },
    ],
  },
  operation: {
    filter: { logic: 'and', filters: [equals('disposition.status.name', 'Active')] },
    expands: [{ name: 'Site' }],
    orderBy: [{ field: 'lastName', dir: 'asc' }],
  },
}

export const messageSchema = (choosesRecipient: boolean): Schema => ({
  name: 'new-message',
  entityId: 'notificationRecipientId',
  properties: {
    personId: {
      title: 'Recipient',
      inputType: 'InputDropDown',
      detailVisible: choosesRecipient,
      resource: activePeople,
    },
    title: { title: 'Subject', inputType: 'InputText', detailVisible: true },
    message: { title: 'Message', inputType: 'InputString', detailVisible: true },
  },
})

// By its name: the list of data types may be longer in coming than this form.
const text = { dataTypeId: 0, dataTypeName: constants.DataTypes.DataTypeNames.STRING, typeDescription: '' }

/**
 * A recipient given beforehand can't be changed. The field stays required even while it is hidden.
 */
export function messageDemands(choosesRecipient: boolean, isRecipientGiven: boolean): EditMetadataEntry[] {
  const demand = { required: true, fieldType: { dataTypeId: text.dataTypeId, dataType: text } }
  return [
    { ...demand, fieldName: 'Title', visible: true },
    { ...demand, fieldName: 'Message', visible: true },
    { ...demand, fieldName: 'PersonId', visible: choosesRecipient, readonly: isRecipientGiven },
  ]
}
