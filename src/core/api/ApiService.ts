/*
 * Builds the address and body of each REST call and hands them to ApiHttpClient. Ids pass through
 * `segment`, operations through `toQueryString`, and records to be stored through `prepareItem` or
 * `prepareCollection`. Reads through `getList` reject an answer that is no list, while those
 * through plain `get` take any shape. The groups of functions are spread into one object at the
 * end, where a later group would win over an earlier one with the same name. Some functions write
 * into the caller's operation, so a caller that shares one must copy it first.
 */
import type { DataRecord, DataValue, Entity, QueryOperation, Setting, SettingType } from '../types'
import { isRecord } from '../values'
import { ApiHttpClient, type ApiOptions } from './ApiHttpClient'
import { getGroups, getList, type TotalsQuery } from './getList'
import { keptReads } from './keptReads'
import { addFilters, allOf, equals } from './query'
import { operationPart, toQueryString, type Operation } from './queryString'
import { prepareCollection, prepareItem } from './requestBody'

type Id = number | string
type Query = Operation | null

/**
 * Taken out of the object, these run without it as `this`. `delete` is a reserved word and needs
 * another name here. Inside this module `get` means the client's own, not the one in `plainCalls`
 * that adds an operation.
 */
const { get, post, put, delete: remove } = ApiHttpClient

/** Ids and names may come from an address: each stays one segment of the path, and none leads up from it. */
export function segment(value: Id) {
  // Encoding leaves dots as they are, and a URL resolves ".." to the parent path, so a value of
  // nothing but dots must be refused. "a/b" passes and becomes "a%2Fb". The error is thrown at
  // once, before a request is sent.
  if (/^\.+$/.test(String(value))) throw new Error(`There is no record "${value}".`)
  return encodeURIComponent(value)
}

/**
 * Stands outside the groups because several of them use it, also under other names.
 */
const fetchItemList = <Data = DataValue>(area: string, resource: string, query?: Query) =>
  getList<Data>(`/${area}/${resource}`, query)

/** Some services answer with an empty list what they don't find. On a screen it would pass for a new record. */
async function getRecord<Data>(address: string) {
  // Only an empty list is refused. Any other answer goes on to the caller as it came, even a list
  // with entries.
  const answer = await get<Data>(address)
  if (Array.isArray(answer.data) && !answer.data.length) throw new Error('The service has answered without the record.')
  return answer
}

