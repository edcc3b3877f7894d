import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { ApiService } from '../api/ApiService'
import { readAhead } from '../api/readAhead'
import { dayCache } from '../dayCache'
import { uuid4 } from '../ids'
import { openWindow, POPUPS_BLOCKED } from '../phone/windows'
import type { DataRecord } from '../types'
import { deepCopy } from '../values'
import { firstView, type CardDefinition } from '../views'
import { useAuth } from './auth'
import { useCache } from './cache'
import { useNavigation } from './navigation'
import { useUser } from './user'

export interface AppliedCardConfiguration {
  /** Name of the card view that the configuration is meant for. */
  card: string
  configuration: DataRecord
}

interface ExternalWindow {
  uuid: string
  externalWindow: NonNullable<ReturnType<typeof openWindow>>
}

/** Which schema each card named last. Its next answer may name another: this only says what to ask for meanwhile. */
const schemaNames = dayCache<Record<string, string>>('cardSchemas')

export const useCards = defineStore('cards', () => {
  const cache = useCache()
  const cards = computed(() => cache.cards)
  const externalWindows = shallowRef<ExternalWindow[]>([])
  const latestCardConfig = ref<AppliedCardConfiguration | null>(null)

  /** A copy, as from every function here that hands out a card: screens write into theirs. */
  function card(name: string) {
    const cached = cards.value.find((held) => held.name === name)
    return cached && deepCopy(cached)
  }

  /** Whether the signed-in person may open the card of that name; a screen offers no way to one that they may not. */
  const isAllowed = (name: string) =>
    name === 'navigation-settings' || name.endsWith('-wizard') || useNavigation().isPermitted(name)

  /** What people see first, unless they have asked for something else. */
  function initialCard() {
    const { data: user } = useUser()
    if (user?.isDriver) return 'my-assets'
    return user?.isTechnician ? 'my-tasks-list' : 'assets-list'
  }

  async function fetchCard(name: string): Promise<CardDefinition> {
    if (!isAllowed(name)) throw new Error(`${name} not allowed`)
    const cached = card(name)
    if (cached) return cached

    expectSchema(name)
    const { data } = await apiFetchCard(name)
    saveCard(data)
    const schema = firstView(data)?.schema
    if (typeof schema === 'string') schemaNames.save({ ...schemaNames.load(), [name]: schema })
    return data
  }

  function expectSchema(card: string) {
    const schema = schemaNames.load()?.[card]
    if (schema) readAhead(() => ApiService.fetchSchema(schema))
  }

  /** For the card that a start leads to: whether the person may open it is known by the time that it is opened. */
  function expectCard(name: string) {
    readAhead(() => apiFetchCard(name))
    expectSchema(name)
  }

  const apiFetchCard = (name: string) => ApiService.fetchCard(name)

  function saveCard(definition: CardDefinition) {
    cache.cards = [...cache.cards.filter(({ name }) => name !== definition.name), deepCopy(definition)]
  }

  async function openExternalCard({ url }: { url: string }) {
    const uuid = uuid4()
    const externalWindow = openWindow(url, uuid, 'location=no,toolbar=no,status=no')
    if (!externalWindow) throw new Error(POPUPS_BLOCKED)
    externalWindows.value = [...externalWindows.value, { uuid, externalWindow }]
  }

  /** Part of signing out: they go on showing what only this person may see. */
  function closeExternalCards() {
    for (const { externalWindow } of externalWindows.value) externalWindow.close()
    externalWindows.value = []
  }
  useAuth().atSignOut(closeExternalCards)

  function applyCardConfiguration(configuration: AppliedCardConfiguration) {
    latestCardConfig.value = configuration
  }

  return {
    cards,
    externalWindows,
    latestCardConfig,
    card,
    isAllowed,
    initialCard,
    fetchCard,
    expectCard,
    apiFetchCard,
    saveCard,
    openExternalCard,
    closeExternalCards,
    applyCardConfiguration,
  }
})
