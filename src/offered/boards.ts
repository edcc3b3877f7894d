/*
 * Changes the boards that the dashboards store holds and asks that store to save them. Changes go
 * through `$patch`, and the call to save follows, so that it finds the new state. Of its own this
 * store keeps the edit flag and the card definitions, which are emptied at sign-out.
 */
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { useAuth } from '../core/stores/auth'
import { useCards } from '../core/stores/cards'
import { type DashboardCard, placedCard, type StoredCard, useDashboards } from '../core/stores/dashboards'
import type { CardDefinition } from '../core/views'

/** What a screen that draws the boards needs to change them. */
export const useBoards = defineStore('boards', () => {
  const isEditable = ref(false)
  const cardDefinitions = ref<CardDefinition[]>([])

  const dashboard = (index: number) => useDashboards().dashboards[index]

  function removeDashboard(name: string) {
    const { $patch, updateDashboardSettings } = useDashboards()
    $patch((state) => {
      state.dashboards = state.dashboards.filter((board) => board.name !== name)
      // This comes after the filter, so the first remaining board takes over, or null if none is
      // left.
      if (state.activeDashboardName === name) state.activeDashboardName = state.dashboards[0]?.name ?? null
    })
    updateDashboardSettings()
  }

  const setActiveDashboard = (name: string) => useDashboards().$patch({ activeDashboardName: name })

  async function addCardToCurrentDashboard(card: StoredCard) {
    const store = useDashboards()
    // The board is fixed before the wait, so the card goes to the one that was active at the call,
    // even if another is chosen meanwhile.
    const board = store.activeDashboard
    if (!board) throw new Error('There is no dashboard that could hold the card')
    const definition = await useCards().fetchDefinition(card.name)
    // The person may have signed out meanwhile.
    if (!store.dashboards.includes(board)) return
    store.$patch(() => void board.cards.push(placedCard(card, definition)))
    store.saveCards()
  }

  function removeCardFromDashboard({ i }: DashboardCard) {
    const { activeDashboard, $patch, saveCards } = useDashboards()
    if (!activeDashboard) return
    // Cards are told apart by `i`, not by name, since one board may hold the same card twice.
    $patch(() => void (activeDashboard.cards = activeDashboard.cards.filter((card) => card.i !== i)))
    saveCards()
  }

  function reset() {
    isEditable.value = false
    cardDefinitions.value = []
  }
  // A Pinia store written as a setup function has no `$reset` of its own, hence this one.
  useAuth().atSignOut(reset)

  return {
    isEditable,
    cardDefinitions,
    dashboard,
    removeDashboard,
    setActiveDashboard,
    addCardToCurrentDashboard,
    removeCardFromDashboard,
  }
})
