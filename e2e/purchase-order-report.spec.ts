/*
 * Opens the report of two purchase orders, signed in as a different person for each, and checks
 * under print styles that the banner is gone, the buyer's name comes first and the table has one
 * row for each line ordered.
 */
import { expect, openRecord, test } from './client'

const orders = [
  { person: 'Maya', buyer: 'Brightwater County Fleet', order: 'PO-7404', count: 60 },
  { person: 'Alice', buyer: 'Brightwater County', order: 'PO-7407', count: 3 },
]
for (const { person, buyer, order, count } of orders) {
  test(`${person} prints an order with ${count} lines as the vendor gets it`, async ({ page, client }) => {
    await page.goto('/')
    await client.signIn(person)
    await openRecord(page, 'Purchase Order Reports', order)
    await expect(page).toHaveTitle(`Purchase Order: ${order} | Vantrel`)

    await page.emulateMedia({ media: 'print' })
    await expect(page.getByRole('banner')).toBeHidden()
    await expect(page.getByRole('heading').first()).toHaveText(buyer)
    // Where the buyer is, and the vendor.
    await expect(page.getByText('Brightwater, Minnesota')).toHaveCount(2)
    // Counts body rows in the whole page, so rows of another table would add to the 60 or the 3.
    await expect(page.locator('tbody tr')).toHaveCount(count)
  })
}
