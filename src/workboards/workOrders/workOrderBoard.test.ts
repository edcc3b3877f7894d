/*
 * Checks the work order board as a whole: which request each drop sends, what stops a drop, and
 * which columns show. `tryDrops` goes through the drops of the board and tells what was sent. The
 * stores for workflows and settings are real, but their answers are mocked, so the dispositions
 * and switches are those given here.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { useSettings } from '../../core/stores/settings'
import { useWorkflows } from '../../core/stores/workflows'
import { targetAt } from '../board/drops'
import { tryDrops } from '../board/tryDrops.fixture'
import { workOrderBoard } from './workOrderBoard'

const steps = ['Approved', 'Scheduled', 'In Progress']

// The new Pinia has to be active before `useWorkflows` is called, and gives each test stores of
// its own. The ids follow the order of `steps`: 50 for 'Approved', 51 for 'Scheduled', 52 for 'In
// Progress'.
beforeEach(() => {
  setActivePinia(createPinia())
  const status = { statusId: 1, name: 'Open' }
  vi.spyOn(useWorkflows(), 'dispositions').mockReturnValue(
    steps.map((dispositionName, index) => ({ dispositionId: 50 + index, dispositionName, statusId: 1, status })),
  )
})

it('takes each piece of work along by one request, and nothing anywhere else', async () => {
  // Each key names where a tile comes from and where it goes, each value the request for it.
  // Request 3 and estimate 4 meet the orders 5 to 8, one for each column from approved to review.
  // Since the whole object is compared, a drop too many fails as well as a missing one: 'approved
  // > review', for example, must not appear.
  expect(await tryDrops(workOrderBoard)).toEqual({
    'requested > evaluating': 'POST CreateWorkEstimateFromWorkRequest?workRequestId=3',
    'requested > a tile in evaluating': 'PUT UpdateWorkEstimateWithWorkRequest?workRequestId=3&workEstimateId=4',
    'requested > approved': 'POST CreateWorkOrderFromWorkRequest?workRequestId=3&dispositionId=50',
    'requested > a tile in approved': 'PUT UpdateWorkOrderWithWorkRequest?workRequestId=3&workOrderId=5',
    'requested > scheduled': 'POST CreateWorkOrderFromWorkRequest?workRequestId=3&dispositionId=51',
    'requested > a tile in scheduled': 'PUT UpdateWorkOrderWithWorkRequest?workRequestId=3&workOrderId=6',
    'requested > inprogress': 'POST CreateWorkOrderFromWorkRequest?workRequestId=3&dispositionId=52',
    'requested > a tile in inprogress': 'PUT UpdateWorkOrderWithWorkRequest?workRequestId=3&workOrderId=7',
    'evaluating > approved': 'POST CreateWorkOrderFromWorkEstimate?workEstimateId=4&dispositionId=50',
    'evaluating > a tile in approved': 'PUT UpdateWorkOrderWithWorkEstimate?workEstimateId=4&workOrderId=5',
    'evaluating > scheduled': 'POST CreateWorkOrderFromWorkEstimate?workEstimateId=4&dispositionId=51',
    'evaluating > a tile in scheduled': 'PUT UpdateWorkOrderWithWorkEstimate?workEstimateId=4&workOrderId=6',
    'evaluating > inprogress': 'POST CreateWorkOrderFromWorkEstimate?workEstimateId=4&dispositionId=52',
    'evaluating > a tile in inprogress': 'PUT UpdateWorkOrderWithWorkEstimate?workEstimateId=4&workOrderId=7',
    'approved > scheduled': 'PUT UpdateWorkOrderToScheduled?workOrderId=5',
    'approved > inprogress': 'PUT UpdateWorkOrderToInProgress?workOrderId=5',
    'scheduled > inprogress': 'PUT UpdateWorkOrderToInProgress?workOrderId=6',
    'inprogress > review': 'PUT UpdateWorkOrderToReview?workOrderId=7',
    'inprogress > completed': 'PUT UpdateWorkOrderToComplete?workOrderId=7',
    'review > completed': 'PUT UpdateWorkOrderToComplete?workOrderId=8',
  })
})

it('sends nothing for a step that the service does not know, and says so', async () => {
  const { dispositions } = useWorkflows()
  // The argument is worked out first, still with the old answer, and then becomes the new one
  // without its first entry, 'Approved'. Looking up that disposition then fails before a request
  // is made.
  vi.mocked(dispositions).mockReturnValue(dispositions('WorkOrder').slice(1))
  await expect(tryDrops(workOrderBoard)).rejects.toThrow('"Approved"')
})

it('keeps work with its own asset', () => {
  const column = (field: string) => workOrderBoard.columns.filter((column) => column.field === field)[0]
  const tile = { row: { assetId: 1 }, column: column('requested'), record: { workRequestId: 1 } }
  // Requests may go to 'evaluating', so it is the other asset, 2 instead of 1, that leaves the
  // drop without a target.
  expect(targetAt(workOrderBoard, { row: { assetId: 2 }, column: column('evaluating') }, tile)).toBeUndefined()
})

const always = ['Asset ID', 'Asset Type', 'Site', 'Requested']
// 'In Progress' and 'Completed' show without any process switched on. 'Approval' brings two
// columns, as 'Evaluating' hangs on the same step as 'Approved'.
it.each<[string[], string[]]>([
  [[], ['In Progress', 'Completed']],
  [['Approval'], ['Evaluating', 'Approved', 'In Progress', 'Completed']],
  [['Schedule'], ['Scheduled', 'In Progress', 'Completed']],
  [['Review'], ['In Progress', 'Review', 'Completed']],
])('shows the steps that the fleet takes: %s', (processes, shown) => {
  vi.spyOn(useSettings(), 'isOn').mockImplementation((key) =>
    processes.some((name) => key === `Vantrel.Maintenance.${name}ProcessRequired`),
  )
  // Mirrors the rule for columns: one without `isShown` is there for every fleet, which holds for
  // the four in `always`.
  const columns = workOrderBoard.columns.filter(({ isShown }) => !isShown || isShown())
  expect(columns.map(({ title }) => title)).toEqual([...always, ...shown])
})
