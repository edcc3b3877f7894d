/*
 * Declares, purely as data, the form for reporting a problem on a work request. Four lookups say
 * which service and resource a dropdown reads, which field is its key and how an entry is worded.
 * The schema ties each lookup to the key property that it fills and settles which properties are
 * required or readonly. The shared fragments at the end are spread first in every property, so
 * whatever a property states after them wins.
 */
import type { InputResource, Schema } from '../../core/schema'

const asset: InputResource = {
  service: 'assets',
  resource: 'assets',
  value: 'assetId',
  text: 'primaryAssetIdentifier',
  labels: {
    selected: { fields: [{ field: 'primaryAssetIdentifier' }, { text: ' ' }, { field: 'secondaryAssetIdentifier' }] },
  },
}

/**
 * Spread into the fields of the complaint rows only, so the code and description are bold in the
 * open list but plain once selected.
 */
const bold = { style: 'font-weight: bold' }
const complaint: InputResource = {
  service: 'maintenance',
  resource: 'complaints',
  value: 'complaintId',
  labels: {
    selected: { fields: [{ field: 'code' }, { text: ' - ' }, { field: 'description' }] },
    rows: [{ columns: [{ field: 'code', ...bold }, { text: ' ' }, { field: 'description', ...bold }] }],
  },
  operation: { orderBy: [{ field: 'code', dir: 'asc' }] },
}

const priority: InputResource = {
  service: 'maintenance',
  resource: 'priorities',
  value: 'priorityId',
  text: 'priorityName',
}

const person: InputResource = {
  service: 'personnel',
  resource: 'personnel',
  value: 'personId',
  labels: { selected: { fields: [{ field: 'lastName' }, { text: ', ' }, { field: 'firstName' }] } },
}

/**
 * A property without this flag would not declare itself visible in the details; choice builds on
 * it, so a change here reaches all seven properties.
 */
const shown = { detailVisible: true }
const choice = { ...shown, inputType: 'InputDropDown' }

/** What whoever reports a problem can say of it. The rest of the work request is up to the workshop. */
export const problemSchema: Schema = {
  name: 'work-request',
  entity: 'WorkRequest',
  entityId: 'workRequestId',
  properties: {
    assetId: { ...choice, title: 'Asset', readonly: true, resource: asset },
    description: { ...shown, title: 'Description', inputType: 'InputString', required: true },
    complaintId: { ...choice, title: 'Request Reason', resource: complaint },
    priorityId: { ...choice, title: 'Priority', required: true, resource: priority },
    personId: { ...choice, title: 'Reported By', readonly: true, resource: person },
    workRequestName: { ...shown, title: 'Work Request ID', inputType: 'InputText' },
    timeReported: { ...shown, title: 'Date/Time Reported', inputType: 'InputDateTime' },
  },
}
