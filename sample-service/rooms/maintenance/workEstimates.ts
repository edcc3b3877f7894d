/*
 * Describes work estimates, and the mappings that tie them to work requests, purely as data: there
 * are no actions here. An estimate does not hold its requests. Each link is a
 * WorkRequestWorkEstimateMapping record, and the details card finds the requests by following
 * those mappings back to the estimate. The order made from an estimate is kept in its workOrderId,
 * which is read-only in the form.
 */
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { disposition, hasStatus, kind, lookUp, managers, money, notes, referTo, text } from '../../definitions/kind.ts'
import { estimateRows } from './estimatesOf.ts'
import { numbered, requestRows } from './workRequests.ts'

/**
 * The numbered property sets the prefix and the number to count on from, while the imported
 * numbered that is spread into the field brings just the placeholder. Of the dispositions,
 * 'Evaluating' alone is open, so the Open query leaves out an estimate once it is approved or not
 * approved.
 */
export const workEstimates: Feature = {
  kinds: [
    kind('WorkEstimate', 'maintenance', 'workEstimates', {
      entityId: 166,
      shownBy: ['workEstimateIdentifier'],
      numbered: { field: 'workEstimateIdentifier', prefix: 'WE-', after: 300 },
      queries: { Open: [hasStatus('Open')] },
      dispositions: { Evaluating: 'Open', Approved: 'Closed', 'Not Approved': 'Closed' },
      may: { create: ['manager'], update: ['manager'] },
      fields: {
        workEstimateIdentifier: text('Work Estimate', { readonly: true, column: true, ...numbered }),
        description: notes('Description', { required: true, column: true }),
        dispositionId: disposition(),
        assetId: lookUp('Asset', 'Asset', { required: true, column: true, opens: 'asset-details' }),
        estimatedCost: money('Estimated Cost', { column: true }),
        workOrderId: lookUp('Work Order', 'WorkOrder', { readonly: true, column: true, opens: 'work-order-details' }),
      },
    }),
    // Screens announce a new one to each other.
    kind('WorkRequestWorkEstimateMapping', 'maintenance', 'workRequestWorkEstimateMappings', {
      entityId: 305,
      references: referTo('WorkRequest', 'WorkEstimate'),
      may: { create: ['manager'], delete: ['manager'] },
    }),
  ],
  cards: [
    listCard({
      name: 'work-estimates-list',
      title: 'Work Estimates',
      for: managers,
      icon: 'work_estimate',
      lists: 'WorkEstimate',
      rows: estimateRows,
      orderBy: 'workEstimateId',
      dir: 'desc',
    }),
    detailsCard({
      for: managers,
      shows: 'WorkEstimate',
      related: [
        {
          lists: 'WorkRequest',
          by: 'workRequestWorkEstimateMappings.workEstimateId',
          rows: requestRows,
          orderBy: 'timeReported',
        },
      ],
      commands: [{ name: 'CreateWorkOrderFromWorkEstimate' }],
      more: { specificationsView: 'WorkEstimateSpecifications', refreshes: ['WorkOrder'] },
    }),
  ],
}
