/*
 * These tests check the rules that tie receipts, returns and orders to each other and to work
 * orders. Each signs in, opens a document by its number, changes it and looks at which fields may
 * still be edited. Where it matters whether something was stored, the page is reloaded or opened
 * again.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, openRecord, save, saveRecord, showBlock, test } from './client'

/**
 * The exact name keeps "Site" or "Type" from matching longer labels that contain the word.
 */
const field = (page: Page, name: string) => page.getByRole('combobox', { name, exact: true })
const total = (page: Page) => page.getByLabel('Total Cost')

test('a receipt of the wrong site is put right, and says so', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Purchase Receipts', 'PO-7406')
  const message = page.getByRole('alertdialog', { name: 'Purchase Receipt' })
  // The message comes up on opening the receipt. By the time it is dismissed the form holds the
  // right site, which can't be edited.
  await expect(message).toContainText('Site (Harbor Street Yard) does not match Purchase Receipt Site (North Depot)')
  await message.getByRole('button', { name: 'OK' }).click()
  await expect(field(page, 'Site')).toHaveText('Harbor Street Yard')
  await expect(field(page, 'Site')).not.toBeEditable()
  await choose(page, 'Storeroom', 'Parts Room')
  await saveRecord(page)

  await page.reload()
  // Once saved, the storeroom is shown together with its site, and it can no longer be chosen
  // either.
  await expect(field(page, 'Storeroom')).toHaveText('Parts Room Harbor Street Yard')
  await expect(field(page, 'Storeroom')).not.toBeEditable()
  // The stored site now matches, so opening the receipt again brings no message.
  await expect(message).toBeHidden()
})

test('a receipt can’t be closed while its order waits for more', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Purchase Receipts', 'PO-7405')
  await expect(total(page)).toHaveValue('$100.80')
  await choose(page, 'Status', 'Closed')
  await save(page)
  const message = page.getByRole('alertdialog', { name: 'Purchase Receipt' })
  await expect(message).toContainText('PO-7405 is not complete yet.')
  await message.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Saved successfully')).toBeHidden()

  // The refused status must not have been stored, so the receipt is read again and still counts as
  // received.
  await page.reload()
  await expect(field(page, 'Disposition')).toHaveText('Received')
})

test('a receipt needs an order for those whose settings say so', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Purchase Receipts')
  await page.getByRole('button', { name: 'Add' }).click()
  // The first save is tried without an order, and the field itself has to be marked as the cause.
  await save(page)
  await expect(field(page, 'Purchase Order')).toHaveAttribute('aria-invalid', 'true')
  await choose(page, 'Purchase Order', 'PO-7401')
  await saveRecord(page)
})

test('what goes back names a work order if it is a service, and shows what it comes to', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Purchase Returns', 'RT-602')
  await expect(field(page, 'Work Order')).toHaveText('WO-1030')
  // The first digit can't be zero, so an empty total of $0.00 would fail here.
  await expect(total(page)).toHaveValue(/^\$[1-9]/)

  await openRecord(page, 'Purchase Returns', 'RT-601')
  await expect(total(page)).toHaveValue('$16.80')
  await expect(field(page, 'Work Order')).not.toBeEditable()
  await choose(page, 'Type', 'Services')
  // The work order can be chosen only while the type is Services. Going back to Parts has to lock
  // the field and also drop WO-941, or a return of parts would keep a work order it can't show as
  // editable.
  await choose(page, 'Work Order', 'WO-941')
  await choose(page, 'Type', 'Parts')
  await expect(field(page, 'Work Order')).not.toBeEditable()
  await expect(field(page, 'Work Order')).not.toContainText('WO-941')
})

test('an order for services can’t be changed once none of its work is open', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Purchase Orders', 'PO-7407')
  await expect(field(page, 'Vendor Store')).toBeEditable()
  // The address is kept because the way to the task leads through two other records.
  const order = page.url()

  // Closing takes two choices: the status, and then Completed from the options that follow. It
  // acts on whichever record is open, first the task and then the request.
  const close = async () => {
    await choose(page, 'Status', 'Closed')
    await page.getByRole('option', { name: 'Completed' }).click()
    await saveRecord(page)
  }
  const requests = await showBlock(page, 'Work Requests')
  await requests.getByRole('link', { name: 'Leaks oil' }).click()
  const request = page.url()
  await (await showBlock(page, 'Tasks')).getByRole('link', { name: 'Weld the oil pan' }).click()
  await choose(page, 'Work Accomplished', 'Replaced')
  await close()
  // The task is closed before its request, and the order is looked at only after both.
  await page.goto(request)
  await close()

  await page.goto(order)
  // Waiting for the vendor's name makes sure that the order has loaded, so the next line doesn't
  // judge a form that is still empty.
  await expect(field(page, 'Vendor Store')).toHaveText('Oakridge Body Shop')
  await expect(field(page, 'Vendor Store')).not.toBeEditable()
})
