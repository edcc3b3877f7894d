/*
 * Receives the parts of an order into a storeroom and follows them to the receipt, the stock, a
 * work order's report and what remains on order. A desktop sets amounts and tasks in a dialog, a
 * phone takes the rest in one step, so each of the two tests skips the other kind of device.
 * expectReceipt reads the receipt that is open right after receiving, and has to come before
 * expectInStock, which leaves through the menu.
 */
import type { Page } from '@playwright/test'
import { expect, openFromMenu, openRecord, pressCommand, showBlock, test } from './client'

async function expectReceipt(page: Page, total: string, parts: RegExp[]) {
  await expect(page).toHaveTitle(/^Purchase Receipt: RC-/)
  await expect(page.getByLabel('Total Cost')).toHaveValue(total)
  await expect((await showBlock(page, 'Parts')).getByRole('link')).toHaveText(parts)
}

/**
 * The lookahead behind the quantity keeps an expected 5 from passing on 58. The row has to begin
 * with the part and name the storeroom and its yard, so stock kept elsewhere isn't taken for it.
 */
async function expectInStock(page: Page, part: string, quantity: number) {
  await openFromMenu(page, 'Quantities on Hand')
  await page.getByRole('searchbox', { name: 'Search' }).fill(part)
  await page.keyboard.press('Enter')
  const row = page.getByRole('listitem').filter({ hasText: new RegExp(`^${part}.*Parts Room\\s*Harbor Street Yard`) })
  // A wide screen goes on with more about the part.
  await expect(row).toHaveText(new RegExp(`Yard\\s*${quantity}(?!\\d)`))
}

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
})

test('half of an order arrives, and goes on to the tasks that wait for it', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'A phone receives all that is on order.')
  await openRecord(page, 'Purchase Orders', 'PO-7403')
  await pressCommand(page, 'Receive Parts')
  const window = page.getByRole('dialog', { name: 'Receive Parts' })
  const receive = window.getByRole('button', { name: 'Receive', exact: true })
  const line = (part: string) => window.getByRole('group', { name: part })
  // A line holds two Quantity fields, its own and the one in this group for the task. That is why
  // the line's own is reached with first().
  const ofTask = (part: string) => line(part).getByRole('group', { name: 'Receive to Task' })
  const giveTo = async (part: string, task: string) => {
    await ofTask(part).getByRole('combobox', { name: 'Task' }).click()
    await page.getByRole('option', { name: task }).click()
  }
  await expect(window.getByRole('combobox', { name: 'Part Storeroom' })).toHaveText('Parts Room, Harbor Street Yard')

  await giveTo('T-1193', 'Replace the tire')
  await line('T-1193').getByLabel('Quantity').first().fill('2')
  // The task's amount follows the line's: 2 arriving gives 2 for the task without typing it.
  await expect(ofTask('T-1193').getByLabel('Quantity')).toHaveValue('2')
  await line('HB-1125').getByLabel('Quantity').first().fill('3')
  await giveTo('HB-1125', 'Replace the bulb')
  await ofTask('HB-1125').getByLabel('Quantity').fill('99')
  await giveTo('DB-1159', 'Replace the bulb')
  const hasCome = line('DB-1159').getByRole('switch', { name: 'Include' })
  // Off and on again drops the task chosen for the line. The third click then leaves DB-1159 out,
  // so the receipt has two lines.
  await hasCome.click()
  await hasCome.click()
  await expect(ofTask('DB-1159').getByRole('combobox', { name: 'Task' })).not.toHaveText('Replace the bulb')
  await hasCome.click()

  await ofTask('T-1193').getByLabel('Quantity').fill('-2')
  await receive.click()
  // HB-1125 still has its 99 at this point, yet the message is about the negative amount: errors
  // in fields are reported before the stock is compared.
  await expect(page.getByText('Please resolve all errors before continuing.')).toBeVisible()
  await ofTask('T-1193').getByLabel('Quantity').fill('2')
  await receive.click()
  // The 43 include the 3 that are arriving: 40 on the shelf and 3 new make 43, and 1 given to the
  // task leaves the 42 checked below.
  await expect(page.getByText('Parts Room only has 43 in stock.')).toBeVisible()
  await ofTask('HB-1125').getByLabel('Quantity').fill('1')
  await client.behave({ delay: 300 })
  await receive.dblclick()
  await client.behave()
  await expectReceipt(page, '$398.85', [/T-1193.*2/, /HB-1125.*3/])

  await openFromMenu(page, 'Purchase Receipts')
  // One link to the order means one receipt, in spite of the double click.
  await expect(page.getByRole('link', { name: 'PO-7403' })).toHaveCount(1)
  // 2 arrive and 2 go to the task, so the stock is 5 as it was before.
  await expectInStock(page, 'T-1193', 5)
  await expectInStock(page, 'HB-1125', 42)

  await openRecord(page, 'Work Order Reports', 'WO-1010')
  const used = page.getByRole('region', { name: 'Parts and Labor' })
  // The array sets the number and order of the rows. DB-1159 is in the filter so that a row for
  // it, though it wasn't received, would be a fourth and fail the check.
  await expect(used.getByRole('row').filter({ hasText: /T-1193|HB-1125|DB-1159/ })).toHaveText([
    // The order had used one before.
    /T-1193.*y1\$/,
    /T-1193.*y2\$/,
    /HB-1125.*y1\$/,
  ])

  await openRecord(page, 'Purchase Orders', 'PO-7403')
  await pressCommand(page, 'Receive Parts')
  // The dialog now proposes what is still outstanding, including the 2 of DB-1159, which was left
  // out the first time.
  for (const [part, left] of Object.entries({ 'T-1193': '2', 'HB-1125': '3', 'DB-1159': '2' })) {
    await expect(line(part).getByLabel('Quantity').first()).toHaveValue(left)
  }
})

test('a phone receives exactly what is still on order', async ({ page, isMobile }) => {
  test.skip(!isMobile, 'A desktop asks what has arrived.')
  await openRecord(page, 'Purchase Orders', 'PO-7405')
  await pressCommand(page, 'Receive Parts')
  // No dialog is filled in on a phone: the command goes straight to a receipt for the 18 and the 8
  // left on order.
  await expectReceipt(page, '$325.20', [/OF-1040.*18/, /AF-1057.*8/])
  await expectInStock(page, 'OF-1040', 58)

  await openRecord(page, 'Purchase Orders', 'PO-7405')
  await pressCommand(page, 'Receive Parts')
  await expect(page.getByText('Nothing is left on order.')).toBeVisible()
})
