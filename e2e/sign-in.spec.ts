/*
 * Signing in and out is driven as a person meets it, from the login page through the authorization
 * server and back. On the desktop that server opens in a window of its own, while phones take
 * another way, so several tests skip one of the two or branch on isMobile. Most disturbances are
 * set with client.behave and stay until the next call replaces them. The tests then look for two
 * things: that the page tells what went wrong, and that the next attempt works without further
 * help.
 */
import type { Response } from '@playwright/test'
import { expect, expectEndOfSession, logIn, openProfile, test } from './client'

/**
 * The full name is used both to sign in and to recognise the profile afterwards. The role appears
 * just in the title of the test.
 */
const people = {
  'Dana Reyes': 'Driver',
  'Theo Lindqvist': 'Technician',
  'Maya Okafor': 'Fleet Manager',
  'Piotr Zielak': 'Parts Clerk',
  'Alice Novak': 'Administrator',
}

for (const [name, role] of Object.entries(people)) {
  test(`${name}, ${role}, signs in, comes back and signs out`, async ({ page, client }) => {
    await page.goto('/')
    await client.signIn(name)
    await openProfile(page, name)
    // The profile must still be there after a reload, so the sign-in outlives the page.
    await page.reload()
    await openProfile(page, name)

    await client.signOut()
    await page.reload()
    // The authorization server asks again who is there.
    await expect((await client.openSignIn()).getByText('Who is signing in?')).toBeVisible()
  })
}

// Three ways in which the server never gets a confirmed sign-out. The person must be signed out
// here all the same.
for (const end of ['that nobody confirms', 'taken back at the server', 'without a connection']) {
  test(`after a sign-out ${end} the next person is asked who is there`, async ({ page, context, client, isMobile }) => {
    await page.goto('/')
    await client.signIn('Dana')
    await openProfile(page, 'Dana Reyes')

    await context.setOffline(end === 'without a connection')
    // Just one case on the desktop needs the new window, and its event must be awaited before the
    // click. Otherwise the page itself is taken, and awaiting a plain value does no harm.
    const asked = isMobile || end !== 'taken back at the server' ? page : page.waitForEvent('popup')
    await page.getByText('Sign out').click()
    if (end === 'taken back at the server')
      await (await asked).getByRole('link', { name: 'No, stay signed in' }).click()
    // On a phone the unanswered question is left with its Close button.
    if (isMobile && end === 'that nobody confirms') await page.getByRole('button', { name: 'Close' }).click()
    await expect(logIn(page)).toBeVisible()
    // The connection has to be back before the reload, which could not load the page without it.
    await context.setOffline(false)
    await page.reload()
    // Even where the person chose to stay signed in at the server, it must ask again and not let
    // the last one straight back in.
    await expect((await client.openSignIn()).getByText('Who is signing in?')).toBeVisible()
  })
}

test('a sign-out ends the same person’s sign-in in every tab, and the next sign-in brings all back', async ({
  page,
  context,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'The app has no tabs.')
  await page.goto('/')
  await client.signIn('Theo')
  await openProfile(page, 'Theo Lindqvist')
  const tab = await context.newPage()
  await tab.goto('/')
  await openProfile(tab, 'Theo Lindqvist')

  await client.signOut()
  // Nothing was done in this tab. It has to follow the sign-out of the other one by itself.
  await expect(logIn(tab)).toBeVisible()
  await expect(tab.getByText('Theo Lindqvist')).toHaveCount(0)

  await client.signIn('Theo')
  await openProfile(page, 'Theo Lindqvist')
  // The tab is told that it has gained focus, and should then find the new sign-in without a login
  // of its own.
  await tab.evaluate(() => window.dispatchEvent(new Event('focus')))
  await expect(tab.getByRole('button', { name: 'Menu' })).toBeVisible()
})

test('a sign-in ends well in a window that the authorization server has cut off', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'The app watches its windows itself.')
  await client.behave({ isolatesSignIn: true })
  await page.goto('/')
  const popup = await client.openSignIn()
  // To the page that opened it, a window cut off like this looks closed. Two seconds of real time
  // give the page the chance to take that for a cancelled sign-in, which it must not do.
  await page.waitForTimeout(2_000)
  await expect(page.getByText('Signing in…')).toBeVisible()
  await popup.getByRole('link', { name: 'Theo' }).click()
  await openProfile(page, 'Theo Lindqvist')
})

