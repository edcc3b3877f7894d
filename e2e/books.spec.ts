/*
 * Corrects, closes, spreads and posts costs, each test on a fleet of its own and signed in by its
 * own steps. Where a test reloads the page, what it reads afterwards comes from the service and
 * not from what the form still held. Refusals are checked twice over: by the message, and by what
 * stays in the fields. Dates are reckoned from today, because which accounting months are closed
 * is a matter of how long ago they were.
 */
import { choose, expect, openFromMenu, save, saveRecord, showBlock, test } from './client'

/**
 * Both this and daysOfMonth reckon in UTC. With local time on one side, a day could slip to the
 * one before or after.
 */
const dayText = (date: Date) => date.toISOString().slice(0, 10)
const today = new Date()
/**
 * Gives the first and the last day of the month that lies so many months back. The index adds one
 * month for the second date, and day 0 of a month is the last day of the month before. In March
 * 2025, daysOfMonth(1) yields 2025-02-01 and, from day 0 of March, 2025-02-28. A negative month
 * reaches into the year before: daysOfMonth(10) starts at 2024-05-01.
 */
const daysOfMonth = (ago: number) =>
  [1, 0].map((date, end) => dayText(new Date(Date.UTC(today.getUTCFullYear(), today.getUTCMonth() - ago + end, date))))

test('an accountant corrects two costs at once, of which the refused one stays as it is typed', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Transactions')
  const transactions = page.getByRole('list', { name: 'Transactions' }).getByRole('link')
  await transactions.filter({ hasText: 'Part Usage' }).first().click()
  const credit = page.getByRole('group', { name: 'Part Usage – Credit' })
  const debit = page.getByRole('group', { name: 'Part Usage – Debit' })
  const tax = page.getByRole('group', { name: 'Tax: Sales Tax – Debit' })
  await expect(page.getByRole('region', { name: 'Part Usage Details' })).toContainText('Storeroom')

  await credit.getByLabel('Amount').fill('25')
  // The debit follows the credit without being touched, so one entry changes both sides.
  await expect(debit.getByLabel('Amount')).toHaveValue('$25.00')
  await debit.getByLabel('GL Code').fill('5100-999')
  await tax.getByLabel('Amount').fill('1.75')
  // That month was closed long ago.
  const [longAgo] = daysOfMonth(10)
  await tax.getByLabel('Date').fill(longAgo)
  await save(page)
  await expect(page.getByText(`The accounting month of ${longAgo} is closed.`)).toBeVisible()
  await expect(tax.getByLabel('Date')).toHaveValue(longAgo)
  // The total counts what is typed, also in the refused cost: 25.00 and 1.75 make 26.75, shown as
  // a negative amount.
  await expect(page.getByLabel('Total Amount')).toHaveValue('$-26.75')

  // Only the refused tax is still open here. Cancel takes back its date, while the part usage is
  // already stored, as the reload shows.
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(tax.getByLabel('Date')).not.toHaveValue(longAgo)
  await page.reload()
  await expect(debit.getByLabel('GL Code')).toHaveValue('5100-999')
  await expect(credit.getByLabel('Amount')).toHaveValue('$-25.00')
  // The amount was refused together with the date, although nothing was wrong with it: a cost is
  // saved whole or not at all.
  await expect(tax.getByLabel('Amount')).not.toHaveValue('$1.75')
})

test('two accountants correct the same cost, and neither undoes what the other has done', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'The same on a phone.')
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Transactions')
  await page.getByRole('link').filter({ hasText: 'Part Usage' }).first().click()
  // Takes the page as an argument, because the same cost is looked up in two browsers.
  const debitOf = (one: typeof page) => one.getByRole('group', { name: 'Part Usage – Debit' })
  // Typed but not saved before the colleague comes, so that this page still holds the old GL code
  // when the colleague stores a new one.
  await debitOf(page).getByLabel('Amount').fill('25')

  const colleague = await client.invite('Maya', page.url())
  await debitOf(colleague).getByLabel('GL Code').fill('5100-777')
  await save(colleague)
  await expect(colleague.getByText('Updated successfully')).toBeVisible()

  await save(page)
  await expect(page.getByText('Updated successfully')).toBeVisible()
  // The colleague's code shows without a reload, so the save also brings in what others have
  // stored. The reload then proves that both changes are kept.
  await expect(debitOf(page).getByLabel('GL Code')).toHaveValue('5100-777')
  await page.reload()
  await expect(debitOf(page).getByLabel('GL Code')).toHaveValue('5100-777')
  await expect(debitOf(page).getByLabel('Amount')).toHaveValue('$25.00')
})

test('a month that is closed by its end date takes no more dates', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Accounting Month End')
  const months = page.getByRole('row').filter({ hasText: 'Manual' })
  await expect(months).toHaveCount(3)
  // The second row below has to be last month's, since its end date and the date that is refused
  // later both come from here.
  const [start, end] = daysOfMonth(1)
  await months.nth(1).click()
  const editor = page.getByRole('region', { name: 'Update Accounting Month' })
  await editor.getByLabel('Period End', { exact: true }).fill(end)
  await editor.getByRole('button', { name: 'Save' }).click()
  // The closed month leaves the list. Waiting for that also makes sure that the closing is done
  // before a cost is dated into it.
  await expect(months).toHaveCount(2)

  await openFromMenu(page, 'Transactions')
  await page.getByRole('link').filter({ hasText: 'Direct Labor' }).first().click()
  const date = page.getByLabel('Transaction Date')
  await date.fill(start)
  await save(page)
  await expect(page.getByText(`The accounting month of ${start} is closed.`)).toBeVisible()
  // The refused date stays in the field for whoever wants to correct it.
  await expect(date).toHaveValue(start)
})

