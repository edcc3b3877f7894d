/*
 * Several people use one browser in turn, and nothing of one may reach the next. What is followed
 * are stored windows, text typed but not saved, other tabs, and the menu, search and history left
 * behind. One helper catches the settings that arrive during a sign-in, another makes the service
 * refuse the session until the page gives it up. Tests that end a session this way install the
 * fake clock before the first page is loaded, so that the app's timers run on it from the start.
 */
import type { Page } from '@playwright/test'
import { type Client, expect, expectEndOfSession, logIn, openProfile, openRecord, saveRecord, test } from './client'

const place = { x: 0, y: 0, w: 300, h: 200, parameters: null }
/**
 * One card and one floating window in the form in which they are stored. The title 'Late Work' is
 * what the test looks for later, as a window that must not open.
 */
const boards = [
  {
    default: true,
    name: 'Default',
    cards: [{ name: 'parts-list', title: 'My Parts', ...place }],
    floats: [{ name: 'work-orders-list', title: 'Late Work', ...place }],
  },
]

/** What the service holds of the person who signs in, and the rights that they have there. */
async function signInWithDashboards(page: Page, signIn: () => Promise<void>) {
  // The answer is awaited from before the sign-in, because it comes in the course of it.
  const answered = page.waitForResponse(/settings\/summary/)
  await signIn()
  const answer = await answered
  const settings: { key: string; settingId: number; value: string }[] = await answer.json()
  const setting = settings.find(({ key }) => key === 'dashboards')
  // The header of the app's own request is taken over, so that a test can write to the service as
  // this person.
  const { authorization } = await answer.request().allHeaders()
  // The value is itself a JSON string. Without a stored setting, 'null' is parsed instead and the
  // value is null.
  return { setting, authorization, value: JSON.parse(setting?.value ?? 'null') }
}

test('windows that are kept for elsewhere neither open here nor change', async ({ page, client }) => {
  await page.goto('/')
  const { setting, authorization } = await signInWithDashboards(page, () => client.signIn('Alice'))
  await openProfile(page, 'Alice Novak')
  await page.keyboard.press('Escape')

  // The same person stores other windows from elsewhere meanwhile.
  const status = await page.evaluate(
    async ({ setting, authorization, value }) => {
      // The request is made by hand inside the page, where localStorage knows the service. It goes
      // past the app, which learns nothing of the new value. The token has to be passed in, since
      // a function run in the page cannot reach variables of the test.
      const url = `${localStorage.ApiBaseUrl}/settings/settings/${setting?.settingId}/update`
      const headers = { authorization, 'content-type': 'application/json' }
      // Spreading the setting keeps its key and id and replaces just the value, which stays a
      // string within the JSON body.
      return (await fetch(url, { method: 'PUT', headers, body: JSON.stringify({ ...setting, value }) })).status
    },
    { setting, authorization, value: JSON.stringify(boards) },
  )
  expect(status).toBe(200)

  // No screen begins a record of such a kind yet.
  await page.evaluate(() => {
    // Vue leaves the app on the element it was mounted on, and Pinia keeps its stores by id in _s.
    // That way the store of the running app is called, not a copy of it.
    const { $pinia } = Object(document.querySelector('#app')).__vue_app__.config.globalProperties
    const entity = { entityId: 159, friendlyName: 'Work Request' }
    const parameters = { entity, detailsCard: { name: 'work-request-details' } }
    return $pinia._s.get('dashboards').addFloatToCurrentDashboard({ name: 'entity-creation', parameters })
  })
  // Opening and closing a window changes the app's own dashboards, which is the moment when the
  // stored ones could be overwritten.
  const window = page.getByRole('dialog', { name: 'New Record' })
  await expect(window.getByRole('heading', { name: 'Select Work Request Template' })).toBeVisible()
  await window.getByRole('button', { name: 'Cancel' }).click()
  await expect(window).toBeHidden()

  await openProfile(page, 'Alice Novak')
  await client.signOut()
  // A new sign-in fetches the settings afresh, so this compares what the service holds and not
  // what the page remembers.
  expect((await signInWithDashboards(page, () => client.signIn('Alice'))).value).toEqual(boards)
  await openProfile(page, 'Alice Novak')
  // The profile is opened first to be sure that the app is up; the count of zero would otherwise
  // hold too early.
  await expect(page.getByRole('dialog', { name: 'Late Work' })).toHaveCount(0)
})

/** The service takes neither the token nor what would renew it. */
async function endSession(page: Page, client: Client) {
  await client.behave({ refuseSignIn: true, fail: { notifications: 401 } })
  await expectEndOfSession(page)
  // Without this the next sign-in would be refused as well.
  await client.behave()
}

