/*
 * Takes the connection away at awkward moments and checks that people keep the screen they were on
 * and can go on once it is back. Requests fail in three ways here: the whole browser goes offline,
 * client.behave lets one service fail, or a route holds back a script. Where the page has to lose
 * patience by itself, the test installs its own clock before the first page loads and moves it on
 * by ten seconds instead of waiting.
 */
import { expect, openFromMenu, openRecord, press, test } from './client'

test('a dead spot costs nobody the list that they are in, nor the next one', async ({ page, context, client }) => {
  await page.clock.install()
  await page.goto('/')
  await client.signIn('Theo')
  await openFromMenu(page, 'Work Requests')
  const requests = page.getByRole('list', { name: 'Work Requests', exact: true }).getByRole('link')
  // The one before may still be on the page, out of sight.
  const unreached = page.getByText('Please check your connection').first()
  // The first round opens a kind of screen that has not been loaded yet, the second one that has.
  // The list has to survive both.
  for (const place of [0, 1]) {
    await expect(requests.nth(place)).toBeVisible()
    await context.setOffline(true)
    await requests.nth(place).click()
    await expect(unreached).toBeVisible()
    await expect(requests.nth(place)).toBeVisible()
    await context.setOffline(false)
    // From now on, this kind of screen is known.
    await requests.nth(place).click()
    await expect(page.getByLabel('Description', { exact: true })).toBeVisible()
    await page.getByRole('button', { name: 'Back' }).click()
    await expect(unreached).toBeHidden()
  }

  await client.behave({ fail: { 'inventory/parts': 'silent' } })
  // Listens before the menu is used, so that the request can not slip by unseen.
  const lost = page.waitForRequest(/inventory\/parts/)
  await openFromMenu(page, 'Parts')
  // The clock may move on only after the request has gone out; otherwise the ten seconds would
  // pass before the page began to count them.
  await lost
  await page.clock.fastForward(10_000)
  const word = page.getByText('still trying')
  await expect(word).toBeVisible()
  await client.behave()
  // The service answers again, but the page finds out only with its next attempt, which this
  // brings forward.
  await page.clock.fastForward(10_000)
  await expect(page.getByRole('list', { name: 'Parts', exact: true }).getByRole('link').first()).toBeVisible()
  await expect(word).toBeHidden()
})

test('without a connection, whoever leaves what they have typed is asked, and can go', async ({
  page,
  context,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Theo')
  await openRecord(page, 'Assets', '1103')
  await page.getByLabel('Notes', { exact: true }).fill('Squeals when cold')
  await context.setOffline(true)
  await page.getByRole('button', { name: 'Back' }).click()
  await press(page, 'Leave')
  await expect(page).toHaveTitle('Assets | Vantrel')
})

test('a page that does not come costs nobody the one before, and opens once it is there', async ({ page, client }) => {
  await page.clock.install()
  let arrive = async () => {}
  // Neither continues nor aborts the request, so it stays open for as long as the test likes.
  // Calling arrive lets the latest one through.
  await page.route(/HelpPage.*js/, (script) => {
    arrive = () => script.continue()
  })
  await page.goto('/')
  await client.signIn('Theo')
  await openFromMenu(page, 'Work Requests')
  async function askForHelp() {
    await page.getByRole('button', { name: 'Profile' }).click()
    await page.getByText('Help', { exact: true }).click()
  }
  const lost = page.waitForRequest(/HelpPage.*js/)
  await askForHelp()
  await lost
  await page.clock.fastForward(10_000)
  await expect(page.getByText('This page could not be loaded')).toBeVisible()
  await expect(page.getByRole('list', { name: 'Work Requests', exact: true }).getByRole('link').first()).toBeVisible()

  await arrive()
  await askForHelp()
  await expect(page).toHaveTitle('Help | Vantrel')
})
