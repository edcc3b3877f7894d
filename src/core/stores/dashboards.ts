import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { constants } from '../constants'
import { uuid4 } from '../ids'
import type { CardParameters } from '../types'
import { userSetting } from '../userSetting'
import { deepCopy } from '../values'
import type { CardDefinition } from '../views'
import { useAuth } from './auth'
import { useCards } from './cards'

/** What is kept of a card on a dashboard; the rest comes from the card's definition each time. */
export interface StoredCard {
  name: string
  x?: number | null
  y?: number | null
  w?: number | null
  h?: number | null
  title?: string | null
  parameters?: CardParameters | null
}

export interface DashboardCard extends StoredCard {
  /** New with every load. */
  i: string
  container?: CardDefinition['container']
}

interface BoardContent<Card> {
  /** Placed on the board's grid. */
  cards: Card[]
  /** Shown in windows over the board. */
  floats: Card[]
}

export interface Dashboard extends BoardContent<DashboardCard> {
  name: string
  default?: boolean
  /** Stored entries that are not shown: all where no board shows, and those whose definition can't be had. */
  unloaded?: BoardContent<StoredCard>
}

interface StoredPlace {
  card: StoredCard
  dashboardIndex: number
}

type Place = keyof BoardContent<StoredCard>
type StoredDashboard = Pick<Dashboard, 'name' | 'default'> & Partial<BoardContent<StoredCard>>

