/*
 * Plays a chain of changes to two boards and compares what ends up in the stored settings after
 * each stage. The steps build on each other: the card is added to the board made active before,
 * and is later removed from that same board. The last stage empties the store while a card is
 * still on its way.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import { useDashboards } from '../core/stores/dashboards'
import { useSecurity } from '../core/stores/security'
import { signInWithSettings, storedValues } from '../core/userSetting.fixture'
import { useBoards } from './boards'

it('changes the boards as the person does, and drops a card that arrives after the sign-out', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const boards = ['First', 'Second'].map((name) => ({ name, cards: [], floats: [] }))
  signInWithSettings({ dashboards: boards })
  useSecurity().permissions = [{ name: 'costs', permissionTypeId: 3 }]
  vi.spyOn(ApiService, 'fetchCard').mockResolvedValue(
    answer({ name: 'costs', title: 'Costs', container: { rows: [] } }),
  )
  await useDashboards().fetchDashboards(false)
  const { addCardToCurrentDashboard, removeCardFromDashboard, removeDashboard, setActiveDashboard } = useBoards()

  setActiveDashboard('Second')
  await addCardToCurrentDashboard({ name: 'costs' })
  // 'First' is not the active board, so 'Second' stays active and keeps its card.
  removeDashboard('First')
  // Saving waits on a timer, so the clock must move before the stored values can be compared.
  await vi.advanceTimersByTimeAsync(1000)
  expect(storedValues().dashboards).toMatchObject([{ name: 'Second', cards: [{ name: 'costs' }] }])
  removeCardFromDashboard(useDashboards().dashboards[0].cards[0])
  await vi.advanceTimersByTimeAsync(1000)
  expect(storedValues().dashboards).toMatchObject([{ name: 'Second', cards: [] }])

  // Not awaited, so the call has already picked its board when the boards are cleared. It must
  // then end without bringing that board back.
  const adding = addCardToCurrentDashboard({ name: 'costs' })
  await useDashboards().clearDashboards()
  await adding
  expect(useDashboards().dashboards).toEqual([])
})
