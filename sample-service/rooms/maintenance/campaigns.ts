/*
 * Keeps campaigns, each a piece of work planned for many assets, with the action that chooses
 * those assets by a query. A request goes through chooseForCampaign, which finds the campaign,
 * checks how far it has come and leaves the choosing to chooseAssets. The fill takes a shorter
 * way: it filters the assets itself and hands them to replaceAssets. It reads the Asset records,
 * so those have to be there first.
 */
import { type Call, parameter } from '../../call.ts'
import { daysAgo } from '../../daysAgo.ts'
import { detailsCard, listCard } from '../../definitions/card.ts'
import type { Feature } from '../../definitions/feature.ts'
import { day, disposition, kind, lookUp, managers, notes, referTo, text } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import { existing } from '../../editing.ts'
import { Refusal } from '../../http.ts'
import type { Records } from '../../records.ts'
import { assetsBlock, chooseAssets, replaceAssets } from '../assets/chosenAssets.ts'
import { standsAt } from './completion.ts'
import { numbered } from './workRequests.ts'

/**
 * The state is checked before anything is chosen, so a refused call leaves the assets as they
 * were.
 */
const chooseForCampaign = (call: Call) => {
  const campaign = existing('Campaign', parameter(call, 'campaignId'), call)
  // Goes by the name of the state, because 'Submitted' counts as 'Open' as well and could not be
  // told apart by that.
  if (!['Preparing', 'Not Submitted'].some((name) => standsAt(campaign, name, call))) {
    throw new Refusal(400, 'The assets of a submitted campaign can not be changed.')
  }
  return chooseAssets('Campaign', campaign, call)
}

/**
 * Written with capital keys, as is the whole operation that fill stores as JSON.
 */
const isMadeBy = (make: string) => ({ Field: 'manufacturerName', Operator: 'eq', Value: make })

/** What each is about, how far it has come, and whose assets it has. */
const first = [
  ['New blades for the mowers', 'Preparing', null],
  ['Recall of the steering pumps', 'Not Submitted', 'Varnholt'],
  ['Update the engine software', 'Submitted', 'Brasswick'],
] as const

const fill = (records: Records) => {
  for (const [index, [name, state, make]] of first.entries()) {
    // Built for each campaign but stored only where there is a make: for the mowers, make is null,
    // and so is operationJson.
    const operation = { Filter: { Logic: 'and', Filters: [isMadeBy(make ?? '')] }, OrderBy: [], GroupBy: null }
    // The campaign is added before its assets, which are attached to the record that comes back.
    // Due days lie 40, 70 and 100 days ahead, as the count passed to daysAgo is negative; the
    // slice keeps the ten characters of the date.
    const campaign = records.add('Campaign', {
      name,
      dispositionId: dispositionId(records, 'Campaign', state),
      dueDate: daysAgo(-40 - index * 30).slice(0, 10),
      operationJson: make && JSON.stringify(operation),
    })
    // A strict comparison: where make is null, an asset matches only if its manufacturerName is
    // null, too, not if it is undefined.
    const assets = records.all('Asset').filter(({ manufacturerName }) => manufacturerName === make)
    replaceAssets('Campaign', campaign, assets, records)
  }
}

/** The same work on many assets. */
export const campaigns: Feature = {
  kinds: [
    kind('Campaign', 'maintenance', 'campaigns', {
      entityId: 307,
      shownBy: ['campaignIdentifier', 'name'],
      numbered: { field: 'campaignIdentifier', prefix: 'CA-', after: 20 },
      dispositions: { Preparing: 'Open', 'Not Submitted': 'Open', Submitted: 'Open', Completed: 'Closed' },
      may: { create: ['manager'], update: ['manager'] },
      fields: {
        campaignIdentifier: text('Campaign', { readonly: true, column: true, ...numbered }),
        name: text('Name', { required: true, column: true }),
        dispositionId: disposition(),
        dueDate: day('Due', { column: true }),
        notes: notes('Notes'),
      },
    }),
    kind('CampaignAsset', 'maintenance', 'campaignAssets', {
      entityId: 308,
      references: referTo('Campaign'),
      fields: { assetId: lookUp('Asset', 'Asset', { column: true }) },
    }),
  ],
  cards: [
    listCard({
      name: 'campaigns-list',
      title: 'Campaigns',
      for: managers,
      icon: 'campaign',
      lists: 'Campaign',
      rows: [['campaignIdentifier'], ['name'], ['Due: dueDate', 'disposition.dispositionName']],
      orderBy: 'campaignId',
      dir: 'desc',
    }),
    detailsCard({
      for: managers,
      shows: 'Campaign',
      blocks: [assetsBlock('Campaign')],
    }),
  ],
  actions: { 'POST maintenance/campaignassets/savemultipleforcampaign': chooseForCampaign },
  fill,
}