export const useDashboards = defineStore('dashboards', () => {
  const status = ref<'loading' | 'success'>('loading')
  const dashboards = ref<Dashboard[]>([])
  const activeDashboardName = ref<string | null>(null)
  const activeFloatId = ref<string | null>(null)
  // These two wait for a screen that draws the boards.
  const isEditable = ref(false)
  const cardDefinitions = ref<CardDefinition[]>([])
  let showsBoards = true
  const setting = userSetting<StoredDashboard[]>(
    'dashboards',
    constants.Config.Dashboard.UPDATE_SETTINGS_DEBOUNCE_IN_MS,
  )

  const { saveLater: saveDashboardSettings, timer: updateDashboardSettingsTimeout } = setting

  const dashboard = (index: number) => dashboards.value[index]
  const activeDashboard = computed(() => dashboards.value.find(({ name }) => name === activeDashboardName.value))
  const activeFloat = computed(() => activeDashboard.value?.floats.find(({ i }) => i === activeFloatId.value))

  /** Where no board shows, as on phones, their cards are not fetched. */
  async function fetchDashboards(withoutCards: boolean) {
    status.value = 'loading'
    showsBoards = !withoutCards
    reset()
    const stored = setting.load()
    if (!stored) return createDashboardSetting()
    if (!stored.length) return

    dashboards.value = stored.map((board) => ({
      ...board,
      cards: [],
      floats: [],
      unloaded: { cards: board.cards ?? [], floats: board.floats ?? [] },
    }))
    activeDashboardName.value = dashboards.value[0].name
    status.value = 'success'
    if (!withoutCards) dashboards.value.forEach(loadContent)
  }

  function reset() {
    dashboards.value = []
    activeDashboardName.value = null
    isEditable.value = false
    cardDefinitions.value = []
  }

  async function createDashboardSetting() {
    if (await setting.create(null)) addNewDashboard(getDefaultDashboard())
  }

  function loadContent({ unloaded }: Dashboard, dashboardIndex: number) {
    unloaded?.cards.forEach((card) => void addCardToDashboard({ card, dashboardIndex }))
    unloaded?.floats.forEach((card) => void addFloatToDashboard({ card, dashboardIndex }))
  }

  const addCardToDashboard = (stored: StoredPlace) => loadCard('cards', stored)
  const addFloatToDashboard = (stored: StoredPlace) => loadCard('floats', stored)

  async function loadCard(place: Place, { card, dashboardIndex }: StoredPlace) {
    // Held on to: the boards may be others, or in another order, when the definition arrives.
    const board = dashboards.value[dashboardIndex]
    try {
      const definition = await useCards().fetchCard(card.name)
      board[place].push(placedCard(place, card, definition))
      if (board.unloaded) board.unloaded[place] = board.unloaded[place].filter((other) => other !== card)
    } catch (error) {
      console.error(`Unable to load the card ${card.name} of a dashboard`, error)
    }
  }

  function addNewDashboard(board: Dashboard) {
    dashboards.value.push(board)
    activeDashboardName.value = board.name
    status.value = 'success'
    updateDashboardSettings()
  }

  function removeDashboard(name: string) {
    dashboards.value = dashboards.value.filter((board) => board.name !== name)
    if (activeDashboardName.value === name) activeDashboardName.value = dashboards.value[0]?.name ?? null
    updateDashboardSettings()
  }

  function setActiveDashboard(name: string) {
    activeDashboardName.value = name
  }

  function setActiveFloatId(i: string | null) {
    activeFloatId.value = i
  }

  async function addCardToCurrentDashboard(card: StoredCard) {
    await addToCurrentDashboard('cards', card)
  }

  async function addFloatToCurrentDashboard(float: StoredCard) {
    const i = await addToCurrentDashboard('floats', float)
    // Its window has to be there before it can come to the front.
    if (i) setTimeout(() => setActiveFloatId(i))
  }

  async function addToCurrentDashboard(place: Place, wanted: StoredCard) {
    const board = activeDashboard.value
    if (!board) throw new Error('There is no dashboard that could hold the card')
    const definition = await useCards().fetchCard(wanted.name)
    // The person may have signed out meanwhile.
    if (!dashboards.value.includes(board)) return

    const card = placedCard(place, wanted, definition)
    board[place].push(card)
    saveCards()
    return card.i
  }

  const removeCardFromDashboard = (card: DashboardCard) => removeFromDashboard('cards', card)
  /** Screens pass the float that hosts them; on a page of their own they have none. */
  const removeFloatFromDashboard = (float?: DashboardCard | null) => removeFromDashboard('floats', float)

  function removeFromDashboard(place: Place, card?: DashboardCard | null) {
    const board = activeDashboard.value
    if (!board || !card) return
    board[place] = board[place].filter(({ i }) => i !== card.i)
    saveCards()
  }

  const updateCurrentDashboardCardParameters = ({ i, parameters }: DashboardCard) =>
    changeCard(i, { parameters: deepCopy(parameters) })

  /** Keeps where the person has put the float's window. */
  const placeFloat = ({ i }: DashboardCard, place: Pick<StoredCard, 'x' | 'y' | 'w' | 'h'>) => changeCard(i, place)

  function changeCard(i: string, changes: Partial<StoredCard>) {
    const board = activeDashboard.value
    const card = board && [...board.cards, ...board.floats].find((held) => held.i === i)
    if (!card) return
    Object.assign(card, changes)
    saveCards()
  }

  /** Where no board shows, what is opened is for now only: a desktop may have changed the boards since they were read. */
  function saveCards() {
    if (showsBoards) updateDashboardSettings()
  }

  function updateDashboardSettings() {
    saveDashboardSettings(
      dashboards.value.map(({ unloaded, ...board }) => ({
        ...board,
        cards: [...(unloaded?.cards ?? []), ...board.cards].map(withoutContent),
        floats: [...(unloaded?.floats ?? []), ...board.floats].map(withoutContent),
      })),
    )
  }

  /** Part of signing out. A change that still waits is written while the person's token is valid. */
  async function clearDashboards() {
    reset()
    await setting.flush()
  }
  useAuth().atSignOut(clearDashboards)

  return {
    status,
    dashboards,
    activeDashboardName,
    activeFloatId,
    isEditable,
    cardDefinitions,
    updateDashboardSettingsTimeout,
    dashboard,
    activeDashboard,
    activeFloat,
    fetchDashboards,
    createDashboardSetting,
    addNewDashboard,
    createDashboard: addNewDashboard,
    removeDashboard,
    setActiveDashboard,
    setActiveFloatId,
    addCardToCurrentDashboard,
    addFloatToCurrentDashboard,
    addCardToDashboard,
    addFloatToDashboard,
    removeCardFromDashboard,
    removeFloatFromDashboard,
    updateCurrentDashboardCardParameters,
    placeFloat,
    updateDashboardSettings,
    saveDashboardSettings,
    clearDashboards,
  }
})

const getDefaultDashboard = (): Dashboard => ({ default: true, name: 'Default', cards: [], floats: [] })

function placedCard(place: Place, wanted: StoredCard, definition: CardDefinition): DashboardCard {
  const { x, y, w, h, title, parameters } = wanted
  const size =
    place === 'floats'
      ? { x, y, w, h }
      : { x: x ?? definition.x ?? 0, y: y ?? definition.y ?? 0, w: w ?? definition.w ?? 3, h: h ?? definition.h ?? 2 }
  return { ...definition, ...size, title: title || definition.title, parameters: parameters ?? null, i: uuid4() }
}

/** Records and layouts are fetched anew; JSON leaves out what is undefined. */
function withoutContent(card: StoredCard) {
  const parameters = card.parameters && { ...card.parameters, dataItem: undefined }
  return { ...card, container: undefined, parameters }
}
