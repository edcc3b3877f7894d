/*
 * Checks records whose fields depend on a setting: the rate type decides between an amount and a
 * percentage, the base currency decides how amounts are shown, and the people of a site decide who
 * can manage it. The first test is one chain, in which the 7.50 saved as a fixed fee is what later
 * appears in Canadian dollars.
 */
import { choose, expect, openFromMenu, openRecord, saveRecord, test } from './client'

test('a fee becomes a percentage and back, in the currency that the company uses by now', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openRecord(page, 'Fees and Other Costs', 'Disposal of Tires')
  const amount = page.getByRole('textbox', { name: 'Amount' })
  await expect(amount).toHaveValue('$5.00')
  await choose(page, 'Rate Type', 'Percent')
  const percentage = page.getByRole('textbox', { name: 'Percentage' })
  // The old $5.00 must not be taken over as 5 percent.
  await expect(percentage).toHaveValue('')
  await percentage.fill('5')
  // Starts waiting before the save, because the answer may already have come when saveRecord
  // returns.
  const stored = page.waitForResponse((answer) => answer.request().method() === 'PUT')
  await saveRecord(page)
  // The form shows percent, the record holds a fraction: 5 / 100 = 0.05.
  expect((await (await stored).json()).factor).toBe(0.05)
  await choose(page, 'Rate Type', 'Fixed')
  await amount.fill('7.5')
  await saveRecord(page)

  await openFromMenu(page, 'Currencies')
  await page.getByRole('list', { name: 'Currencies' }).getByRole('link', { name: 'CAD' }).click()
  await page.getByRole('switch', { name: 'Base Currency' }).click()
  await saveRecord(page)
  await openRecord(page, 'Fees and Other Costs', 'Disposal of Tires')
  // The sign changes and the number doesn't: 7.50 is not converted at any rate.
  await expect(amount).toHaveValue('C$7.50')
  await openRecord(page, 'Taxes', 'Sales Tax')
  await expect(page.getByRole('textbox', { name: 'Currency' })).toHaveValue('CAD')
})

test('a site is managed by one of its own people, and says what to do where there are none', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Sites', 'Airport Garage')
  await page.getByRole('combobox', { name: 'Fleet Manager' }).click()
  await expect(page.getByRole('option', { name: 'Ruth Ames' })).toBeVisible()
  // Ruth's option is awaited first. While the list is closed or still loading, Theo would be
  // hidden as well and the check would pass for nothing.
  await expect(page.getByRole('option', { name: 'Theo Lindqvist' })).toBeHidden()
  await page.getByRole('option', { name: 'Ruth Ames' }).click()
  await saveRecord(page)

  await openRecord(page, 'Sites', 'Ferry Landing')
  const advice = 'Please add Users to this site in order to assign a Fleet Manager'
  // With nobody to choose from, the field is a text box holding the advice instead of a lookup,
  // which is why the role differs from the one used above.
  await expect(page.getByRole('textbox', { name: 'Fleet Manager' })).toHaveValue(advice)
  await expect(page.getByRole('combobox', { name: 'Fleet Manager' })).toBeHidden()
})