test('a person lands on the page that was asked for', async ({ page, client }) => {
  await page.goto('/#/mobile/help')
  // The address asked for has to survive the way through the login page, since nothing navigates
  // to it again.
  await client.signIn('Theo')
  await expect(page.getByText('Support E-mail:')).toBeVisible()
})

test('a device that has slept for hours goes on; only a refused refresh leads to the login page and back', async ({
  page,
  client,
}) => {
  await page.clock.install()
  // The first token is given a very short life, so that it has run out long before the jump.
  await client.behave({ tokenLifetime: 1 })
  await page.goto('/#/mobile/settings')
  const firstPoll = page.waitForResponse(/NotificationRecipients/)
  await client.signIn('Theo')
  await expect(page.getByText('App Version:')).toBeVisible()
  // The first poll is over before the clock moves, so a later one cannot be mistaken for it.
  await firstPoll
  // Tokens issued from here on have their usual life again, or the refreshed one would run out
  // just as fast.
  await client.behave()

  const refreshed = page.waitForResponse(/connect\/token/)
  // This is two hours in milliseconds. Timers that fall due in between fire at most once, much as
  // after a real sleep.
  await page.clock.fastForward(7_200_000)
  expect((await refreshed).ok()).toBe(true)
  // A poll that such a jump has run over comes again after minutes.
  await expect(async () => {
    const isPoll = (answer: Response) => /NotificationRecipients/.test(answer.url()) && answer.ok()
    // Each round moves the page's clock by five minutes, while this limit of five seconds runs in
    // real time. A poll counts only if it succeeds, which shows that the renewed token is in use.
    const polled = page.waitForResponse(isPoll, { timeout: 5_000 })
    await page.clock.fastForward(300_000)
    await polled
  }).toPass()
  await expect(page.getByText('App Version:')).toBeVisible()

  await client.behave({ refuseSignIn: true, fail: { notifications: 401 } })
  await expectEndOfSession(page)
  await expect(page.getByText('Your sign-in has ended.')).toBeVisible()

  await client.behave()
  await client.signIn('Theo')
  // The settings page is back without any navigation, so the address was kept over the end of the
  // session.
  await expect(page.getByText('App Version:')).toBeVisible()
})

test('a sign-in that is cancelled, refused or takes too long says so and can be tried again', async ({
  page,
  client,
}) => {
  await page.clock.install()
  await page.goto('/')
  await (await client.openSignIn()).getByRole('link', { name: 'Cancel' }).click()
  await expect(page.getByText('Sign in was cancelled.')).toBeVisible()

  await client.openSignIn()
  // The login window stays open and unanswered while two minutes pass on the page's clock.
  await page.clock.fastForward(120_000)
  await expect(page.getByText('Login timed out. Please try again.')).toBeVisible()

  await client.behave({ refuseSignIn: true })
  await client.signIn('Maya')
  await expect(page.getByRole('alert')).toContainText('support')

  await client.behave()
  // The same page is used after a cancelled, a late and a refused attempt, without a reload in
  // between.
  await client.signIn('Maya')
  await openProfile(page, 'Maya Okafor')
})

test('a sign-in ends well without its login page, and no link of others begins or ends one', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Phones are sent back to the app.')
  await page.goto('/')
  const popup = await client.openSignIn()
  // The login address is opened in the page itself, so there is no separate window to hand the
  // result back. The app has to finish the sign-in on its own.
  await page.goto(popup.url())
  await page.getByRole('link', { name: 'Theo' }).click()
  await openProfile(page, 'Theo Lindqvist')
  // The code must not stay in the address once it has been used.
  expect(page.url()).not.toContain('code=')

  // The added query makes this a real page load and not a mere change of the hash. Code and state
  // belong to no sign-in begun here, so the person must remain the same.
  await page.goto('/?link#/auth?code=theirs&scope=openid&state=theirs')
  await openProfile(page, 'Theo Lindqvist')
})

