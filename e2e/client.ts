import { test as base, expect, type Page } from '@playwright/test'
import type { Behaviour } from '../sample-service/fleet'

export interface Client {
  /** Where this test's fleet answers, and shows the pages that ask their own host. */
  origin: string
  /** Makes things go wrong in the service from now on; without an argument all is well again. */
  behave: (behaviour?: Behaviour) => Promise<void>
  /** Presses the log-in button and chooses a person on the authorization server's page. */
  signIn: (person: string) => Promise<void>
  /** Signs out from the open profile, and ends the session at the authorization server, which asks whether to do so. */
  signOut: () => Promise<void>
  /** The page of a colleague, who signs in with a browser of their own, at the address. */
  invite: (person: string, address: string) => Promise<Page>
  /** The page of the authorization server, once the log-in button has been pressed. */
  openSignIn: () => Promise<Page>
}

export const logIn = (page: Page) => page.getByRole('button', { name: 'Log In to Quenlo Fleet Maintenance' })

export async function openFromMenu(page: Page, entry: string) {
  await page.getByRole('button', { name: 'Menu' }).click()
  const menu = page.getByRole('navigation', { name: 'Menu' })
  // A favorite stands there twice.
  await menu.getByRole('link', { name: entry, exact: true }).first().click()
  // The screen before has a search and commands, too.
  await expect(page.getByRole('banner').getByRole('heading', { name: entry, exact: true })).toBeVisible()
  // Until it has gone, its entries could be taken for links of the screen.
  await expect(menu).toBeHidden()
}

/** Finds a record in its list, by the text of its row. */
export async function openRecord(page: Page, list: string, sought: string, row: string | RegExp = sought) {
  await openFromMenu(page, list)
  const search = page.getByRole('searchbox', { name: 'Search' })
  await search.fill(sought)
  await search.press('Enter')
  const rows = page.getByRole('list', { name: list, exact: true }).getByRole('link')
  // Until the answer is there, another record may take a row's place under the finger.
  await expect(rows.filter({ hasNotText: sought })).toHaveCount(0)
  await rows.filter({ hasText: row }).first().click()
}

/** Scrolls to a block of the screen, which is made as it comes into view. */
export async function showBlock(page: Page, title: string) {
  const block = page.locator(`[data-title="${title}"]`).filter({ visible: true })
  // What loads above it may push it out of view again.
  await expect(async () => {
    await block.scrollIntoViewIfNeeded({ timeout: 1_000 })
    await expect(block.getByRole('status', { name: 'Loading' })).toHaveCount(0, { timeout: 1_000 })
  }).toPass({ intervals: [0] })
  return block
}

/** Takes what a drop-down offers under that name. */
export async function choose(page: Page, field: string, option: string) {
  await page.getByRole('combobox', { name: field, exact: true }).first().click()
  await page.getByRole('option', { name: option }).first().click()
}

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

export const save = (page: Page) =>
  page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Save' }).click()

/** Presses what stands at the foot of a screen. */
export async function pressCommand(page: Page, name: string) {
  const command = page.getByRole('button', { name, exact: true })
  const entry = page.getByRole('menuitem', { name })
  // A command shows once its own reads are answered. Others that show later may push it behind "More".
  await expect(async () => {
    if (!(await command.isVisible()) && !(await entry.isVisible()))
      await page.getByRole('button', { name: 'More', exact: true }).click({ timeout: 2_000 })
    await command.or(entry).filter({ visible: true }).click({ timeout: 5_000 })
  }).toPass()
}

/** What has been said must not count for what comes next, and would stay for seconds. The focus stays where it is. */
export const closeToasts = (page: Page) =>
  page
    .locator('.toast.success')
    .getByRole('button', { name: 'Close' })
    .evaluateAll((buttons: HTMLElement[]) => buttons.forEach((button) => button.click()))

/** Lets minutes pass until the client asks for the log-in. It repeats a request that such a jump has run over. */
export const expectEndOfSession = (page: Page) =>
  expect(async () => {
    await page.clock.fastForward(300_000)
    await expect(logIn(page)).toBeVisible({ timeout: 2_000 })
  }).toPass()

/** Waits until the page says that the record is saved. */
export async function saveRecord(page: Page) {
  // What is said of a meter reading may end with it, too.
  const outcome = page.getByText('Saved successfully').first()
  await closeToasts(page)
  await expect(outcome).toBeHidden()
  await save(page)
  await expect(outcome).toBeVisible()
}

/** Opens the profile, which says who is signed in and lets them sign out. */
export async function openProfile(page: Page, person: string) {
  await page.getByRole('button', { name: 'Profile' }).click()
  await expect(page.getByRole('dialog', { name: 'Profile' }).getByText(person)).toBeVisible()
}

/** The end of an older session may have a window, too, which closes by itself. */
const showsSignIn = (popup: Page) =>
  popup.waitForURL(/connect\/authorize/).then(
    () => true,
    () => false,
  )

/** The client with a fleet of its own, so that tests side by side never see each other's data. */
export const test = base.extend<{ client: Client }>({
  client: async ({ page, browser, request, baseURL, isMobile }, use, { testId, retry }) => {
    const service = new URL(baseURL ?? '')
    // What a failed try has changed is no start for the next one.
    service.hostname = `vantrel-${testId}-${retry}.localhost`

    const useFleet = (page: Page) =>
      page.addInitScript((origin) => {
        localStorage.ApiBaseUrl ??= `${origin}/api`
        localStorage.AuthBaseUrl ??= origin
      }, service.origin)
    await useFleet(page)

    const colleagues: Page[] = []

    async function openSignIn(page: Page) {
      // A phone shows it inside the app, a desktop in a window of its own.
      const shown = isMobile ? page : page.waitForEvent('popup', showsSignIn)
      await logIn(page).click()
      return shown
    }

    async function signIn(page: Page, person: string) {
      await (await openSignIn(page)).getByRole('link', { name: person }).click()
    }

    await use({
      origin: service.origin,
      openSignIn: () => openSignIn(page),
      signIn: (person) => signIn(page, person),
      async signOut() {
        const asked = isMobile ? page : page.waitForEvent('popup')
        await page.getByText('Sign out').click()
        // Only people who are clocked in are asked.
        const stay = page.getByRole('button', { name: 'Stay Clocked In' })
        stay.click({ timeout: 10_000 }).catch(() => {})
        await (await asked).getByRole('link', { name: 'Yes' }).click()
        await expect(logIn(page)).toBeVisible()
      },
      async invite(person, address) {
        const colleague = await browser.newPage()
        colleagues.push(colleague)
        await useFleet(colleague)
        await colleague.goto(address)
        await signIn(colleague, person)
        return colleague
      },
      async behave(behaviour = {}) {
        // Only browsers know that every name under "localhost" is this machine.
        const answer = await request.post('/sample/behaviour', { data: behaviour, headers: { host: service.host } })
        expect(answer.ok()).toBe(true)
      },
    })
    // Their pages would go on asking for messages beside the tests that follow.
    for (const colleague of colleagues) await colleague.close()
  },
})

export { expect }
