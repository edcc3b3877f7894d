/*
 * Mounts the printed purchase order over a small fake service and compares its texts and its rows.
 * The order decides whose address is looked up: the site comes from its storeroom or its work
 * order, the vendor from `vendorStoreId`, and both are found in `contacts` by id. The lines come
 * in pages, so the report has to read on until it has them all. `open` sets the order and the
 * settings before it mounts, as the report loads on mounting.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../../core/api/answer.fixture'
import { ApiService } from '../../../core/api/ApiService'
import { constants } from '../../../core/constants'
import { useSettings } from '../../../core/stores/settings'
import type { DataRecord } from '../../../core/types'
import PurchaseOrderReport from './PurchaseOrderReport.vue'

const ofSite = (siteId: number, organizationalUnitName: string) => ({
  site: { siteId, organizationalUnit: { organizationalUnitName } },
})
const partsOrder = {
  purchaseOrderId: 7,
  purchaseOrderIdentifier: 'PO-7',
  purchaseOrderDate: '2024-01-05',
  purchaseType: { purchaseTypeName: 'Parts' },
  vendorStoreId: 5,
  vendorStore: { name: 'Tire House' },
  partStore: ofSite(3, 'North County'),
  openedByPerson: { firstName: 'Maya', lastName: 'Okafor' },
}
/**
 * Without a storeroom the site has to come from the work order, which is site 4 and not 3.
 */
const servicesOrder = {
  ...partsOrder,
  purchaseType: { purchaseTypeName: 'Services' },
  partStore: null,
  workOrder: ofSite(4, 'South County'),
  billingMethod: { billingMethodName: 'Invoice' },
  notes: 'Call first.',
}
const facts = ['PO ID: PO-7', 'PO Date: Jan 5, 2024', 'Opened By: Okafor, Maya']

/**
 * The value of an address is JSON text, that of a phone number is plain.
 */
const contact = (contactInfoTypeName: string, value: string) => ({
  value,
  contactInfoSubType: { contactInfoType: { contactInfoTypeName } },
})
/** By the record that they belong to. */
const contacts: Record<number, object[]> = {
  3: [contact('Phone', '555-1'), contact('Phone', '555-2'), contact('Address', '{"address1":"1 Yard","city":"Lake"}')],
  4: [contact('Address', '{"address2":"Gate 2","regionId":6,"postalCode":"55802"}')],
  5: [contact('Phone', '555-3'), contact('Address', '{"city":"Lake","regionId":6}')],
}
/**
 * Sixty parts make a report that stops after a shorter first page show too few rows.
 */
const lines: Record<string, object[]> = {
  purchaseorderitems: Array.from({ length: 60 }, (_, index) => ({ name: `Part ${index + 1}` })),
  workrequests: [{ name: 'Align the wheels' }],
}
const properties = { name: { title: 'Name', listVisible: true } }
/**
 * Has the shape of a relationship block in a details view; the resource in its schema picks the
 * entry of `lines`.
 */
const block = (title: string, resource: string) => {
  const schema = { name: resource, service: 'procurement', resource, properties }
  return { name: 'relationship', title, relationship: { foreignKey: 'orderId', defaults: { operation: {} }, schema } }
}
const view = { views: [block('Parts', 'purchaseorderitems'), block('Work Requests', 'workrequests')] }

beforeEach(() => {
  setActivePinia(createPinia())
  localStorage.clear()
  // Echoes the criteria as the entity found, so that any resource is known. `Object` keeps the
  // spread valid for a key that is no object.
  vi.spyOn(ApiService, 'fetchEntity').mockImplementation(async (criteria) =>
    answer([{ entityId: 1, ...Object(criteria) }]),
  )
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_area, resource, query) => {
    // The round trip through JSON leaves the plain data of the query, so its filter can be read by
    // position.
    const { page, amount, filter } = JSON.parse(JSON.stringify(query))
    // Relies on the record's id being the second filter; in another order no contacts would be
    // found.
    if (resource === 'contactinfos') return answer(contacts[filter.filters[1].value])
    // Pages count from 1: with an amount of 25, page 2 gives the rows from index 25 up to 50.
    const data = lines[resource].slice((page - 1) * amount, page * amount)
    // The header tells the full count, not that of the page.
    return { data, status: 200, headers: { 'vantrel-total-count': String(lines[resource].length) } }
  })
})

async function open(order: DataRecord, nameSetting?: string) {
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_area, resource) =>
    answer(resource === 'regions' ? { regionName: 'Minnesota', country: { countryName: 'United States' } } : order),
  )
  const { Customer, Procurement } = constants
  const values = {
    [Customer.COMPANY_NAME]: 'County Fleet',
    [Procurement.REPORT_NAME_IS_ORGANIZATIONAL_UNIT_NAME]: nameSetting,
  }
  // A setting without a value is left out altogether, as if nobody had ever made it.
  useSettings().items = Object.entries(values).flatMap(([key, value]) =>
    value ? { settingId: 1, key, value, settingTypeId: 1 } : [],
  )
  const report = mount(PurchaseOrderReport, { props: { view, parameters: { contentId: 7 } } })
  await flushPromises()
  return report
}

// The first order has no name setting, so the buyer is the company; with `TRUE` it is the
// organizational unit of the site. Site 3 has two phone numbers and the first is printed. Site 4
// has no city, which leaves `Minnesota 55802` on its line.
it.each([
  ['parts', partsOrder, undefined, ['County Fleet', '1 Yard', 'Lake', '555-1'], ['Billing Method: N/A'], 60],
  [
    'services',
    servicesOrder,
    'TRUE',
    ['South County', 'Gate 2', 'Minnesota 55802'],
    ['Billing Method: Invoice', 'Call first.'],
    1,
  ],
])('prints every line of an order for %s, with both addresses', async (_, order, setting, buyer, more, count) => {
  const report = await open(order, setting)
  const vendor = ['Vendor', 'Lake, Minnesota', '555-3']
  // The texts come in the order of the page, so the comparison also fixes the sequence of buyer,
  // vendor and facts.
  const texts = report.findAll('h2, h3, .line-item, .notes').map((line) => line.text())
  expect(texts).toEqual([...buyer, ...vendor, ...facts, ...more])
  expect(report.findAll('tbody tr')).toHaveLength(count)
})

it('never leaves an address out in silence', async () => {
  // Fails once, so that the click on the button finds a working service and the address appears.
  vi.mocked(ApiService.fetchEntity).mockRejectedValueOnce(new Error('Offline'))
  const report = await open(partsOrder)
  expect(report.text()).toContain('The address could not be loaded.')
  await report.get('button').trigger('click')
  await flushPromises()
  expect(report.text()).toContain('1 Yard')
})