/** Records: an area and a resource name the kind, as "maintenance" and "workorders". */
const records = {
  fetchItemList,
  /** For a query with totals over all of its groups, whose answer is more than a list. */
  fetchItemGroups: (area: string, resource: string, query: TotalsQuery) => getGroups(`/${area}/${resource}`, query),
  // The action may bring a query of its own: "c?d=1" is followed by "&operation=…", a plain "c" by
  // "?operation=…". The answer need not be a list.
  fetchItemListAction: <Data = DataValue>(area: string, resource: string, action: string, query?: Query) =>
    get<Data>(`/${area}/${resource}/${action}${toQueryString(query, action.includes('?') ? '&' : '?')}`),

  fetchItem: <Data = DataValue>(area: string, resource: string, id: Id, query?: Query) =>
    getRecord<Data>(`/${area}/${resource}/${segment(id)}${toQueryString(query)}`),
  /** With its `editMetadata`, as the two blank records below. */
  fetchEditItem: <Data = DataValue>(area: string, resource: string, id: Id, query?: Query) =>
    getRecord<Data>(`/${area}/${resource}/${segment(id)}/edit${toQueryString(query)}`),
  fetchNewItem: <Data = DataValue>(area: string, resource: string) => getRecord<Data>(`/${area}/${resource}/add`),
  fetchEntityTemplate: <Data = DataValue>(area: string, resource: string, templateId: Id) =>
    getRecord<Data>(`/${area}/${resource}/default/${segment(templateId)}`),

  // `prepareItem` leaves the caller's item alone, so a form can go on showing it while the request
  // runs.
  createItem: <Data = DataValue>(area: string, resource: string, item: DataRecord, query?: Query) =>
    post<Data>(`/${area}/${resource}/create${toQueryString(query)}`, prepareItem(item)),
  createItemResource: <Data = DataValue>(
    area: string,
    resource: string,
    action: string,
    item: DataRecord,
    query?: Query,
  ) => post<Data>(`/${area}/${resource}/${action}${toQueryString(query)}`, prepareItem(item)),

  updateItem: <Data = DataValue>(area: string, resource: string, id: Id, item: DataRecord, query?: Query) =>
    put<Data>(`/${area}/${resource}/${segment(id)}/update${toQueryString(query)}`, prepareItem(item)),
  // Sends its body as a prepared record, with POST although it changes an existing one.
  // `putItemAction` and `postItemAction` send theirs unprepared.
  updateItemResource: <Data = DataValue>(
    area: string,
    resource: string,
    id: Id,
    action: string,
    item: DataRecord,
    query?: Query,
  ) => post<Data>(`/${area}/${resource}/${segment(id)}/${action}${toQueryString(query)}`, prepareItem(item)),

  deleteItem: <Data = DataValue>(area: string, resource: string, id: Id) =>
    remove<Data>(`/${area}/${resource}/${segment(id)}/delete`),

  fetchItemAction: <Data = DataValue>(area: string, resource: string, id: Id, action: string, query?: Query) =>
    get<Data>(`/${area}/${resource}/${segment(id)}/${action}${toQueryString(query)}`),
  // The body may be anything or missing; nested records in it are not replaced by their ids here.
  putItemAction: <Data = DataValue>(area: string, resource: string, id: Id, action: string, body?: unknown) =>
    put<Data>(`/${area}/${resource}/${segment(id)}/${action}`, body),

  // One request carries all items, each prepared as a single record would be.
  createCollection: <Data = DataValue>(area: string, resource: string, items: DataRecord[], query?: Query) =>
    post<Data>(`/${area}/${resource}/createcollection${toQueryString(query)}`, prepareCollection(items)),
  updateCollection: <Data = DataValue>(area: string, resource: string, items: DataRecord[], query?: Query) =>
    post<Data>(`/${area}/${resource}/updatecollection${toQueryString(query)}`, prepareCollection(items)),

  applyTemplateValue: <Data = DataValue>(area: string, resource: string, body: unknown) =>
    post<Data>(`/${area}/${resource}/applytemplatevalue`, body),
}

/**
 * `currentMonth` outweighs `currentYear`, so setting both means the month.
 */
interface Periods {
  currentYear?: boolean
  currentMonth?: boolean
}

/**
 * The month comes with its year, for a month of 1 alone would match every January. In January 2025
 * the conditions are year 2025 and month 1; `getMonth` counts from 0, hence the added 1. The date
 * is that of the device's own time zone.
 */
function conditionsFor({ currentYear, currentMonth }: Periods) {
  const today = new Date()
  const year = equals('year', today.getFullYear())
  const month = equals('month', today.getMonth() + 1)
  if (currentMonth) return [year, month]
  return currentYear ? [year] : []
}

const analytics = {
  fetchItemAnalyticsHistorical: fetchItemList,

  /**
   * Figures of the current month or year. The conditions go into the caller's own operation, where they replace
   * those of an earlier call.
   */
  fetchItemAnalyticsCurrent<Data = DataValue>(
    name: string,
    operation: QueryOperation | null = {},
    periods: Periods = { currentYear: true, currentMonth: true },
  ) {
    // Must come before the list is read, as the operation is encoded there. A missing operation
    // becomes a new object and gets the conditions; null stays without them, and the figures are
    // then not narrowed.
    if (operation) addFilters(operation, conditionsFor(periods))
    return getList<Data>(`/analytics/${name}`, operation)
  },
}

