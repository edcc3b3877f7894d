import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { type Contacts, keepContacts } from '../people/contactInfo.ts'

/** Who works for the fleet, with the stores of each and how to reach them. */
const stores: Record<string, Record<string, Contacts>> = {
  'Halvers Tire': {
    'Halvers Tire Lakeside': { phones: ['(218) 555-0150'], address: ['310 Lakeside Avenue', null, '55804'] },
    'Halvers Tire Downtown': { phones: [] },
  },
  'Oakridge Commercial Vehicles': {
    'Oakridge Truck Service': { phones: ['(218) 555-0160'], address: ['88 Industrial Park Drive', 'Dock 4', '55807'] },
    'Oakridge Body Shop': { phones: ['(218) 555-0161'], address: ['90 Industrial Park Drive', null, '55807'] },
  },
  // They come to the machine.
  'Pinecrest Hydraulics': { 'Pinecrest Field Service': { phones: ['(218) 555-0170'] } },
}
/** Has closed for good. */
const closed = 'Halvers Tire Downtown'

const billingMethods = {
  Invoice: 'Invoice, 30 days',
  Contract: 'Service contract',
  'Credit Card': 'Company credit card',
}

export const vendors: Feature = {
  kinds: [
    kind('Vendor', 'procurement', 'vendors', { shownBy: ['name'] }),
    kind('VendorStore', 'procurement', 'vendorStores', {
      entityId: 35,
      shownBy: ['name'],
      references: referTo('Vendor', 'Disposition'),
      dispositions: { Active: 'Active', Inactive: 'Inactive' },
    }),
    kind('BillingMethod', 'procurement', 'billingMethods', { shownBy: ['billingMethodName'] }),
  ],
  fill: (records) => {
    for (const [vendor, its] of Object.entries(stores)) {
      const { vendorId } = records.add('Vendor', { name: vendor, vendorName: vendor })
      for (const [name, contacts] of Object.entries(its)) {
        const state = dispositionId(records, 'VendorStore', name === closed ? 'Inactive' : 'Active')
        const { vendorStoreId } = records.add('VendorStore', { name, vendorId, dispositionId: state })
        keepContacts(records, 'VendorStore', vendorStoreId, contacts)
      }
    }
    for (const [billingMethodName, description] of Object.entries(billingMethods)) {
      records.add('BillingMethod', { billingMethodName, description })
    }
  },
}
