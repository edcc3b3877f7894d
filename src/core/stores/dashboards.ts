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
import { useUser } from './user'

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

export interface Dashboard {
  name: string
  default?: boolean
  /** Placed on the board's grid. */
  cards: DashboardCard[]
  /** Stored cards that are not shown: all where no board shows, and those whose definition can't be had. */
  unloaded?: StoredCard[]
  /** The windows that the service's other client shows over the board. They are kept as they are. */
  floats: StoredCard[]
}

interface StoredPlace {
  card: StoredCard
  dashboardIndex: number
}

type StoredDashboard = Pick<Dashboard, 'name' | 'default'> & { cards?: StoredCard[]; floats?: StoredCard[] }

export const useDashboards = defineStore('dashboards', () => {
  const status = ref<'loading' | 'success'>('loading')
  const dashboards = ref<Dashboard[]>([])
  const activeDashboardName = ref<string | null>(null)
  /** Shown in windows over the page: what the person has opened since it was loaded. It is never stored. */
  const floats = ref<DashboardCard[]>([])
  const activeFloatId = ref<string | null>(null)
  let showsBoards = true
  const setting = userSetting<StoredDashboard[]>(
    'dashboards',
    constants.Config.Dashboard.UPDATE_SETTINGS_DEBOUNCE_IN_MS,
  )

  const { saveLater: saveDashboardSettings, timer: updateDashboardSettingsTimeout } = setting

  const activeDashboard = computed(() => dashboards.value.find(({ name }) => name === activeDashboardName.value))
  const activeFloat = computed(() => floats.value.find(({ i }) => i === activeFloatId.value))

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
      unloaded: board.cards ?? [],
      floats: board.floats ?? [],
    }))
    activeDashboardName.value = dashboards.value[0].name
    status.value = 'success'
    if (!withoutCards) dashboards.value.forEach(loadCards)
  }

  function reset() {
    dashboards.value = []
    activeDashboardName.value = null
  }

  async function createDashboardSetting() {
    if (await setting.create(null)) addNewDashboard(getDefaultDashboard())
  }

  function loadCards({ unloaded }: Dashboard, dashboardIndex: number) {
    unloaded?.forEach((card) => void addCardToDashboard({ card, dashboardIndex }))
  }

  async function addCardToDashboard({ card, dashboardIndex }: StoredPlace) {
    // The board is held on to: the boards may be others, or in another order, when the definition arrives.
    const board = dashboards.value[dashboardIndex]
    try {
      const definition = await useCards().fetchDefinition(card.name)
      board.cards.push(placedCard(card, definition))
      board.unloaded = board.unloaded?.filter((other) => other !== card)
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

  function setActiveFloatId(i: string | null) {
    activeFloatId.value = i
  }

  async function addFloatToCurrentDashboard(wanted: StoredCard) {
    const opener = useUser().data?.personId
    const definition = await useCards().fetchCard(wanted.name)
    if (useUser().data?.personId !== opener) return
    const float = shownCard(wanted, definition)
    floats.value.push(float)
    // Its window has to be there before it can come to the front.
    setTimeout(() => setActiveFloatId(float.i))
  }

  /** Screens pass the float that hosts them; on a page of their own they have none. */
  function removeFloatFromDashboard(float?: DashboardCard | null) {
    floats.value = floats.value.filter(({ i }) => i !== float?.i)
  }

  function updateCurrentDashboardCardParameters({ i, parameters }: DashboardCard) {
    const isHeld = (card: DashboardCard) => card.i === i
    const card = activeDashboard.value?.cards.find(isHeld)
    const held = card ?? floats.value.find(isHeld)
    if (held) held.parameters = deepCopy(parameters)
    if (card) saveCards()
  }

  /** Keeps where the person has put the float's window. */
  function placeFloat({ i }: DashboardCard, place: Pick<StoredCard, 'x' | 'y' | 'w' | 'h'>) {
    const float = floats.value.find((held) => held.i === i)
    if (float) Object.assign(float, place)
  }

  /** Where no board shows, its cards are not changed either: a desktop may have done that since they were read. */
  function saveCards() {
    if (showsBoards) updateDashboardSettings()
  }

  function updateDashboardSettings() {
    saveDashboardSettings(
      dashboards.value.map(({ unloaded, ...board }) => ({
        ...board,
        cards: [...(unloaded ?? []), ...board.cards].map(withoutContent),
      })),
    )
  }

  /** Part of signing out. A change that still waits is written while the person's token is valid. */
  async function clearDashboards() {
    reset()
    await setting.flush()
  }
  const auth = useAuth()
  auth.atSignOut(clearDashboards)
  // Whoever is interrupted finds the windows as they were.
  auth.afterSignOut(() => auth.interrupted ?? (floats.value = []))

  return {
    status,
    dashboards,
    activeDashboardName,
    floats,
    activeFloatId,
    activeDashboard,
    activeFloat,
    fetchDashboards,
    createDashboardSetting,
    addNewDashboard,
    setActiveFloatId,
    addFloatToCurrentDashboard,
    addCardToDashboard,
    removeFloatFromDashboard,
    updateCurrentDashboardCardParameters,
    placeFloat,
    saveCards,
    updateDashboardSettings,
    saveDashboardSettings,
    clearDashboards,
    // For others, as all of `offered/`.
    updateDashboardSettingsTimeout,
  }
})

const getDefaultDashboard = (): Dashboard => ({ default: true, name: 'Default', cards: [], floats: [] })

/** A card of a board, where the person or its definition puts it. */
export function placedCard(wanted: StoredCard, definition: CardDefinition) {
  const place = {
    x: wanted.x ?? definition.x ?? 0,
    y: wanted.y ?? definition.y ?? 0,
    w: wanted.w ?? definition.w ?? 3,
    h: wanted.h ?? definition.h ?? 2,
  }
  return shownCard({ ...wanted, ...place }, definition)
}

/** The place on a board that the definition names says nothing about a window. */
function shownCard({ x, y, w, h, title, parameters }: StoredCard, definition: CardDefinition): DashboardCard {
  const wanted = { x, y, w, h, title: title || definition.title, parameters: parameters ?? null }
  return { ...definition, ...wanted, i: uuid4() }
}

/** Records and layouts are fetched anew; JSON leaves out what is undefined. */
function withoutContent(card: StoredCard) {
  const parameters = card.parameters && { ...card.parameters, dataItem: undefined }
  return { ...card, container: undefined, parameters }
}
