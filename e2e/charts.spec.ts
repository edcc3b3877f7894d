import { choose, expect, openFromMenu, test } from './client'

// The second counts records of another kind, which lead to the assets that the query is about.
for (const title of ['Assets by State', 'PM Status']) {
  test(`each figure of "${title}" opens as many records as it says, also with a saved query`, async ({
    page,
    client,
  }) => {
    await page.goto('/')
    await client.signIn('Maya')
    await openFromMenu(page, 'Charts')
    const chart = page.getByRole('region', { name: title })
    const entries = chart.getByRole('link')

    /** Follows the smallest figure, and comes back the way that a phone offers, too. */
    async function countBehind() {
      const count = Number(/\d+$/.exec(await entries.last().innerText())?.[0])
      await entries.last().click()
      await expect(page.getByRole('listitem')).toHaveCount(count)
      await page.getByRole('button', { name: 'Back' }).click()
      return count
    }
    expect(await countBehind()).toBeGreaterThan(0)
    const all = await entries.first().innerText()
    // This query asks for a custom field.
    await chart.getByRole('combobox', { name: 'Search & Select' }).click()
    await page.getByRole('option', { name: 'On the Radio' }).click()
    await expect(entries.first()).not.toHaveText(all)
    expect(await countBehind()).toBeGreaterThan(0)
    await expect(chart).toContainText('On the Radio')
  })
}

test('a chart that can not be read says so, and keeps no figures of another query', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/fleet-charts')
  await client.signIn('Maya')
  const chart = page.getByRole('region', { name: 'Assets by State' })
  await expect(chart.getByRole('link', { name: /In Service/ })).toBeVisible()
  await client.behave({ fail: { 'assets/assets': 500 } })
  await choose(page, 'Search & Select', 'On the Radio')
  await expect(chart.getByText('The chart could not be read.')).toBeVisible()
  await expect(chart.getByRole('link')).toHaveCount(0)
  await client.behave()
  await expect(chart.getByRole('link', { name: /In Service/ })).toBeVisible()
})
