/*
 * Checks two status pages, one behind a sign-in and one open to everybody, against services that
 * are made slow, failing or silent. The tests set that behaviour before a page is opened or tried
 * again, then read the state of a service from its row and the totals from the status line. Where
 * silence has to run into a timeout, the page's timeouts are halved before the first navigation.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './client'

/**
 * The state is an image in the row's last cell, so the tests compare its accessible name and not a
 * text.
 */
const stateOf = (page: Page, service: string) =>
  page.getByRole('row', { name: service }).getByRole('cell').last().getByRole('img')
const results = (page: Page) => page.getByRole('status').filter({ hasText: 'Results' })

/** Has the page wait for five seconds where it would for ten. */
const hurry = (page: Page) =>
  page.addInitScript(() => {
    // The original function is kept under its own name, because a call to AbortSignal.timeout
    // inside the replacement would call itself without end. A timeout of 10,000 ms becomes 5,000
    // ms.
    const { timeout } = AbortSignal
    AbortSignal.timeout = (time) => timeout.call(AbortSignal, time / 2)
  })

test('an operator signs in once and sees which services work, are slow or are down', async ({ page, client }) => {
  await hurry(page)
  await client.behave({
    slow: { 'settings/health': 2_500 },
    fail: { 'measures/health': 503, 'security/health': 'unhealthy', 'locations/health': 'silent' },
  })
  await page.goto(`${client.origin}/health/`)
  await page.getByRole('link', { name: 'Alice' }).click()

  // 16 working, 1 degraded and 3 down make 20 services, the number that has to be working after
  // the reload below.
  await expect(results(page)).toHaveText('ResultsWorking16Degraded1Down3')
  const states = {
    Settings: 'Degraded',
    Measures: 'Down',
    Security: 'Down',
    Locations: 'Down',
    'Contact Info': 'Working',
  }
  for (const [service, state] of Object.entries(states)) {
    await expect(stateOf(page, service)).toHaveAccessibleName(state)
  }

  await client.behave()
  await page.reload()
  await expect(results(page)).toHaveText('ResultsWorking20Degraded0Down0')
})

test('a sign-in that comes to nothing says why, and goes on only when asked to', async ({ page, client }) => {
  await hurry(page)
  const problem = page.getByRole('alert')
  const tryAgain = () => page.getByRole('button', { name: 'Try again' }).click()
  // A code and state that this browser never asked for must be turned down before anything else is
  // tried.
  await page.goto(`${client.origin}/health/?code=theirs&state=theirs`)
  await expect(problem).toHaveText('This sign-in was not started here.')

  for (const answer of [500, 'silent'] as const) {
    await client.behave({ fail: { connect: answer } })
    await tryAgain()
    await expect(problem, `after ${answer}`).toContainText('can not be reached')
  }
  await client.behave({ refuseSignIn: true })
  await tryAgain()
  await page.getByRole('link', { name: 'Alice' }).click()
  await expect(problem).toHaveText('The sign-in was refused.')

  await client.behave()
  await tryAgain()
  await page.getByRole('link', { name: 'Cancel' }).click()
  await expect(problem).toHaveText('Sign in was cancelled.')
  // This attempt is left by going back instead of by Cancel, and the earlier message has to be
  // there again.
  await tryAgain()
  await expect(page.getByText('Who is signing in?')).toBeVisible()
  await page.goBack()
  await expect(problem).toHaveText('Sign in was cancelled.')

  await tryAgain()
  await page.getByRole('link', { name: 'Alice' }).click()
  await expect(results(page)).toBeVisible()
  // The code and state of the sign-in must be gone from the address once the results show.
  await expect(page).toHaveURL(`${client.origin}/health/`)
})

test('three services are shown to everybody', async ({ page, client }) => {
  await hurry(page)
  // An 'unhealthy' answer leaves Assets Working on this page, while it makes Security Down on the
  // one with the sign-in. A page of HTML in place of an answer counts as Down.
  await client.behave({
    fail: { 'assets/health': 'unhealthy', 'inventory/health': 'html', 'maintenance/health': 'silent' },
  })
  await page.goto(`${client.origin}/health-check/`)
  // This has to be looked at first: the silent service is Waiting only until its timeout ends, and
  // Down afterwards.
  await expect(stateOf(page, 'Maintenance')).toHaveAccessibleName('Waiting')
  await expect(stateOf(page, 'Assets')).toHaveAccessibleName('Working')
  await expect(stateOf(page, 'Inventory')).toHaveAccessibleName('Down')
  await expect(stateOf(page, 'Maintenance')).toHaveAccessibleName('Down')
})

test('each folder works by itself, however its address ends', async ({ page, client }) => {
  await page.route('https://authdev.vantrel.example/**', (route) => route.abort())
  // A plain host, which also shows a folder's page without the "/" behind it.
  await page.route('**/tools/status/**', (route) => {
    // For example, "health-check" leads to dist/health-check/index.html, while a name with a dot,
    // such as "health/index.html", is taken as it is.
    const name = new URL(route.request().url()).pathname.replace('/tools/status/', '')
    if (!name.startsWith('health')) return route.fulfill({ status: 404 })
    return route.fulfill({ path: `dist/${name}${name.includes('.') ? '' : '/index.html'}` })
  })
  for (const end of ['', '/', '/index.html']) {
    await page.goto(`${client.origin}/tools/status/health-check${end}`)
    await expect(stateOf(page, 'Assets')).toHaveAccessibleName('Working')
    await page.goto(`${client.origin}/tools/status/health${end}`)
    await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  }
})
