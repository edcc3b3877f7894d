import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { workshop } from '../../definitions/kind.ts'

/** A work order as it is printed: to be read as a whole, so nothing waits until it is scrolled to. */
export const workOrderReport: Feature = {
  cards: [
    listCard({
      name: 'work-order-reports-list',
      title: 'Work Order Reports',
      for: workshop,
      icon: 'work_order',
      lists: 'WorkOrder',
      details: 'work-order-report',
      canAdd: false,
      rows: [['workOrderIdentifier'], ['asset.primaryAssetIdentifier', 'asset.name'], ['workOrderType.name']],
      orderBy: 'dateTimeCreated',
      dir: 'desc',
    }),
    detailsCard({
      name: 'work-order-report',
      title: 'Work Order Report',
      for: workshop,
      shows: 'WorkOrder',
      fields: ['assetId', 'workOrderTypeId', 'notes'],
      first: [{ name: 'WorkOrderReportHeader', title: 'Work Order', showTitle: false }],
      blocks: [{ name: 'PartsAndLabor', title: 'Parts and Labor', lazyLoad: false }],
      expands: [
        'Disposition.Status',
        'Site.OrganizationalUnit',
        'VendorStore.Vendor',
        'BillingMethod',
        'PurchaseOrder.Disposition',
        'PurchaseOrder.OpenedByPerson',
      ],
      more: { readonly: true },
    }),
  ],
}
