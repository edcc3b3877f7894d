/*
 * Checks that MapLocation draws its map, with the attribution, while one coordinate is given, and
 * shows a sentence instead when both are null.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import MapLocation from './MapLocation.vue'

it('marks a place on a map that says whose it is, and gives way to words without coordinates', async () => {
  const location = mount(MapLocation, { props: { latitude: 41.9, longitude: null } })
  // The marker comes only some time after mounting.
  await vi.waitFor(() => expect(location.find('.leaflet-marker-icon').exists()).toBe(true))
  expect(location.get('.map').text()).toContain('OpenStreetMap')

  await location.setProps({ latitude: null })
  expect(location.find('.map').exists()).toBe(false)
  expect(location.text()).toMatch(/were specified\.$/)
})
