import { watch } from 'vue'
import { createRouter, createWebHashHistory, loadRouteLocation, type RouteLocationNormalized } from 'vue-router'
import { PATIENCE } from '../core/inTime'
import { loadInTime } from '../core/loadInTime'
import { endLeaving, messages } from '../core/messages'
import { connectRouter } from '../core/navigation'
import { useApp } from '../core/stores/app'
import { useAuth } from '../core/stores/auth'
import { useUser } from '../core/stores/user'
import { forgetPlace } from '../screens/rows/listPlace'
import { routes } from './routes'

const login = (wanted: RouteLocationNormalized) => ({ path: '/login', query: { redirect: wanted.fullPath } })

export function createAppRouter() {
  const router = createRouter({ history: createWebHashHistory(), routes })
  const auth = useAuth()
  const app = useApp()

  router.beforeEach((to, from) => {
    // The page waits for whoever was there.
    if (auth.interrupted && from.meta.requiresAuth) return false
    // Without the data of a whole start-up the screens would stay empty.
    const isSignedIn = auth.isAuthenticated && app.appInitStep >= app.appInitTotalSteps
    if (to.meta.requiresAuth) return isSignedIn || login(to)
    if (to.meta.requiresNoAuth && isSignedIn) return '/'
  })

  // The browser's history outlives a sign-out. Neither Back nor the way from the login page leads the next person to a
  // page of the one before, with what they had typed there.
  const person = () => useUser().data?.personId
  router.beforeEach(({ meta, redirectedFrom }) => {
    const owner = history.state?.person
    if (meta.requiresAuth && !redirectedFrom && owner && owner !== person()) return '/'
  })
  router.afterEach(({ meta }, _from, failure) => {
    if (failure || !meta.requiresAuth || history.state?.person === person()) return
    forgetPlace()
    history.replaceState({ ...history.state, person: person() }, '')
  })

  let position = router.options.history.state.position
  router.afterEach((to, from, failure) => {
    const before = position
    position = router.options.history.state.position
    // A record that has just been created only gets an address of its own.
    const isOtherCard = from.params.cardId && from.params.cardId !== to.params.cardId
    endLeaving(!failure && Boolean(position !== before || isOtherCard))
  })

  /** The newest way. The router gives up those before it by itself, whatever comes of them. */
  let wanted: RouteLocationNormalized
  router.beforeEach((to) => void (wanted = to))

  /** People stay on the page before until this one is loaded, and go on there if it gets lost. */
  async function loadPage(to: RouteLocationNormalized, from: RouteLocationNormalized) {
    // A start loads far more, and says that it goes on.
    const isStart = to.meta.requiresAuth && !from.meta.requiresAuth
    try {
      await loadInTime(loadRouteLocation(to), isStart ? PATIENCE : undefined)
    } catch (failure) {
      if (to === wanted) throw failure
    }
  }
  for (const route of router.getRoutes()) route.beforeEnter = loadPage

  // Pages are loaded when they are shown, which fails without a connection or after the client has been renewed.
  router.onError((error) => {
    console.error(error)
    messages.showErrorMessage(
      'This page could not be loaded. Please check your connection and try again, or reload the page.',
    )
  })

  watch(
    () => auth.isAuthenticated,
    async (signedIn) => {
      const here = router.currentRoute.value
      // Its end can come at any moment: the page stays, behind the login page.
      if (auth.interrupted && here.meta.requiresAuth) return
      if (!signedIn && here.meta.requiresAuth) await router.replace(login(here))
    },
  )

  /** The card that a start leads to, as soon as it is known. */
  function firstCard() {
    const { meta, query } = router.currentRoute.value
    if (!auth.isAuthenticated || !meta.requiresNoAuth) return undefined
    const { name, params } = router.resolve(String(query.redirect ?? '/'))
    if (name && name !== 'Card') return undefined
    return params.cardId ? String(params.cardId) : useUser().expectedCard
  }

  // What the service says about it comes along with the start.
  watch(firstCard, async (name) => {
    if (!name) return
    const { useCards } = await import('../core/stores/cards')
    useCards().expectCard(name)
  })

  connectRouter(router)
  return router
}
