/*
 * Sets up vendors, their stores, the sites a store serves and the billing methods as kinds, gives
 * managers cards for the stores and served sites, and fills in sample records. The fill goes from
 * the top down: the key that comes back for a vendor goes into its stores, and the key of a store
 * into its contacts and served sites. Served sites are picked from the Site records that exist at
 * that moment, so sites have to be filled in before vendors.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, kind, type Kind, lookUp, managers, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { contactBlock, type Contacts, keepContacts } from '../people/contactInfo.ts'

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
  // Its mechanics come to the machine.
  'Pinecrest Hydraulics': { 'Pinecrest Field Service': { phones: ['(218) 555-0170'] } },
}
/** Has closed for good. */
const closed = 'Halvers Tire Downtown'
/** This vendor works for two sites, whose organizational units sort their costs in ways of their own. */
const servesTwo = 'Oakridge Truck Service'

/**
 * Each key becomes billingMethodName, which the kind is shown by, and each value the description.
 */
const billingMethods = {
  Invoice: 'Invoice, 30 days',
  Contract: 'Service contract',
  'Credit Card': 'Company credit card',
}

/**
 * Shared by stores and served sites. Vendor and BillingMethod are declared without it.
 */
const may: Kind['may'] = { create: ['manager'], update: ['manager'] }
/**
 * Both kinds that use this are filled by looking these names up, so renaming one here means
 * renaming it in fill, too.
 */
const dispositions = { Active: 'Active', Inactive: 'Inactive' }

export const vendors: Feature = {
  kinds: [
    kind('Vendor', 'procurement', 'vendors', { shownBy: ['name'] }),
    kind('VendorStore', 'procurement', 'vendorStores', {
      entityId: 35,
      shownBy: ['name'],
      dispositions,
      may,
      fields: {
        name: text('Name', { required: true, column: true }),
        vendorId: lookUp('Vendor', 'Vendor', { required: true, column: true }),
        dispositionId: disposition(),
      },
    }),
    kind('VendorStoreSite', 'procurement', 'vendorStoreSites', {
      title: 'Served Site',
      entityId: 36,
      isNeverTemplated: true,
      shownBy: ['site.name'],
      dispositions,
      may,
      fields: {
        vendorStoreId: lookUp('Vendor Store', 'VendorStore', { required: true }),
        siteId: lookUp('Site', 'Site', { required: true, column: true }),
        dispositionId: disposition(),
      },
    }),
    kind('BillingMethod', 'procurement', 'billingMethods', { shownBy: ['billingMethodName'] }),
  ],
  cards: [
    listCard({
      name: 'vendor-stores-list',
      title: 'Vendor Stores',
      for: managers,
      section: 'admin',
      icon: 'site',
      lists: 'VendorStore',
      orderBy: 'name',
    }),
    detailsCard({
      for: managers,
      shows: 'VendorStore',
      blocks: [contactBlock, { name: 'SiteGlSpecs', title: 'GL Specifications' }],
      related: [
        {
          lists: 'VendorStoreSite',
          title: 'Served Sites',
          by: 'vendorStoreId',
          rows: [['site.name', 'disposition.dispositionName']],
          orderBy: 'site.name',
        },
      ],
    }),
    detailsCard({ for: managers, shows: 'VendorStoreSite', title: 'Served Site' }),
  ],
  fill: (records) => {
    for (const [vendor, its] of Object.entries(stores)) {
      const { vendorId } = records.add('Vendor', { name: vendor, vendorName: vendor })
      for (const [name, contacts] of Object.entries(its)) {
        // Compared by the full name: 'Halvers Tire Downtown' becomes Inactive, the other stores
        // Active.
        const state = dispositionId(records, 'VendorStore', name === closed ? 'Inactive' : 'Active')
        const { vendorStoreId } = records.add('VendorStore', { name, vendorId, dispositionId: state })
        keepContacts(records, 'VendorStore', vendorStoreId, contacts)
        // Comes after the contacts are kept, so that a store without served sites still has its
        // phones and address.
        if (name !== servesTwo) continue
        // Looked up anew because served sites are a kind with dispositions of its own; the state
        // of the store belongs to VendorStore.
        const served = dispositionId(records, 'VendorStoreSite', 'Active')
        // This name is the site's and hides the store's. The pattern is tied to the start and
        // minds upper case: 'Harbor Yard' would match, 'Old Harbor' would not.
        for (const site of records.all('Site').filter(({ name }) => /^(Harbor|Airport)/.test(String(name)))) {
          records.add('VendorStoreSite', { vendorStoreId, siteId: site.siteId, dispositionId: served })
        }
      }
    }
    for (const [billingMethodName, description] of Object.entries(billingMethods)) {
      records.add('BillingMethod', { billingMethodName, description })
    }
  },
}
