/*
 * Two sessions run side by side: an administrator builds a security group and a sign-on, and the
 * new user then works with just what the group allows. The rights go in first, then the
 * credentials and the enrolment, because the second session is opened with them and lands on the
 * one list it may see. Later the administrator returns to the group, withdraws a right and finally
 * the membership, while the user's page stays open. A shorter test reads the list of changes in an
 * auditing event down to its end.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, openRecord, pressCommand, saveRecord, test } from './client'

/** By half of what is in sight, and from the end to the beginning. */
function scrollOn(element: Element) {
  // Playwright runs this function inside the page, so it can use nothing but its argument.
  const { scrollTop, scrollHeight, clientHeight } = element
  // With 400 of 1000 pixels in sight the positions are 0, 200, 400, 600 and then 0 again, since
  // 600 + 400 reaches 999. Half steps overlap, so a row cut off at one stop is whole at the next.
  // The one pixel of tolerance is for fractional scroll positions, which may never add up to the
  // full height.
  element.scrollTop = scrollTop + clientHeight >= scrollHeight - 1 ? 0 : scrollTop + clientHeight / 2
}

/** Sets a permission of the group on screen, in the table with that heading. */
async function allow(page: Page, table: string, permission: string, answer: 'Yes' | 'No') {
  const choice = page.getByRole('group', { name: permission, exact: true })
  const grid = page
    .locator('.block')
    .filter({ has: page.getByRole('heading', { name: table }) })
    .getByRole('grid')
  // Only the rows in sight are drawn.
  await expect(async () => {
    // isVisible answers at once without waiting, so a choice that is already drawn is not scrolled
    // away.
    if (!(await choice.isVisible())) await grid.evaluate(scrollOn)
    // The short wait gives the grid time to draw after a scroll. When it runs out, toPass begins
    // the next round, which scrolls further.
    await expect(choice).toBeVisible({ timeout: 100 })
  }).toPass({ intervals: [0] })
  await choice.getByRole('button', { name: answer }).click()
}

/**
 * The outcome is left to the caller, because the same steps end once in success and once in a
 * refusal.
 */
const saveOrder = async (page: Page, notes: string) => {
  await page.getByLabel('Notes', { exact: true }).fill(notes)
  await pressCommand(page, 'Save')
}

test('a new group gives a new sign-on what it allows, until that is taken back', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'Credentials are for the browser.')
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Security Groups')
  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByLabel('Name', { exact: true }).fill('Order Keepers')
  await saveRecord(page)
  await allow(page, 'Objects', 'Work Order: Read', 'Yes')
  await allow(page, 'Objects', 'Work Order: Update', 'Yes')
  await allow(page, 'Cards', 'Work Orders: Has access', 'Yes')
  await allow(page, 'Cards', 'Work Order: Has access', 'Yes')
  await saveRecord(page)
  // The address of the saved group is the way back to it after the work on the person's record.
  const group = page.url()

  await openRecord(page, 'People', 'Carver')
  const credentials = page.getByRole('region', { name: 'Security Credentials' })
  await credentials.getByLabel('Email Address').fill('ben@example.com')
  await credentials.getByRole('button', { name: 'Save' }).click()
  // The first Save goes without a site on purpose: the form has to name the missing one before a
  // user is created.
  await expect(credentials.getByText('Person must have Harbor Street Yard')).toBeVisible()
  await choose(page, 'Which sites?', 'Harbor Street Yard')
  await page.keyboard.press('Escape')
  await credentials.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('New user has been successfully created.')).toBeVisible()

  await page.getByRole('button', { name: 'Add Security Group' }).click()
  const enrolment = page.getByRole('dialog', { name: 'Add Security Group' })
  await choose(page, 'Security Group', 'Order Keepers')
  // Without its year it is no date: the right would never end.
  await enrolment.getByLabel('Expiration Date').pressSequentially('1231')
  await enrolment.getByRole('button', { name: 'Save' }).click()
  await expect(enrolment.getByText('Must be a complete date')).toBeVisible()
  await enrolment.getByLabel('Expiration Date').fill('2099-12-31')
  await enrolment.getByRole('button', { name: 'Save' }).click()
  const groups = page.getByRole('grid', { name: 'Security Groups' })
  await expect(groups.getByRole('row', { name: 'Order Keepers' })).toContainText('12/31/2099')

  const ben = await client.invite('Ben', '/')
  await expect(ben.getByRole('banner').getByRole('heading', { name: 'Work Orders' })).toBeVisible()
  // The group was given Read and Update but no right to create, so the list offers no Add button.
  await expect(ben.getByRole('button', { name: 'Add' })).toBeHidden()
  await ben.getByRole('button', { name: 'Menu' }).click()
  const menu = ben.getByRole('navigation', { name: 'Menu' })
  // An array makes toHaveText ask for exactly one entry. The card 'Work Order' was allowed as
  // well, yet it must not turn up in the menu.
  await expect(menu.getByRole('listitem').or(menu.getByRole('link'))).toHaveText(['Work Orders'])
  await ben.keyboard.press('Escape')
  await ben.getByRole('list', { name: 'Work Orders' }).getByRole('link').first().click()
  await saveOrder(ben, 'By Ben')
  await expect(ben.getByText('Saved successfully')).toBeVisible()

  await page.goto(group)
  await allow(page, 'Objects', 'Work Order: Update', 'No')
  await saveRecord(page)
  // This page has not been reloaded since the right was withdrawn, so Save can still be pressed
  // and the refusal has to arrive as a message.
  await saveOrder(ben, 'Once more')
  await expect(ben.getByText('You are not allowed to update this Work Order.')).toBeVisible()

  await page.getByRole('button', { name: 'Users', exact: true }).click()
  await page.getByRole('button', { name: 'Unenroll ben@example.com' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('No users in group')).toBeVisible()
})

test('an event tells all that was changed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Auditing Events')
  await page.getByRole('list', { name: 'Auditing Events' }).getByRole('link').last().click()
  const changes = page.getByRole('region', { name: 'Changes' })
  await expect(changes.getByText('11 rows')).toBeVisible()
  // End brings the grid to its last rows. The viewport check then shows that the end of the 11
  // rows can be reached, not merely that they are counted.
  await changes.getByRole('grid').press('End')
  await expect(changes.getByRole('row', { name: 'Purchased' })).toBeInViewport()
})