/** For paths that callers build themselves. */
const plainCalls = {
  getList,
  /** Sends an operation even when it is empty; a text is one that is already encoded. */
  get<Data = DataValue>(path: string, operation: object | string | null = {}, options?: ApiOptions) {
    // Leaving the operation out and passing null differ: the first takes the default and sends an
    // empty operation, the second sends none.
    if (!operation) return get<Data>(path, options)
    const part = typeof operation === 'string' ? `operation=${operation}` : operationPart(operation)
    return get<Data>(path + (path.includes('?') ? '&' : '?') + part, options)
  },
  // A missing body is sent as an empty object, unlike the client's own `post` that the other
  // groups call.
  post: <Data = DataValue>(path: string, body: unknown = {}, options?: ApiOptions) => post<Data>(path, body, options),
  put,
  delete: <Data = DataValue>(path: string) => remove<Data>(path),

  getBaseUrl: ApiHttpClient.getBaseUrl,
  setBaseUrl: ApiHttpClient.setBaseUrl,
}

const definitions = {
  // The name is encoded after the fixed "view-", so a slash in it can't start another segment.
  fetchView: <Data = DataValue>(name: string) => get<Data>(`/uimanagement/cards/view-${segment(name)}`),
  fetchNavigation: <Data = DataValue>() => getList<Data>('/uimanagement/navigation'),
  fetchNavigationPermissions: <Data = DataValue>() => getList<Data>('/uimanagement/navigationpermissions'),

  /** By its resource, or by another field. Screens use the entities store, which keeps it for a day. */
  async fetchEntity(key: string | Partial<Entity>) {
    // Only the first field of the key counts; further ones are ignored. A key without fields makes
    // the promise reject, as there is no entry to take apart.
    const [[field, value]] = Object.entries(typeof key === 'string' ? { resource: key } : key)
    const answer = await fetchItemList<Entity[]>('entities', 'entities', { filter: allOf(equals(field, value)) })
    // An empty list passes this check, so callers must expect to find no entity. One entry without
    // an `entityId` fails the whole answer.
    const isRight = answer.data.every((entity) => isRecord(entity) && Boolean(entity.entityId))
    if (!isRight) throw new Error('The service did not answer with a kind of record.')
    return answer
  },
  // The condition picks the properties of one entity, and `expands` asks for the field type with
  // its data type along with them.
  fetchEntityProperties: <Data = DataValue>(entityId: number) =>
    fetchItemList<Data>('entities', 'entityproperties', {
      filter: allOf(equals('entityId', entityId)),
      expands: [{ name: 'FieldType.DataType' }],
    }),
}

const settingsAndPeople = {
  fetchSettings: () => getList<Setting[]>('/settings/settings/summary'),
  fetchSettingTypes: () => getList<SettingType[]>('/settings/settingtypes'),
  // A missing or null id is written as an empty parameter, not left out. An id of 0 is kept, since
  // `??` replaces only null and undefined.
  getApplicableSetting: <Data = DataValue>(key: string, siteId?: Id | null, ouId?: Id | null) =>
    get<Data>(`/settings/settings/GetApplicable?key=${key}&siteId=${siteId ?? ''}&ouId=${ouId ?? ''}`),

  fetchPersonnelList: <Data = DataValue>() => getList<Data>('/personnel/personnel'),
}

const documents = {
  // Repeats the parameter for each id: 4 and 9 give "?documentIds=4&documentIds=9". Without ids
  // there is no query, but the request is still sent.
  fetchEntityDocuments: <Data = DataValue>(ids: Id[]) =>
    get<Data>(
      '/documents/attachment/GetDocuments' +
        ids.map((id, position) => `${position ? '&' : '?'}documentIds=${segment(id)}`).join(''),
    ),
  // The address already has a query with the encoded path "/", so the operation must follow with
  // "&".
  fetchProviderDocuments: <Data = DataValue>(provider: string, query?: Query) =>
    get<Data>(`/documents/attachment/${segment(provider)}?path=%2F${toQueryString(query, '&')}`),
  /** Its `file` holds the content as a data URL. */
  fetchDocument: <Data = DataValue>(id: Id) => get<Data>(`/documents/attachment/${segment(id)}`),
  createDocument: <Data = DataValue>(document: unknown) => post<Data>('/documents/attachment/create', document),
}

