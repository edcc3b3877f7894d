/*
 * Checks which drop-downs the location input shows, and what it writes, against two countries and
 * two regions served by a mocked ApiService. `open` puts the mocks in place before it mounts, so
 * that requests made while mounting already meet them, and then flushes the promises so that the
 * first answers are in. The tests play the user by emitting on a drop-down, and read the titles,
 * texts, message and written values afterwards.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { answer } from '../core/api/answer.fixture'
import { ApiService } from '../core/api/ApiService'
import InputDropDown from './InputDropDown.vue'
import InputLocation from './InputLocation.vue'
import { mountInput } from './mountInput.fixture'

const countries = [
  { countryId: 1, countryName: 'United States' },
  { countryId: 2, countryName: 'Canada' },
]
const regions = [
  { regionId: 10, regionName: 'Ohio', countryId: 1 },
  { regionId: 20, regionName: 'Ontario', countryId: 2 },
]

async function open(regionId?: number | null) {
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_, __, id) =>
    answer(regions.find((region) => region.regionId === id)),
  )
  vi.spyOn(ApiService, 'fetchItemList').mockImplementation(async (_, resource, operation) => {
    // The country comes from the first filter of the request: 2 gives Ontario alone. Without a
    // filter `value` is undefined, which matches no region, so the list is empty.
    const { value } = (operation as { filter?: { filters: { value: number }[] } }).filter?.filters[0] ?? {}
    return answer(resource === 'countries' ? countries : regions.filter(({ countryId }) => countryId === value))
  })
  const { input, value, written } = mountInput(InputLocation, { modelValue: regionId })
  await flushPromises()
  // Looked up anew at each call, because the second drop-down is only there once a country is
  // known.
  const dropDowns = () => input.findAllComponents(InputDropDown)
  const message = () => input.find('.error-message')
  return { dropDowns, value, written, message }
}

const shown = (dropDowns: Awaited<ReturnType<typeof open>>['dropDowns']) =>
  dropDowns().map((dropDown) => `${dropDown.props('title')}: ${dropDown.get('[role=combobox]').text()}`)

it('opens on the country of the region, and asks for another region with another country', async () => {
  const { dropDowns, value, written, message } = await open(20)
  expect(shown(dropDowns)).toEqual(['Country: Canada', 'Province/Territory: Ontario'])
  expect(written).toEqual([])

  // Region 20 does not belong to country 1, so the value falls to null while the new country stays
  // chosen.
  dropDowns()[0].vm.$emit('update:modelValue', 1)
  await flushPromises()
  expect(value.value).toBeNull()
  expect(shown(dropDowns)).toEqual(['Country: United States', 'State: '])
  expect(message().exists()).toBe(false)
  document.body.click()
  await flushPromises()
  expect(message().text()).toContain('Choose the State')

  dropDowns()[1].vm.$emit('update:modelValue', 10)
  await flushPromises()
  expect(shown(dropDowns)).toEqual(['Country: United States', 'State: Ohio'])
  expect(message().exists()).toBe(false)
})

it.each([null, undefined])('asks for the country first where the region is %s', async (regionId) => {
  const { dropDowns } = await open(regionId)
  expect(shown(dropDowns)).toEqual(['Country: '])
})