test('the GL values of one site are saved while those of another are still being chosen', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Vendor Stores')
  await page.getByRole('link').filter({ hasText: 'Oakridge Truck Service' }).click()
  const harbor = page.getByRole('region', { name: 'Harbor Street Yard' })
  const airport = page.getByRole('region', { name: 'Airport Garage' })
  const fund = harbor.getByRole('combobox', { name: 'Fund' })
  const center = airport.getByRole('combobox', { name: 'Cost Center' })

  // Both sites hold an unsaved choice before either is saved. Otherwise the test could not tell
  // whether saving one discards or stores the other.
  await fund.click()
  await page.getByRole('option', { name: '220' }).click()
  await center.click()
  await page.getByRole('option', { name: '4300' }).click()
  await harbor.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await expect(center).toContainText('4300')
  await airport.getByRole('button', { name: 'Cancel' }).click()
  // Cancel takes the choice back, so the save of the first site had not stored it.
  await expect(center).not.toContainText('4300')

  await page.reload()
  await expect(fund).toContainText('220')
  // An emptied field is a change to be saved as well. The reload before has removed the first
  // message, so the next one can only belong to this save.
  await fund.press('Delete')
  await harbor.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await page.reload()
  await expect(fund).toBeVisible()
  await expect(fund).not.toContainText('220')
})

test('a cost is spread over the assets that a filter leaves, which stay once it is closed', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Allocated Costs')
  await page.getByRole('link').filter({ hasText: 'Blades for the season' }).click()
  const block = await showBlock(page, 'Assets')
  await block.getByRole('button', { name: 'Choose Assets' }).click()
  // The cost is divided among the chosen assets. Five of them at 192.00 make 960.00, the same sum
  // as ten at 96.00, so halving the choice doubles the share.
  await expect(block).toContainText('Total Cost Per Asset: $96.00')
  await block.getByRole('button', { name: 'Filter', exact: true }).click()
  const filter = page.getByRole('dialog', { name: 'Filter' })
  await filter.getByRole('textbox', { name: 'Value' }).fill('Grünhag')
  await filter.getByRole('button', { name: 'Apply' }).click()
  await expect(block).toContainText('Total Cost Per Asset: $192.00')
  await block.getByRole('button', { name: 'Save 5 Assets' }).click()
  await expect(block.getByRole('listitem').filter({ hasText: 'Park Mower' })).toHaveCount(5)
  // With this method each asset bears the whole cost instead of a share: 5 times 960.00 is
  // 4,800.00.
  await choose(page, 'Cost Allocation Method', 'Total')
  await expect(block).toContainText('Total Cost to Post: $4,800.00')

  await choose(page, 'Status', 'Closed')
  // Uses save and not saveRecord, which would wait for a success that does not come: closing needs
  // a work reason first.
  await save(page)
  await expect(page.getByText('Please resolve all errors')).toBeVisible()
  await choose(page, 'Work Reason', 'Breakdown')
  await saveRecord(page)
  await page.reload()
  await block.scrollIntoViewIfNeeded()
  await expect(block).toContainText('Assets may not be modified.')
  await expect(block.getByRole('listitem')).toHaveCount(5)
  await expect(block.getByRole('button')).toHaveCount(0)
})

test('a recurring cost of an asset is posted once, and stands among the transactions', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Post Recurring Costs')
  await choose(page, 'Asset', '1204')
  // Matches the options of whichever list is open, so it serves both drop-downs below, one after
  // the other.
  const costs = page.getByRole('option')
  await page.getByRole('combobox', { name: 'Recurring Cost', exact: true }).click()
  await expect(costs).toHaveCount(2)
  await costs.filter({ hasText: 'Parking Space' }).click()
  await page.getByRole('combobox', { name: 'Organizational Unit', exact: true }).click()
  await expect(costs).toHaveCount(1)
  await page.keyboard.press('Escape')

  // The slow answer keeps the first posting under way while the second click of the double click
  // arrives. With a quick one, the test might miss a cost that is posted twice.
  await client.behave({ slow: { 'assets/recurringcosts/postcosts': 1000 } })
  await page.getByRole('button', { name: 'Save' }).dblclick()
  await expect(page.getByText('Posted successfully.')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'Amount Posted:' })).toHaveCount(1)
  await page.getByRole('button', { name: 'Post new Recurring Costs' }).click()
  await save(page)
  // The same cost is not due again once it is posted, so a new run finds nothing to book.
  await expect(page.getByText('Nothing was due.')).toBeVisible()

  await openFromMenu(page, 'Transactions')
  // Much else may have been booked since the day on which it was due.
  await page.getByRole('searchbox', { name: 'Search' }).fill('Parking Space')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('link').filter({ hasText: 'Parking Space' })).toHaveCount(2)
})
