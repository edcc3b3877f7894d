/*
 * Checks that the amounts in the cost charts agree with the records behind them. A test reads the
 * amount of a slice, follows the slice and compares it with what is listed there, or narrows the
 * page to one unit and sees the amount shrink. The first two tests share configure, which sets the
 * same period and work reasons on either page, and seeConfigured, which tells whether those
 * choices are still in force after moving on or back. The last test compares the figures of a
 * chart with the number of rows in the list below it.
 */
import type { Locator, Page } from '@playwright/test'
import { showAssetSummary } from './assetSummary'
import { choose, expect, openFromMenu, pressCommand, test } from './client'

/**
 * Takes the first dollar amount in the text: "Recall $1,234.50" gives "1,234.50" and then 1234.5.
 * A text without one gives NaN, which makes the comparisons below fail instead of counting as
 * zero.
 */
const amountIn = (text: string) => Number(/\$([\d,]+\.\d\d)/.exec(text)?.[1].replaceAll(',', ''))

/** Shows the costs of this month, for two work reasons. */
async function configure(page: Page, isMobile: boolean) {
  await pressCommand(page, 'Configure')
  const panel = page.getByRole('dialog', { name: 'Configuration' })
  const [period, reasons] = ['Period', 'Work Reasons'].map((name) => panel.getByRole('group', { name }))
  // A section gains one more box of the same name with each added value, so the last one is the
  // box to fill: for the second Value, the first already holds "01 Breakdown".
  const take = async (section: Locator, field: string, name: string) => {
    // On a phone each choice leads on to the next.
    if (!isMobile) await section.getByRole('combobox', { name: field }).last().click()
    await page.getByRole('option', { name, exact: true }).click()
  }
  await period.getByRole('button', { name: 'Add Filter' }).click()
  await take(period, 'Field', 'Date')
  await take(period, 'Operator', 'Is in Current Month')
  await reasons.getByRole('button', { name: 'Add Filter' }).click()
  await take(reasons, 'Field', 'Work Reason')
  await take(reasons, 'Operator', 'Equals')
  await take(reasons, 'Value', '01 Breakdown')
  await reasons.getByRole('button', { name: 'Add value' }).click()
  await take(reasons, 'Value', '05 Recall')
  await panel.getByRole('button', { name: 'Apply' }).click()
  // Waits until the page shows the new filter, so that the callers do not read amounts from before
  // it.
  await seeConfigured(page)
}

const seeConfigured = (page: Page) =>
  expect(page.getByRole('region', { name: 'Filtered by' }).getByRole('textbox').last()).toHaveValue(/Breakdown, Recall/)

test('a slice of what an asset has cost leads to its costs, and on to the asset', async ({
  page,
  client,
  isMobile,
}) => {
  if (isMobile) {
    await page.goto('/')
    await client.signIn('Maya')
    await openFromMenu(page, 'Asset Cost Summary')
  } else {
    await showAssetSummary({ page, client, isMobile })
    await page.getByRole('link', { name: 'Asset Cost Summary' }).click()
  }
  await expect(page.getByRole('combobox', { name: 'Asset' })).toContainText('1101')
  await configure(page, isMobile)

  const chart = page.getByRole('group', { name: 'Work Reasons' })
  await expect(chart.getByRole('link')).toHaveCount(2)
  const slice = chart.getByRole('link', { name: 'Recall' })
  // Has to be read before the click, which leaves the chart.
  const amount = amountIn(await slice.innerText())
  await slice.click()

  const rows = page
    .getByRole(isMobile ? 'listitem' : 'row')
    .filter({ hasText: 'Recall' })
    .filter({ hasText: '$' })
  // allInnerTexts reads what is there without waiting, so the count has to be right first. The
  // filter for a dollar sign above keeps out rows whose amount would be NaN and spoil the sum.
  await expect(rows).toHaveCount(5)
  const sum = (await rows.allInnerTexts()).reduce((total, text) => total + amountIn(text), 0)
  // Adding cents as floating point numbers leaves tiny remainders, so the sums need to agree to
  // within half a cent.
  expect(sum).toBeCloseTo(amount, 2)
  await (isMobile ? rows.first().getByRole('link') : rows.first()).click()
  await expect(page.getByRole('banner')).toContainText('1101')
})

test('the costs of one unit stay its own, down to the page of a system', async ({ page, client, isMobile }) => {
  await page.goto('/#/mobile/cards/fleet-cost-summary')
  await client.signIn('Maya')
  const heading = page.getByRole('banner').getByRole('heading')
  await expect(heading).toHaveText('Fleet Cost Summary - All Organizational Units')
  const slice = page.getByRole('group', { name: 'Systems' }).getByRole('link', { name: 'Engine' })
  // The amount over all units, kept to compare with that of a single unit.
  const all = amountIn(await slice.innerText())

  await choose(page, 'Organizational Unit', 'Brightwater Airport')
  await expect(heading).toHaveText('Fleet Cost Summary - Brightwater Airport')
  await expect(slice).toBeVisible()
  expect(amountIn(await slice.innerText())).toBeLessThan(all)
  await configure(page, isMobile)
  // Applying a configuration must not set the unit back to all of them.
  await expect(heading).toHaveText('Fleet Cost Summary - Brightwater Airport')

  await slice.click()
  await expect(page.getByRole('textbox', { name: 'Code' })).toHaveValue('020 Engine')
  await expect(page.getByRole('textbox', { name: 'Organizational Unit' })).toHaveValue('Brightwater Airport')
  await seeConfigured(page)
  const table = page.getByRole('grid').first()
  await expect(table).toContainText('Engine')
  await expect(table).not.toContainText(/Accident|Driver Report/)

  await page.goBack()
  await expect(heading).toHaveText('Fleet Cost Summary - Brightwater Airport')
  await seeConfigured(page)
  // Whoever works with the keyboard goes on from the slice that they had opened.
  await expect(slice).toBeFocused()
})

test('the state of every PM of the last year can be found in the list below', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'PM Compliance')
  const figures = page.getByRole('region', { name: 'PMs Completed by Status: Figures' }).getByRole('cell')
  await expect(figures.first()).toBeVisible()
  // Empty cells and zeros become 0, and words become NaN; filter(Boolean) drops them all. Cells of
  // "12", "0" and "3" leave 12 and 3, so the list has to say "15 rows".
  const counts = (await figures.allInnerTexts()).map(Number).filter(Boolean)
  const total = counts.reduce((sum, count) => sum + count, 0)
  await page.getByRole('button', { name: 'Detail by site' }).click()
  await expect(page.getByText(`${total} rows`)).toBeVisible()
})
