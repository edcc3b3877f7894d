import { onScopeDispose, ref, type ObjectDirective } from 'vue'
import { constants } from '../core/constants'

const { ROOT_MARGIN, THRESHOLD } = constants.Config.WaypointDefinition
const [MOSTLY, WHOLLY] = THRESHOLD

export interface WaypointReport {
  section: Element
  /** Where the person is scrolling to. */
  direction: 'top' | 'bottom'
  isIntersecting: boolean
  /** How much of the section can be seen, from 0 to 1. */
  intersectionRatio: number
}

/** Follows which sections of a screen come into view. Each section carries `v-waypoint` and an id of its own. */
export function useWaypoints(ready: () => boolean = () => true) {
  /** The section being read. */
  const activeMenuItem = ref<string | null>(null)
  /** Every section that has come into view, in the order in which they came. */
  const waypointLoaded = ref<string[]>([])

  function handleWaypoint({ section, direction, isIntersecting, intersectionRatio }: WaypointReport) {
    if (!isIntersecting || !ready()) return
    if (direction === 'top' ? intersectionRatio >= MOSTLY : intersectionRatio === WHOLLY) {
      activeMenuItem.value = section.id
    }
    if (!waypointLoaded.value.includes(section.id)) waypointLoaded.value.push(section.id)
  }

  const lastSeen = new WeakMap<Element, { top: number; ratio: number }>()

  function report({
    target,
    boundingClientRect: { top },
    isIntersecting,
    intersectionRatio,
  }: IntersectionObserverEntry) {
    const last = lastSeen.get(target) ?? { top, ratio: 0 }
    lastSeen.set(target, { top, ratio: intersectionRatio })
    // The section is on its way out, and another one is being read.
    if (intersectionRatio < last.ratio) return
    const direction = top > last.top ? 'top' : 'bottom'
    handleWaypoint({ section: target, direction, isIntersecting, intersectionRatio })
  }

  const observer = new IntersectionObserver((entries) => entries.forEach(report), {
    rootMargin: ROOT_MARGIN,
    // From 0: people wait for a section as soon as they see any of it.
    threshold: [0, ...THRESHOLD],
  })
  onScopeDispose(() => observer.disconnect())

  const vWaypoint: ObjectDirective<Element> = {
    mounted: (section) => observer.observe(section),
    unmounted: (section) => observer.unobserve(section),
  }

  return { activeMenuItem, waypointLoaded, handleWaypoint, vWaypoint }
}
