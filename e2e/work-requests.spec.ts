/*
 * Browser tests of the life of a work request: closing it, tying it to a PM interval and adding it
 * to an estimate. In each of them a first save fails, either by a rule about open tasks or because
 * the service is told to fail. The page has to keep what was entered, so that a second save
 * succeeds without entering it again.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, save, saveRecord, showBlock, test } from './client'

/**
 * Closed opens a further choice, from which Completed is taken. Nothing is saved here, so callers
 * can go on to a refusal as well as to a success. The exact names keep apart options and fields
 * that merely contain these words.
 */
async function complete(page: Page) {
  await page.getByRole('combobox', { name: 'Status', exact: true }).click()
  await page.getByRole('option', { name: 'Closed', exact: true }).click()
  await page.getByRole('option', { name: 'Completed', exact: true }).click()
}

test('a request is closed once a colleague has closed its last task', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Requests', 'WR-1002')
  await complete(page)
  await save(page)
  await expect(page.getByText('This Work Request cannot be closed. A Task is still open')).toBeVisible()
  const task = page.getByRole('alert').getByRole('link')
  const address = await task.getAttribute('href')

  // The link's address comes without a leading slash, which is put in front for the colleague's
  // page.
  const colleague = await client.invite('Theo', `/${address}`)
  await choose(colleague, 'Work Accomplished', 'Replaced')
  await complete(colleague)
  await saveRecord(colleague)

  // The closed status is still in the form from the refused try, so it is only saved anew.
  await saveRecord(page)
  await expect(task).toBeHidden()
  await expect(page.getByLabel('Completed', { exact: true })).not.toBeEditable()
})

test('a request is tied to a PM interval for good', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Requests', 'WR-1047')
  const block = await showBlock(page, 'PM Interval')
  const interval = block.getByRole('combobox', { name: 'PM Interval' })
  await interval.click()
  await page.getByRole('option').filter({ hasText: 'Annual Inspection' }).click()
  await expect(block).toContainText(/Due Date:\s*\d/)

  await client.behave({ fail: { 'maintenance/workrequests': 500 } })
  const tie = block.getByRole('button', { name: 'Save PM Interval' })
  await tie.click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  // The chosen interval outlasts the failure, so the same button tries again.
  await tie.click()
  await expect(page.getByText('PM Interval saved successfully')).toBeVisible()
  await expect(tie).toBeHidden()

  // The reload shows what was stored rather than what the form remembers; from now on the interval
  // can only be read.
  await page.reload()
  await block.scrollIntoViewIfNeeded()
  await expect(interval).toHaveText('Annual Inspection, Truck Inspection')
  await expect(interval).toHaveAttribute('aria-readonly', 'true')
  await page.getByRole('combobox', { name: 'Status', exact: true }).click()
  await page.getByRole('option', { name: 'Closed', exact: true }).click()
  // Seeing one option first makes sure that the list is open. Otherwise the missing one below
  // could just be late.
  await expect(page.getByRole('option', { name: 'Not Needed' })).toBeVisible()
  await expect(page.getByRole('option', { name: 'Repair Unnecessary' })).toBeHidden()
})

test('a request that is added to an estimate belongs to it, also when that takes two tries', async ({
  page,
  client,
  isMobile,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Estimates', 'WE-305')
  const requests = page.getByRole('region', { name: 'Work Requests' })
  // The block shows once it is in sight, so this is needed again after coming back to the
  // estimate.
  const scrollDown = () => page.locator('[data-title="Work Requests"]').scrollIntoViewIfNeeded()
  await scrollDown()
  await expect(requests.getByRole('listitem')).toHaveCount(1)
  await requests.getByRole('button', { name: 'Add Work Request' }).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByRole('combobox', { name: 'Asset' })).toHaveAttribute('aria-readonly', 'true')
  // Its number comes by itself.
  if (!isMobile) await expect(page.getByLabel('Description')).toBeFocused()
  await page.getByLabel('Description').fill('Replace the mirror')
  await choose(page, 'Priority', 'Normal')

  // Only the tie between the two records fails: the request itself is saved, and the message has
  // to say what is missing.
  await client.behave({ fail: { 'maintenance/workrequestworkestimatemappings': 500 } })
  await save(page)
  await expect(page.getByText('not yet part of its Work Estimate')).toBeVisible()
  await client.behave()
  // Listening starts before the save, as a quick answer would be missed otherwise. Going back
  // waits for it, so that the estimate is read with its new request.
  const added = page.waitForResponse(/mappings\/create/i)
  await save(page)
  await added
  await expect(page.getByRole('button', { name: 'Create External Work Order' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Create Work Estimate' })).toBeHidden()
  await page.getByRole('button', { name: 'Back' }).click()
  await scrollDown()
  await expect(requests.getByRole('listitem')).toHaveCount(2)
  await expect(requests).toContainText('Replace the mirror')
})
