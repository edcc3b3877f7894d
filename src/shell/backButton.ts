import { isNavigationFailure, NavigationFailureType, type Router } from 'vue-router'

/**
 * What the device's back button does: back one page; `leave` when that led nowhere, because the path is still the one
 * of the last press.
 */
export function backButton(router: Router, leave: () => void) {
  let lastPath: string | undefined
  let position = place()

  function place() {
    return Number(router.options.history.state.position ?? 0)
  }

  // Whoever has opened another screen since starts anew. The way back opens none: it may only be turned round by a
  // guard, or the page it leads to replaced.
  router.afterEach((to, _from, failure) => {
    if (!failure && !to.redirectedFrom && place() > position) lastPath = undefined
    // Whoever was asked and chose to stay starts anew, too.
    if (isNavigationFailure(failure, NavigationFailureType.aborted)) lastPath = undefined
    position = place()
  })

  return () => {
    const { path } = router.currentRoute.value
    if (path === lastPath) return leave()
    lastPath = path
    if (router.options.history.state.back) router.back()
  }
}
