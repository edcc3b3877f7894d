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
import { useEntities } from './entities'
import { useMenu } from './menu'

export interface AppliedCardConfiguration {
  /** Name of the card view that the configuration is meant for. */
  card: string
  configuration: DataRecord
}

interface ExternalWindow {
  uuid: string
  externalWindow: NonNullable<ReturnType<typeof openWindow>>
}

/** The schema and the records that a card's view names. */
interface CardContent {
  schema?: string
  resource?: string
}

/** What each card named last. Its next answer may name something else: this only says what to ask for meanwhile. */
const lastContents = dayCache<Record<string, CardContent>>('cardContents')

function contentOf(card: CardDefinition): CardContent {
  const { schema, data } = firstView(card) ?? {}
  const isRecords = data && data.service !== 'analytics'
  return { schema: typeof schema === 'string' ? schema : undefined, resource: isRecords ? data.resource : undefined }
}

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
    name === 'navigation-settings' || name.endsWith('-wizard') || useMenu().isPermitted(name)

  /** For a card that is going to show: what its screen asks for first comes along. */
  async function fetchCard(name: string) {
    const reading = fetchDefinition(name)
    if (isAllowed(name)) expectContent(lastContents.load()?.[name])
    const definition = await reading
    expectContent(contentOf(definition))
    return definition
  }

  async function fetchDefinition(name: string): Promise<CardDefinition> {
    if (!isAllowed(name)) throw new Error(`${name} not allowed`)
    const cached = card(name)
    if (cached) return cached

    const { data } = await apiFetchCard(name)
    saveCard(data)
    lastContents.save({ ...lastContents.load(), [name]: contentOf(data) })
    return data
  }

  /** What screens ask for one after the other before they can ask for their records. */
  function expectContent({ schema, resource }: CardContent = {}) {
    if (schema) readAhead(() => ApiService.fetchSchema(schema))
    if (resource && !useEntities().entity({ resource })) readAhead(() => ApiService.fetchEntity(resource))
  }

  /** For the card that a start leads to: whether the person may open it is known by the time that it is opened. */
  function expectCard(name: string) {
    readAhead(async () => expectContent(contentOf((await apiFetchCard(name)).data)))
    expectContent(lastContents.load()?.[name])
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
  const auth = useAuth()
  // The windows of an interrupted sign-in find out by themselves, and keep what has been typed.
  auth.atSignOut(() => auth.hasExpired || closeExternalCards())

  function applyCardConfiguration(configuration: AppliedCardConfiguration) {
    latestCardConfig.value = configuration
  }

  return {
    cards,
    externalWindows,
    latestCardConfig,
    card,
    isAllowed,
    fetchCard,
    fetchDefinition,
    expectCard,
    apiFetchCard,
    saveCard,
    openExternalCard,
    closeExternalCards,
    applyCardConfiguration,
  }
})
