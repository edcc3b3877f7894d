/*
 * Browser tests of the beginning and the end of a work order. Creating one changes its asset as
 * well, and closing one is refused until its task and its request are closed. A second person does
 * that closing in a page of their own, while the first page stays open.
 */
import { choose, expect, openFromMenu, openRecord, save, saveRecord, showBlock, test } from './client'

test('a new work order takes its asset out of service', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Work Orders')
  await page.getByRole('button', { name: 'Add' }).click()
  await choose(page, 'Type', 'External')
  await choose(page, 'Vendor Store', 'Oakridge Truck Service')
  // Going back to Internal has to empty the vendor store and lock it; otherwise an internal order
  // would keep a vendor.
  await choose(page, 'Type', 'Internal')
  const store = page.getByRole('combobox', { name: 'Vendor Store' })
  await expect(store).not.toBeEditable()
  await expect(store).not.toContainText('Oakridge')
  await choose(page, 'Asset', '1101')
  await save(page)
  // Saving asks a question first, and goes through only after Yes.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await expect(page.getByRole('combobox', { name: 'Type', exact: true })).not.toBeEditable()

  await openRecord(page, 'Assets', '1101')
  await expect(page.getByRole('combobox', { name: 'Disposition' })).toHaveText('Out of Service')
})

test('a work order is closed once its work is', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Orders', 'WO-1001')
  await expect(page.getByRole('region', { name: 'Summary' })).toContainText(/Open Tasks:\s*1/)
  await choose(page, 'Status', 'Closed')
  await page.getByRole('option', { name: 'Completed' }).click()
  const openWork = page.getByRole('alert').getByRole('link')
  await expect(openWork).toHaveCount(1)
  await save(page)
  await expect(page.getByText('This Work Order cannot be saved. A Task is still open on this Work Order')).toBeVisible()

  // The address is read while the alert still links to the open request, as the link goes away
  // later.
  const request = (await openWork.getAttribute('href')) ?? ''
  const colleague = await client.invite('Theo', page.url())
  const complete = async () => {
    await choose(colleague, 'Status', 'Closed')
    await colleague.getByRole('option', { name: 'Completed' }).click()
    await saveRecord(colleague)
  }
  await showBlock(colleague, 'Tasks')
  await colleague.getByRole('link', { name: 'Replace the brake pads' }).click()
  await choose(colleague, 'Work Accomplished', 'Replaced')
  // The task is closed before the request that it belongs to.
  await complete()
  await colleague.goto(request)
  await complete()

  // The page still holds the status chosen before the refusal, so saving again is enough.
  await saveRecord(page)
  await expect(openWork).toHaveCount(0)
})
