import { isNavigationFailure, NavigationFailureType, type Router } from 'vue-router'
import { answerQuestion, beginLeaving } from './messages'
import type { CardParameters } from './types'

// The router stands in a higher room and connects itself here.
let router: Pick<Router, 'push' | 'replace' | 'back'>

export function connectRouter(connected: typeof router) {
  router = connected
}

export function cardAddress(name: string, parameters?: CardParameters | null) {
  const address = `/mobile/cards/${encodeURIComponent(name)}`
  return parameters ? `${address}/${writeCardText(parameters)}` : address
}

/** The parameters in a card's address, or nothing: anyone can write an address. */
export function readCardText(text: string): CardParameters | undefined {
  if (!text) return undefined
  try {
    const parameters: unknown = JSON.parse(atob(text))
    if (parameters && typeof parameters === 'object' && !Array.isArray(parameters)) return parameters
    console.error('The address holds no card parameters')
  } catch (error) {
    console.error('Unable to read the card parameters in the address', error)
  }
  return undefined
}

// Base64 carries one byte per character; what needs more travels as a JSON escape, which every reader understands.
export function writeCardText(parameters: CardParameters) {
  const json = JSON.stringify(parameters)
  return btoa(json.replace(/[^\0-\xff]/g, (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`))
}

// The router tells its own error handlers about a failed navigation.
const reportedByRouter = () => false

/** The card's address is being replaced. Another navigation would cancel that and leave the old address in the history. */
let replacing: Promise<unknown> | undefined

function replaceAddress(address: string) {
  const replace = () => router.replace(address).catch(reportedByRouter)
  // Replaced at once, it would keep whoever is on the way elsewhere from getting there.
  const replaced = asked ? asked.then((isLeaving) => isLeaving || replace()) : replace()
  replacing = replaced.finally(() => (replacing = undefined))
  return replacing
}

/** The address that the screen goes on with. */
let followed: string | undefined

/** Nobody leaves the screen by going there. */
export const isFollowed = (address: string) => address === followed

/** The person is on the way elsewhere, and being asked whether to leave. */
let asked: Promise<boolean> | undefined

export function askOnTheWay(answer: boolean | Promise<boolean>) {
  if (typeof answer === 'boolean') return answer
  asked = answer.finally(() => (asked = undefined))
  return asked
}

/** Resolves to whether the person is there: they may be asked on the way, and stay, or have gone elsewhere by then. */
function goTo(address: string) {
  beginLeaving()
  return router
    .push(address)
    .then((failure) => !failure || isNavigationFailure(failure, NavigationFailureType.duplicated), reportedByRouter)
}

export const navigate = {
  async to(name: string, parameters?: CardParameters | null) {
    if (replacing) await replacing
    void goTo(cardAddress(name, parameters))
  },

  /** For what depends on whether the person gets there. */
  async visit(name: string, parameters?: CardParameters | null) {
    if (replacing) await replacing
    return goTo(cardAddress(name, parameters))
  },

  /** The card on the page, from its start. */
  anew(name: string) {
    router.replace({ path: cardAddress(name), force: true }).catch(reportedByRouter)
  },

  replace(name: string, parameters?: CardParameters | null) {
    void replaceAddress(cardAddress(name, parameters))
  },

  /** The screen stays as it is, and the address names what it shows by now, for when the page is reloaded. */
  follow(address: string) {
    followed = address
    void replaceAddress(address).finally(() => (followed = undefined))
  },

  /** To the start when the page was opened by its address, say in a new tab, and has none before it. */
  back() {
    beginLeaving()
    // Whoever has pressed Back before this screen was done gets there, and no further.
    if (asked) answerQuestion(true)
    else if (history.state?.back) router.back()
    else router.replace('/').catch(reportedByRouter)
  },
}