test('a blocked window says so', async ({ page, isMobile }) => {
  test.skip(isMobile, 'The phone shell blocks no windows.')
  // The script runs before those of the page, and null is what a browser returns for a window that
  // it blocks.
  await page.addInitScript(() => (window.open = () => null))
  await page.goto('/')
  await logIn(page).click()
  await expect(page.getByRole('alert')).toContainText('blocked')
  await expect(logIn(page)).toBeEnabled()
})

test('whatever the service answers, the page says so and can be used again', async ({ page, client }) => {
  await page.goto('/')
  // Every round signs in again on the page that the last failure left behind, so the login must
  // have become usable each time.
  for (const answer of [400, 401, 403, 500, 'html'] as const) {
    await client.behave({ fail: { 'uimanagement/navigation': answer } })
    await client.signIn('Dana')
    await expect(page.getByRole('alert'), `after ${answer}`).toContainText('support')
  }
  // Signed in, but without a menu: no address leads past the login page.
  await page.evaluate(() => (location.hash = '#/mobile/settings'))
  await expect(page).toHaveURL(/login\?redirect=\/mobile\/settings/)
  // Here no answer comes at all, which has to be told apart from a bad one by its own message.
  await page.route(/\/api\//, (route) => route.abort())
  await client.signIn('Dana')
  await expect(page.getByRole('alert')).toHaveText('The service could not be reached. Please check your connection.')
})

test('a client that could not be loaded whole says so and can be reloaded', async ({ page }) => {
  // Dropping the requests for this view leaves the rest of the client running, so it can report
  // the failure itself.
  await page.route(/ViewNotFound/, (route) => route.abort())
  await page.goto('/#/page-not-found')
  await expect(page.getByText('This page could not be loaded.')).toBeVisible()
  // The block has to be lifted first, or Reload would meet the same failure.
  await page.unrouteAll()
  await page.getByRole('button', { name: 'Reload' }).click()
  await expect(page.getByRole('heading', { name: 'View Not Found' })).toBeVisible()
})

test('the client can be pointed at another service and back', async ({ page, client, baseURL }) => {
  const { port } = new URL(baseURL ?? '')
  await page.goto('/')
  const home = await page.getByText('Environment:').innerText()

  // The first host is another name with the same port, the second the original one with its label
  // cut off. The loop therefore ends where it began.
  for (const host of [`vantrel.localhost:${port}`, home.replace('Environment: ', '')]) {
    await page.getByText('Environment:').click()
    await page.getByRole('textbox').fill(`http://${host}`)
    await page.getByRole('button', { name: 'Save' }).click()
    await expect(page.getByText(`Environment: ${host}`)).toBeVisible()
  }
  // The address of the authorization server is set separately, to the original host. The reload
  // starts the app with it before the sign-in.
  await page.evaluate((origin) => (localStorage.AuthBaseUrl = origin), `http://${home.replace('Environment: ', '')}`)
  await page.reload()
  await client.signIn('Piotr')
  await openProfile(page, 'Piotr Zielak')
})

test('the back button closes what is open, goes back, and asks before it leaves the app', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(!isMobile, 'Desktops have none.')
  // The string is evaluated in the page, where phoneShell is a global.
  const back = () => page.evaluate('phoneShell.back()')
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await page.goto('/')
  await client.signIn('Dana')
  await openProfile(page, 'Dana Reyes')
  await back()
  await expect(page.getByRole('dialog')).toBeHidden()

  await openProfile(page, 'Dana Reyes')
  await page.getByText('Help').click()
  await expect(page.getByText('Support E-mail:')).toBeVisible()
  await page.getByRole('button', { name: 'Menu' }).click()
  await expect(menu).toBeVisible()
  await back()
  await expect(menu).toBeHidden()
  await expect(page.getByText('Support E-mail:')).toBeVisible()
  // With the menu already closed, the same button now leaves the help page for the list where the
  // person started.
  await back()
  await expect(page).toHaveURL(/my-assets/)

  await back()
  await back()
  await expect(page.getByText('Are you sure you want to exit?')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()
  // Cancel must leave the person in the app, on the same list.
  await expect(page).toHaveURL(/my-assets/)
})
