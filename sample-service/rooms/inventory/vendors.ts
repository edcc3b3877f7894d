import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'

/** Who works for the fleet, with the stores of each. */
const stores = {
  'Halvers Tire': ['Halvers Tire Lakeside', 'Halvers Tire Downtown'],
  'Oakridge Commercial Vehicles': ['Oakridge Truck Service', 'Oakridge Body Shop'],
  'Pinecrest Hydraulics': ['Pinecrest Field Service'],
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
    for (const [vendor, names] of Object.entries(stores)) {
      const { vendorId } = records.add('Vendor', { name: vendor })
      for (const name of names) {
        const state = dispositionId(records, 'VendorStore', name === closed ? 'Inactive' : 'Active')
        records.add('VendorStore', { name, vendorId, dispositionId: state })
      }
    }
    for (const [billingMethodName, description] of Object.entries(billingMethods)) {
      records.add('BillingMethod', { billingMethodName, description })
    }
  },
}
