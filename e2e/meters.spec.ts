/*
 * Enters meter readings as a driver, one plausible and one far too low, then opens the suspect one
 * from the history to find it on a map. Location is granted for the whole file, because the map at
 * the end can only show a place that was recorded with the reading.
 */
import { expect, openFromMenu, showBlock, test } from './client'
import { enterReading } from './enterReading'

test.use({ geolocation: { latitude: 46.77, longitude: -92.12 }, permissions: ['geolocation'] })

test('a driver enters readings of her vehicle, and finds a suspect one on a map', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Dana')
  await openFromMenu(page, 'My Assets')
  await page.getByRole('list', { name: 'My Assets' }).getByRole('link', { name: '2203' }).click()
  await showBlock(page, 'Meter Readings')
  const odometer = page.getByRole('region', { name: 'Odometer' })
  await enterReading(odometer, 'Update Meter Reading', 200_000)
  await expect(page.getByText('Meter Reading has been added')).toBeVisible()
  await expect(odometer).toContainText(/Current Reading:\s*200000/)

  // A reading of 20,000 after 200,000 goes backwards; it is marked suspect but still saved, which
  // the history relies on.
  await enterReading(odometer, 'Update Meter Reading', 20_000)
  await expect(page.getByText('The meter reading of 20000 was marked suspect. Saved Successfully.')).toBeVisible()

  // This value is never saved. It is there so that leaving for the history asks first, and Stay
  // must keep it.
  await odometer.getByLabel('Update Meter Reading').fill('200100')
  await odometer.getByRole('button', { name: 'History' }).click()
  await page.getByRole('button', { name: 'Stay' }).click()
  await expect(odometer.getByLabel('Update Meter Reading')).toHaveValue('200100')
  await odometer.getByRole('button', { name: 'History' }).click()
  await page.getByRole('button', { name: 'Leave' }).click()

  // The word boundaries keep 200000 from matching, so only the suspect reading fits.
  await page
    .getByRole('list', { name: 'Meter Readings' })
    .getByRole('link', { name: /\b20000\b.*Suspect/ })
    .click()
  await expect(page.getByLabel('Suspect')).toHaveValue('Yes')
  const location = page.getByRole('region', { name: 'Location' })
  await location.scrollIntoViewIfNeeded()
  await expect(location.locator('.leaflet-marker-icon')).toBeVisible()
})