const work = {
  clockInIndirectLabor: <Data = DataValue>(laborActivityId: Id) =>
    post<Data>(`/Personnel/TimeManagers/ClockIn/IndirectLabor/${segment(laborActivityId)}`),
  clockInTask: <Data = DataValue>(taskId: Id) => post<Data>(`/Personnel/TimeManagers/ClockIn/Task/${segment(taskId)}`),
  // Carries neither an id nor a body, so the request itself doesn't say which task is meant.
  clockOutTask: <Data = DataValue>() => put<Data>('/Personnel/TimeManagers/ClockOut/Task'),
  clockOut: <Data = DataValue>() => put<Data>('/Personnel/TimeManagers/ClockOut'),
  changePhysicalMeter: <Data = DataValue>(change: unknown) =>
    post<Data>('/assets/physicalmeters/changephysicalmeter', change),
}

/** For others, as all of `src/offered/`. */
const offered = {
  fetchItemListAdvanced: fetchItemList,
  // The action is put in as it is and may hold a query, as "retire?why=old". The body is not
  // prepared.
  postItemAction: <Data = DataValue>(area: string, resource: string, id: Id, action: string, body?: unknown) =>
    post<Data>(`/${area}/${resource}/${segment(id)}/${action}`, body),
  // A POST, as the records to delete travel in the body, prepared like those to be stored.
  deleteCollection: <Data = DataValue>(area: string, resource: string, items: DataRecord[], query?: Query) =>
    post<Data>(`/${area}/${resource}/deletecollection${toQueryString(query)}`, prepareCollection(items)),
  fetchEntityAdvanced: definitions.fetchEntity,
  // Goes through `records.fetchItem`, so an empty list as the answer is an error here too.
  fetchFieldType: <Data = DataValue>(id: number) =>
    records.fetchItem<Data>('entities', 'fieldtypes', id, { expands: [{ name: 'DataType' }] }),
  /** Replaces the filter of the caller's operation. */
  fetchHiddenFields<Data = DataValue>(templateId: number, operation: QueryOperation = {}) {
    // Written into the object that was passed in: conditions it had before are lost, whereas
    // `fetchItemAnalyticsCurrent` keeps the caller's own.
    operation.filter = { filters: [{ field: 'templateId', operator: 'eq', value: templateId }] }
    return fetchItemList<Data>('entities', 'hiddenfields', operation)
  },
  fetchCards: <Data = DataValue>() => get<Data>('/uimanagement/cards'),
  fetchDashboards: <Data = DataValue>() => get<Data>('/uimanagement/dashboards'),
  fetchDashboardCards: <Data = DataValue>(id: Id) => get<Data>(`/uimanagement/dashboards/${segment(id)}/cards`),
  fetchNotifications: <Data = DataValue>() => get<Data>('/notifications/notifications'),
  // `segment` serves for a query value too, since it encodes "&" and "=" as well.
  fetchSecurityGroups: <Data = DataValue>(personId: Id) =>
    get<Data>(`/security/securitygroups/getall?personId=${segment(personId)}`),
  fetchSecurityGroupAssignments: <Data = DataValue>(personId: Id) =>
    get<Data>(`/security/groupassignments/getbyperson?personId=${segment(personId)}`),
  updateSecurityGroupAssigments: <Data = DataValue>(body: unknown, personId: Id) =>
    put<Data>(`/security/groupassignments/updateforperson?personId=${segment(personId)}`, body),
  updateDocument: <Data = DataValue>(id: Id, document: unknown) =>
    put<Data>(`/documents/attachment/update/${segment(id)}`, document),
}

/** The one gateway to the service's REST API. Shows no messages: callers report what it rejects with. */
export const ApiService = {
  ...plainCalls,
  ...records,
  ...analytics,
  ...keptReads,
  ...definitions,
  ...settingsAndPeople,
  ...documents,
  ...work,
  ...offered,
}
