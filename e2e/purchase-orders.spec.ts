/*
 * Follows purchasing through the browser: a requisition becomes one order, and the services of an
 * order become receipts. The first test picks lines and amounts in a dialog, gets past a failed
 * request and a double click, then checks the order and the requisition's link to it. The second
 * records which work requests are sent to the server and compares them with the receipts made. The
 * expected numbers follow from one another, PO-7408 before PO-7409 and RC-5206 before RC-5207, so
 * steps that create something can't be reordered.
 */
import { choose, expect, openFromMenu, openRecord, pressCommand, showBlock, test } from './client'

test('what a requisition asks for is ordered once, as far as it is wanted', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Purchase Requisitions', 'PR-3102')
  await pressCommand(page, 'Create Purchase Order')
  const dialog = page.getByRole('dialog', { name: 'Create Purchase Order' })
  const create = dialog.getByRole('button', { name: 'Create', exact: true })
  const include = (part: string) => dialog.getByRole('group', { name: part }).getByRole('switch', { name: 'Include' })
  await choose(page, 'Part Storeroom', 'Small Parts Store')
  const parts = ['BPS-1074', 'BD-1091', 'WB-1108']
  // Space flips the focused switch. After this pass none of the three parts is included, which
  // disables Create; the second pass brings back BPS-1074 and WB-1108, so BD-1091 stays out of the
  // order.
  for (const part of parts) await include(part).press('Space')
  await expect(create).toBeDisabled()
  for (const part of [parts[0], parts[2]]) await include(part).press('Space')
  await dialog.getByRole('group', { name: 'WB-1108' }).getByLabel('Quantity').fill('10')

  // Whoever closes the window with what they have chosen is asked, and a failure takes nothing away.
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Stay' }).click()
  await client.behave({ fail: { 'procurement/purchaseorders/CreatePurchaseOrder': 500 } })
  await create.click()
  // The dialog has to survive the failure with its choices intact, because Create is pressed again
  // below without picking anything anew.
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave({ delay: 300 })
  // The delay leaves time for the second click to land while the first request is pending. A
  // second order would take PO-7409, the number that the services requisition is expected to get
  // further down.
  await create.dblclick()
  await client.behave()
  await expect(page).toHaveTitle(/PO-7408/)
  await expect(page.getByRole('combobox', { name: 'Storeroom' })).toHaveText(/^Small Parts Store/)
  const ordered = (await showBlock(page, 'Parts')).getByRole('link')
  // BPS-1074 keeps the proposed 6 and WB-1108 has the 10 typed in. The array fixes number and
  // order of the links too, so a third one for BD-1091 would fail.
  await expect(ordered).toHaveText([/BPS-1074.*6/, /WB-1108.*10/])

  await page.goBack()
  await expect(page).toHaveTitle(/PR-3102/)
  await expect(page.getByRole('combobox', { name: 'Purchase Order' })).toHaveText('PO-7408')
  // A count of 0 is met at once on a page that is still loading its commands, so the network has
  // to be quiet first. includeHidden also finds a button inside a closed menu.
  await page.waitForLoadState('networkidle')
  await expect(page.getByRole('button', { name: 'Create Purchase Order', includeHidden: true })).toHaveCount(0)

  await openRecord(page, 'Purchase Requisitions', 'PR-3103')
  await pressCommand(page, 'Create Purchase Order')
  // No dialog is filled in for services: the command leads straight to the new order.
  await expect(page).toHaveTitle(/PO-7409/)
  await expect(page.getByRole('combobox', { name: 'Type' })).toHaveText('Services')
  await openFromMenu(page, 'Purchase Orders')
  const orders = page.getByRole('list', { name: 'Purchase Orders' }).getByRole('link')
  // Seeing PO-7409 proves that the list has loaded; without that, the absence of PO-7410 would
  // mean nothing.
  await expect(orders.filter({ hasText: 'PO-7409' })).toBeVisible()
  await expect(orders.filter({ hasText: 'PO-7410' })).toHaveCount(0)
})

test('services are received as they are done, and nothing when all are', async ({ page, client, isMobile }) => {
  const sent: string[][] = []
  // Keeps one inner array per request, so the comparison below shows how the work was split as
  // well as what was sent.
  page.on('request', (request) => {
    if (!request.url().includes('CreatePurchaseReceiptForWorkRequests')) return
    sent.push(request.postDataJSON().map(({ workRequestName }: Record<string, string>) => workRequestName))
  })
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Purchase Orders', 'PO-7407')
  const dialog = page.getByRole('dialog', { name: 'Receive Services' })
  const receive = dialog.getByRole('button', { name: 'Receive', exact: true })
  const expectReceipt = async (name: RegExp) => {
    await expect(page).toHaveTitle(name)
    await expect(page.getByRole('combobox', { name: 'Purchase Order' })).toHaveText('PO-7407')
    // Ends on the order again, because the next command is pressed there.
    await page.goBack()
    await expect(page).toHaveTitle(/PO-7407/)
  }

  await pressCommand(page, 'Receive Services')
  if (!isMobile) {
    await expect(dialog.getByText('WO-1037')).toBeVisible()
    const unfinished = dialog.getByRole('group').filter({ hasText: 'In Progress' })
    // Leaves out the service still in progress, WR-1056, so the first receipt covers WR-1055 alone
    // and the second takes the rest. A phone sends both in one request.
    await unfinished.getByRole('switch', { name: 'Include' }).click()
    await receive.click()
    await expectReceipt(/RC-5206/)
    await pressCommand(page, 'Receive Services')
    await receive.click()
  }
  await expectReceipt(isMobile ? /RC-5206/ : /RC-5207/)
  expect(sent).toEqual(isMobile ? [['WR-1055', 'WR-1056']] : [['WR-1055'], ['WR-1056']])

  await pressCommand(page, 'Receive Services')
  await expect(page.getByText('All services of this order have been received.')).toBeVisible()
  if (!isMobile) await expect(receive).toBeDisabled()
  // The message must come without another request, so the count stays at what the receipts above
  // needed.
  expect(sent).toHaveLength(isMobile ? 1 : 2)
})
