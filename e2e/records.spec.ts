/*
 * Works with lists and records as different people do: by touch, by keyboard alone, with
 * half-finished input, in a distant time zone and without the right to a card. What ties the tests
 * together is that nothing gets lost or changed by accident: unsaved input is guarded by a
 * question, a wrong date stays flagged, Delete has to be confirmed and an untouched record is
 * stored as it was read. Tests made for one kind of device skip the other, and each signs in for
 * itself, as there is no common setup.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, openFromMenu, saveRecord, test } from './client'

/** Presses Tab until the element has the focus, as a person without a mouse does. */
async function tabTo(page: Page, target: Locator) {
  // Tabbing before the element is there could carry the focus past its place.
  await expect(target).toBeVisible()
  // contains also accepts the focus on something inside the target. The loop sets no limit, so a
  // target that Tab can't reach shows up as the test's timeout.
  while (!(await target.evaluate((element) => element.contains(document.activeElement)))) {
    await page.keyboard.press('Tab')
  }
}

test('a technician finds a task, changes it and sees it changed in the list', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Done with the thumb; below with the keyboard.')
  await page.goto('/')
  await client.signIn('Theo')
  await openFromMenu(page, 'My Tasks')

  const list = page.getByRole('list', { name: 'My Tasks' })
  const tasks = list.getByRole('link')
  // Takes the number from whatever task comes last, so no record is fixed here. The search must
  // then leave one row, which needs a request with a single task in this list.
  const request = (await tasks.last().innerText())?.match(/WR-\d+/)?.[0] ?? ''
  await page.getByRole('searchbox', { name: 'Search' }).fill(request)
  await page.keyboard.press('Enter')
  await expect(tasks).toHaveCount(1)
  await tasks.click()

  await page.getByLabel('Task', { exact: true }).fill('Look at it twice')
  await saveRecord(page)
  // The device's own Back button.
  await page.evaluate('phoneShell.back()')
  // One element in the array means that the search is still applied after going back: the list has
  // that one row, with its new text.
  await expect(tasks).toHaveText([/Look at it twice/])
})

test('nobody loses what they have typed by going back or signing out', async ({ page, client, isMobile }) => {
  test.skip(!isMobile, 'Done with the thumb.')
  await page.goto('/')
  await client.signIn('Theo')
  const tasks = page.getByRole('list', { name: 'My Tasks' }).getByRole('link')
  await tasks.first().click()
  const notes = page.getByLabel('Notes')
  await notes.fill('Terminals corroded')

  // However often the device's own Back button is pressed.
  for (let press = 1; press <= 2; press++) {
    // Passed as a string, the expression is evaluated in the page, where phoneShell is a global
    // that the test's own types needn't know.
    await page.evaluate('phoneShell.back()')
    await page.getByRole('alertdialog', { name: 'Leave without saving?' }).getByRole('button', { name: 'Stay' }).click()
    // The question has to be gone before the next press, or the second round could find the first
    // one's dialog and prove nothing.
    await expect(page.getByRole('alertdialog')).toHaveCount(0)
  }
  await page.getByRole('button', { name: 'Profile' }).click()
  await page.getByText('Sign out').click()
  await page.getByRole('button', { name: 'Stay' }).click()
  // Choosing to stay also closes the profile from which the sign-out was started, so the form is
  // in front again.
  await expect(page.getByRole('dialog', { name: 'Profile' })).toHaveCount(0)
  await expect(page.getByRole('alertdialog')).toHaveCount(0)
  await expect(notes).toHaveValue('Terminals corroded')

  await page.evaluate('phoneShell.back()')
  await page.getByRole('button', { name: 'Leave' }).click()
  await tasks.first().click()
  // Empty after reopening the same task: leaving dropped the text, and none of the earlier
  // attempts to leave had stored it.
  await expect(notes).toHaveValue('')
})

test('a manager changes a work order with the keyboard alone', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'Without a keyboard.')
  await page.goto('/')
  await client.signIn('Maya')
  await expect(page).toHaveTitle('Assets | Vantrel')

  await tabTo(page, page.getByRole('button', { name: 'Menu' }))
  await page.keyboard.press('Enter')
  // No field is named here, so this works only if opening the menu has put the focus where text
  // can be typed.
  await page.keyboard.type('work orders')
  await tabTo(page, page.getByRole('navigation', { name: 'Menu' }).getByRole('link', { name: 'Work Orders' }).last())
  await page.keyboard.press('Enter')

  const first = page.getByRole('list', { name: 'Work Orders' }).getByRole('link').first()
  await expect(first).toContainText('WO-')
  // Remembered before the change, so that the order can be found again by its number, wherever it
  // then stands in the list.
  const name = (await first.innerText()).match(/WO-\d+/)?.[0] ?? ''
  await tabTo(page, first)
  await page.keyboard.press('Enter')

  const site = page.getByRole('combobox', { name: 'Site' })
  await tabTo(page, site)
  // With the focus on the lookup, typing and Enter are enough to choose a site; no click opens it
  // first.
  await page.keyboard.type('airport')
  await page.keyboard.press('Enter')
  await expect(site).toHaveText(/Airport Garage/)
  await tabTo(page, page.getByRole('button', { name: 'Save' }))
  await page.keyboard.press('Enter')
  await expect(page.getByText('Saved successfully')).toBeVisible()

  await page.goBack()
  await expect(page.getByRole('link', { name })).toHaveText(/Airport Garage/)
})

