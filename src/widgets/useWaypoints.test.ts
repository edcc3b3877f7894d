/*
 * Runs the composable in a bare effect scope, without a component, and hands reports straight to
 * its handler instead of scrolling. After each report it compares the active section and the list
 * of noted ones, so the steps build on each other and their order matters.
 */
import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { useWaypoints } from './useWaypoints'

it('marks the section being read, and notes each section once it has come into view', () => {
  let isReady = false
  const waypoints = effectScope().run(() => useWaypoints(() => isReady))
  const see = (id: string, direction: 'top' | 'bottom', intersectionRatio: number) => {
    const section = Object.assign(document.createElement('div'), { id })
    waypoints?.handleWaypoint({ section, direction, intersectionRatio, isIntersecting: intersectionRatio >= 0.75 })
    return [waypoints?.activeMenuItem.value, waypoints?.waypointLoaded.value.join(' ')]
  }
  // Until the screen is ready, a report is dropped whole: the section is not even noted.
  expect(see('filters', 'bottom', 1)).toEqual([null, ''])
  isReady = true
  expect(see('filters', 'bottom', 1)).toEqual(['filters', 'filters'])
  // On the way down, 0.9 is enough to be noted, but only a ratio of 1 makes a section active.
  expect(see('sorting', 'bottom', 0.9)).toEqual(['filters', 'filters sorting'])
  expect(see('sorting', 'bottom', 1)).toEqual(['sorting', 'filters sorting'])
  expect(see('grouping', 'bottom', 0.2)).toEqual(['sorting', 'filters sorting'])
  expect(see('filters', 'top', 0.8)).toEqual(['filters', 'filters sorting'])
})
