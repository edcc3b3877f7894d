/*
 * Follows working time from the task, the toolbar clock and the time card. A technician clocks in
 * and out, is asked about a running clock when completing a task or signing out, and adds labor by
 * hand. The tests start signed in as Theo, and the first two make the time service fail once to
 * see that the same step can be repeated.
 */
import type { Page } from '@playwright/test'
import { choose, expect, logIn, openFromMenu, openProfile, pressCommand, saveRecord, test } from './client'

const timeOf = (page: Page) => page.locator('[data-title="Time"]')
/**
 * Open at the end, so it finds the button in both states: "Timeclock" and "Timeclock, clocked in".
 */
const toolbarClock = (page: Page) => page.getByRole('button', { name: /^Timeclock/ })

async function openTask(page: Page, name: string) {
  await openFromMenu(page, 'My Tasks')
  await page.getByRole('link', { name }).first().click()
  await timeOf(page).scrollIntoViewIfNeeded()
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Theo')
})

test('a technician clocks in on a task, which begins it, and out again', async ({ page, client }) => {
  await openTask(page, 'Replace the bulb')
  // Left unsaved on purpose. Clocking in changes the task to In Progress, and that update must not
  // wipe out the note.
  await page.getByLabel('Notes').fill('Socket is rusty')
  await expect(timeOf(page).getByText('No items to display.')).toBeVisible()
  await expect(timeOf(page).getByRole('button', { name: 'Add' })).toBeHidden()

  await client.behave({ fail: { 'personnel/timemanagers': 500 } })
  // A failed attempt must leave the button in place, because the same press has to work once the
  // service is back.
  await timeOf(page).getByRole('button', { name: 'Clock In' }).click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()

  await timeOf(page).getByRole('button', { name: 'Clock In' }).click()
  await expect(page.getByText('Clocked into Task!')).toBeVisible()
  await expect(toolbarClock(page)).toHaveAccessibleName('Timeclock, clocked in')
  await expect(timeOf(page).getByRole('link', { name: /Lindqvist.*Theo/ })).toBeVisible()
  await expect(page.getByRole('combobox', { name: 'Disposition' })).toHaveText('In Progress')
  await expect(page.getByLabel('Notes')).toHaveValue('Socket is rusty')

  await timeOf(page).getByRole('button', { name: 'Clock Out' }).click()
  await expect(page.getByText('Clocked out!')).toBeVisible()
  // A plain string has to match the whole name, so this fails as long as "clocked in" is still
  // added.
  await expect(toolbarClock(page)).toHaveAccessibleName('Timeclock')
  await expect(timeOf(page).getByRole('link', { name: /Lindqvist.*Theo.* 0$/ })).toBeVisible()
})

test('whoever completes their task or signs out is asked whether to clock out', async ({ page, client }) => {
  const question = page.getByRole('alertdialog', { name: 'You are still clocked in' })
  await openTask(page, 'Replace the bulb')
  await timeOf(page).getByRole('button', { name: 'Clock In' }).click()
  // Waits until the clock is known to run, as completing the task sooner might not bring up the
  // question.
  await expect(toolbarClock(page)).toHaveAccessibleName('Timeclock, clocked in')
  await choose(page, 'Work Accomplished', 'Replaced')
  await pressCommand(page, 'Complete and Close Task')
  await expect(question).toContainText('Replace the bulb')
  await expect(question.getByRole('button', { name: 'Clock Out' })).toBeFocused()
  // Keeps the clock running, which the second half needs: signing out asks the same question only
  // because of it.
  await question.getByRole('button', { name: 'Stay Clocked In' }).click()

  await openProfile(page, 'Theo Lindqvist')
  await page.getByText('Sign out').click()
  await client.behave({ fail: { 'personnel/timemanagers': 500 } })
  await question.getByRole('button', { name: 'Clock Out' }).click()
  // When clocking out fails, signing out stops too. Theo is still signed in and has to press Sign
  // out again.
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  await page.getByText('Sign out').click()
  await question.getByRole('button', { name: 'Clock Out' }).click()
  await expect(logIn(page)).toBeVisible()
})

test('where a site allows it, labor is added by hand for its people, or for others', async ({ page }) => {
  await openTask(page, 'Change oil and filters')
  await timeOf(page).getByRole('button', { name: 'Add' }).click()
  const technician = page.getByRole('combobox', { name: 'Technician' })
  await expect(technician).toHaveText('Theo Lindqvist')
  await technician.click()
  // Who is chosen stays on offer.
  await expect(page.getByRole('option')).toHaveText(['Dana Reyes', 'Ines Duarte', 'Yuki Tanabe', 'Theo Lindqvist'])
  // Closes the open choices, so that the switch below can be reached.
  await page.keyboard.press('Escape')

  await page.getByLabel('Show People of All Sites').click()
  await technician.click()
  // Ruth Ames isn't among the four people offered before, so she can be chosen only after the
  // switch has widened the list.
  await page.getByRole('option', { name: 'Ruth Ames' }).click()
  await saveRecord(page)
  await page.goBack()
  // The test doesn't scroll here: going back must itself return to the place in the task where the
  // new entry stands.
  await expect(timeOf(page).getByRole('link', { name: /Ames.*Ruth/ })).toBeInViewport()
})

test('a time card tells work on a task from other work', async ({ page }) => {
  await openFromMenu(page, 'My Time Card')
  // The two kinds of entry are each other's opposite: Training has an activity and no work order,
  // while work on a task shows its work order and no activity.
  await page.getByRole('link', { name: 'Training' }).click()
  await expect(page.getByRole('combobox', { name: 'Activity' })).toHaveText(/Training/)
  await expect(page.getByText('Work Order', { exact: true })).toBeHidden()
  await page.goBack()

  await page.getByRole('link', { name: 'Change oil and filters' }).first().click()
  await expect(page.getByText('WO-1013')).toBeVisible()
  await expect(page.getByRole('combobox', { name: 'Activity' })).toBeHidden()
})