test('typed numbers and dates are taken for what they are, or refused', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'Without a keyboard.')
  await page.goto('/#/mobile/cards/vehicleintakes-list')
  await client.signIn('Alice')
  await page.getByRole('listitem').getByRole('link').first().click()
  const hours = page.getByLabel('Engine Hours', { exact: true })
  await hours.click({ clickCount: 3 })
  // The three clicks have selected the old value, so typing replaces it. The text must stay as
  // typed and not turn into 0.5 under the user's hands.
  await page.keyboard.type('.5')
  await expect(hours).toHaveValue('.5')

  const built = page.getByLabel('Built', { exact: true })
  await built.focus()
  // Read as month, day and year this is February 30, a day that doesn't exist. The refusal is
  // expected once the focus moves on.
  await page.keyboard.type('02302024')
  await hours.focus()
  await expect(page.getByText('Must be a complete date')).toBeVisible()
  // Whoever passes it again doesn't mean "none".
  await built.focus()
  await hours.focus()
  await expect(page.getByText('Must be a complete date')).toBeVisible()

  await built.focus()
  await page.keyboard.type('1/3/2027')
  await hours.click()
  await expect(page.getByText('Must be a date, with two digits for day and month')).toBeVisible()
  await page.getByRole('switch').first().click()
  // Coming back with a single click selects what is there, so the 7 replaces .5. Otherwise both
  // would end up in the field, as in .57. The switch is clicked first so that the field is really
  // left and entered anew.
  await hours.click()
  await page.keyboard.type('7')
  await expect(hours).toHaveValue('7')
})

test('Delete asks once, however long its key is held down, and one more Enter deletes nothing', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Without a keyboard.')
  await page.goto('/#/mobile/cards/meter-readings-list')
  await client.signIn('Maya')
  await page.getByRole('listitem').getByRole('link').first().click()
  const command = page.getByRole('navigation', { name: 'Commands' }).getByRole('button', { name: 'Delete' })
  await command.focus()
  // Calling down again without an up counts as a key that repeats because it is held. Those
  // repeats must not press a button in the question that the first one opens.
  for (let press = 0; press < 5; press++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  // The focus starts on Cancel, so one Enter too many closes the question, and the focus returns
  // to the command.
  await expect(page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(command).toBeFocused()
})

test.describe('far from those who wrote the records', () => {
  // Honolulu is ten hours behind UTC. A date kept as midnight UTC falls on the day before there:
  // March 2, 00:00 becomes March 1, 14:00. Saving such a converted date would shift it by a day.
  test.use({ timezoneId: 'Pacific/Honolulu' })

  for (const list of ['vehicleintakes-list', 'assets-list', 'work-orders-list', 'meter-readings-list']) {
    test(`opening and saving a record of ${list} changes nothing`, async ({ page, client }) => {
      // Has to be called before the step that causes the request, since waitForResponse doesn't
      // see answers that have already arrived. The promise is therefore kept and awaited at the
      // end.
      const read = () => page.waitForResponse(/\/\d+\/edit\?/).then((answer) => answer.json())
      // The address is opened before anyone has signed in, and has to lead to the list once Alice
      // has.
      await page.goto(`/#/mobile/cards/${list}`)
      await client.signIn('Alice')
      const stored = read()
      await page.getByRole('listitem').getByRole('link').first().click()
      await saveRecord(page)

      const afterwards = read()
      await page.reload()
      // The reload fetches the record afresh, and the two answers are compared whole, so a change
      // in a field that the form doesn't show would be noticed too.
      expect(await afterwards).toEqual(await stored)
    })
  }
})

test('a card without the right to it says so, and leaves the menu usable', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/vehicleintakes-list')
  await client.signIn('Theo')
  await expect(page.getByText('vehicleintakes-list not allowed')).toBeVisible()
  await openFromMenu(page, 'My Tasks')
  await expect(page).toHaveTitle('My Tasks | Vantrel')
})