test('whoever signs in again finds what they had typed, and nobody else does', async ({ page, client }) => {
  await page.clock.install()
  await page.goto('/')
  await client.signIn('Theo')
  await openRecord(page, 'Assets', '1103')
  const notes = page.getByLabel('Notes', { exact: true })
  await notes.fill('Squeals when cold')
  await endSession(page, client)
  // The text must leave the screen with the session, before anyone signs in again.
  await expect(notes).toHaveCount(0)
  await client.signIn('Theo')
  await expect(notes).toHaveValue('Squeals when cold')
  // Saving makes this text the record's own. Anyone may see it from now on, which sets it apart
  // from the next one, which stays a draft.
  await saveRecord(page)

  await notes.fill('For Theo alone')
  await endSession(page, client)
  await client.signIn('Piotr')
  await expect(page).toHaveTitle('Assets | Vantrel')
  await openRecord(page, 'Assets', '1103')
  // The saved text shows, not 'For Theo alone': the draft waits for its owner.
  await expect(notes).toHaveValue('Squeals when cold')
})

test('all tabs are one person’s: whoever signs in interrupts the others, who come back to what they had typed', async ({
  page,
  context,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'The app has no tabs.')
  await page.goto('/')
  await client.signIn('Theo')
  await openProfile(page, 'Theo Lindqvist')
  // A page of the same context shares its storage, so this tab is signed in without a login.
  const leftOver = await context.newPage()
  await leftOver.goto('/')
  await openProfile(leftOver, 'Theo Lindqvist')

  // The client works in the first tab. The second is left alone and still has to notice that its
  // person is gone.
  await client.signOut()
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '1103')
  const notes = page.getByLabel('Notes', { exact: true })
  await notes.fill('For Maya alone')

  // The popup has to be awaited before the click that opens it.
  const popup = leftOver.waitForEvent('popup')
  await logIn(leftOver).click()
  await (await popup).getByRole('link', { name: 'Theo' }).click()
  await openProfile(leftOver, 'Theo Lindqvist')
  // Theo's return in one tab ends Maya's session in the other, and her unsaved note disappears
  // from view.
  await expect(logIn(page)).toBeVisible()
  await expect(notes).toHaveCount(0)

  await client.signIn('Maya')
  await expect(notes).toHaveValue('For Maya alone')
  await expect(logIn(leftOver)).toBeVisible()
  // Nor does a reload turn Theo into Maya.
  await leftOver.reload()
  await expect(logIn(leftOver)).toBeVisible()
})

for (const end of ['signing out', 'the end of the session']) {
  test(`after ${end} the next person sees nothing of the one before`, async ({ page, client }) => {
    await page.clock.install()
    await page.goto('/')
    await client.signIn('Theo')
    const menu = page.getByRole('navigation', { name: 'Menu' })
    // This entry is in Theo's menu and must be missing from that of the next person.
    const ownEntry = menu.getByText('What Drivers Report')
    await page.getByRole('button', { name: 'Menu' }).click()
    await expect(ownEntry).toBeVisible()
    await menu.getByText('Assets').last().click()
    // The screen before has a search, too.
    await expect(page).toHaveTitle('Assets | Vantrel')
    const search = page.getByRole('searchbox', { name: 'Search' })
    await search.fill('1103')
    await page.keyboard.press('Enter')
    await page.getByRole('link', { name: '1103' }).click()
    await expect(page).toHaveTitle(/1103/)
    // Going back leaves a filled search on screen and the record one step ahead in the history,
    // two things that could be left over for the next person.
    await page.getByRole('button', { name: 'Back' }).click()
    await expect(search).toHaveValue('1103')

    if (end === 'signing out') {
      await openProfile(page, 'Theo Lindqvist')
      await client.signOut()
    } else {
      await endSession(page, client)
    }
    await client.signIn('Piotr')

    await expect(page).toHaveTitle('Assets | Vantrel')
    await expect(search).toHaveValue('')
    await page.getByRole('button', { name: 'Menu' }).click()
    // An entry of the new menu is awaited first, so that the missing one is not merely still
    // loading.
    await expect(menu.getByText('Parts').first()).toBeVisible()
    await expect(ownEntry).toHaveCount(0)
    await page.keyboard.press('Escape')

    // Neither direction may bring back the record or the search that was opened before.
    for (const step of ['goForward', 'goBack'] as const) {
      await page[step]()
      await expect(page).toHaveTitle('Assets | Vantrel')
      await expect(search).toHaveValue('')
    }
  })
}
