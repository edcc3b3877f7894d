/*
 * Two people keep the same records open in separate sessions and save different fields one after
 * the other. Each page was loaded before the other's save, so it still holds old values of the
 * fields it did not touch, and those must not overwrite the new ones. This is tried on a task with
 * its checklist, on its work request and on a work order, with reloads to show what was really
 * stored.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, saveRecord, test } from './client'

const notes = (page: Page) => page.getByLabel('Notes', { exact: true }).first()
const description = (page: Page) => page.getByLabel('Description')

/** It stands below the form, and shows once it has come into sight. */
async function openChecklist(page: Page) {
  const block = page.locator('[data-title="Checklists"]')
  await block.scrollIntoViewIfNeeded()
  const row = block.locator('[aria-expanded]').filter({ hasText: 'Brake Check' })
  await expect(async () => {
    // The row is pressed only while it is closed, because a retry would otherwise fold it up
    // again.
    if ((await row.getAttribute('aria-expanded')) === 'false') await row.click()
    await expect(page.getByRole('list', { name: 'Brake Check' })).toBeVisible({ timeout: 1000 })
  }).toPass()
  return block
}

test('two colleagues do the same work, and both find all of theirs', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Tasks', 'brake', /brake.*In Progress/)
  const theo = await client.invite('Theo', page.url())

  // One task with its checklist.
  await notes(page).fill('Rear axle, too')
  await choose(theo, 'Work Accomplished', 'Replaced')
  await saveRecord(theo)
  // Her page still has the old value for Work Accomplished. The check after the reload shows that
  // 'Replaced' has survived this save.
  await saveRecord(page)
  const [hers, his] = await Promise.all([openChecklist(page), openChecklist(theo)])
  const press = (block: typeof hers, name: string) => block.getByRole('button', { name, exact: true }).click()
  await press(hers, 'Start Brake Lines')
  await press(hers, 'Complete Brake Lines')
  await press(his, 'Start Parking Brake')
  await press(his, 'Complete Parking Brake')
  // Brake Lines was completed in her window, so his can report the whole list as completed only if
  // it counts her step, too.
  await expect(his.getByRole('button', { name: 'Brake Check is completed' })).toBeVisible()

  // Its work request, while the task is being saved once more.
  await theo.getByRole('button', { name: /^Open WR-/ }).click()
  await description(theo).fill('Squeals and smells')
  await saveRecord(theo)
  await notes(page).fill('Both axles')
  await saveRecord(page)
  await page.reload()
  await expect(notes(page)).toHaveValue('Both axles')
  await expect(page.getByRole('combobox', { name: 'Work Accomplished' }).first()).toContainText('Replaced')
  await theo.reload()
  await expect(description(theo)).toHaveValue('Squeals and smells')

  // One work order.
  await openRecord(page, 'Work Orders', 'WO-1001')
  // He opens the order before she types, so both start from the same state.
  await theo.goto(page.url())
  await notes(page).fill('Ask for the keys')
  await choose(theo, 'Disposition', 'Scheduled')
  await saveRecord(theo)
  await saveRecord(page)
  // One reload is enough, since his page then has to show her note beside his own disposition.
  await theo.reload()
  await expect(notes(theo)).toHaveValue('Ask for the keys')
  await expect(theo.getByRole('combobox', { name: 'Disposition' })).toHaveText('Scheduled')
})
