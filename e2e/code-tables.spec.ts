/*
 * Adds codes to the code tables and follows them to the screens where people choose them, and
 * checks that a saved query narrows only the table it belongs to. What a task offers is read on a
 * colleague's page, which is loaded anew for each look, so it shows what the service has and not
 * what the editor remembers.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, press, saveRecord, test } from './client'

const openTable = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click()
/**
 * The name has to match exactly, since "Code" would otherwise also find a field such as "System
 * Code".
 */
const fill = (page: Page, field: string, text: string) =>
  page.getByRole('textbox', { name: field, exact: true }).fill(text)

/** What a task can be about in the assembly of the lift gate. */
async function componentsOfGate(page: Page) {
  // The page may have been loaded before the code was changed. The system and the assembly are
  // chosen in this order, and the components are those of both.
  await page.reload()
  await choose(page, 'System', 'Lift Gate')
  await choose(page, 'Assembly', 'Platform')
  await page.getByRole('combobox', { name: 'Component' }).click()
  // Reading all texts does not wait for the list to fill. Without a known entry to wait for, an
  // empty list would pass for one that lacks the new code.
  await expect(page.getByRole('option', { name: 'Gate Latch' })).toBeVisible()
  return page.getByRole('option')
}

test('a new component code can be chosen in tasks until it is inactive', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Code Tables')
  await openTable(page, 'Component Codes')
  await press(page, 'Add')
  await fill(page, 'Component Code', 'G5')
  await fill(page, 'Description', 'Gate Sensor')
  await choose(page, 'Assembly Code', 'Platform')
  // Nobody enters the system: it follows from the assembly.
  await expect(page.getByRole('textbox', { name: 'System Code' })).toHaveValue('U10 Lift Gate')
  await saveRecord(page)

  const theo = await client.invite('Theo', '/#/mobile/cards/tasks-list')
  await theo.getByRole('listitem').getByRole('link').first().click()
  expect(await (await componentsOfGate(theo)).allTextContents()).toContain('G5 Gate Sensor')

  // The editor has stayed with the new code, also when the page is loaded anew.
  await page.reload()
  await choose(page, 'Status', 'Inactive')
  await saveRecord(page)
  await press(page, 'Back')
  const search = page.getByRole('searchbox', { name: 'Search' })
  await search.fill('gate sensor')
  await search.press('Enter')
  // A list of one pattern demands exactly one row, so the search must also leave out everything
  // else.
  await expect(page.getByRole('listitem')).toHaveText([/Gate Sensor.*Inactive/])
  expect(await (await componentsOfGate(theo)).allTextContents()).not.toContain('G5 Gate Sensor')
})

test('a complaint is stored once when its first save fails, and can be chosen at once', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Code Tables')
  await openTable(page, 'Complaints')
  await press(page, 'Add')
  await fill(page, 'Code', '95')
  await fill(page, 'Description', 'Smells of fuel')
  await client.behave({ fail: { 'maintenance/complaintconfigs/create': 500 } })
  // Not saveRecord, as this save is meant to fail. The form keeps its entries, and the next save
  // sends them again.
  await press(page, 'Save')
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  await saveRecord(page)
  // The stored code has a number: from now on, only its state can change.
  await expect(page.getByRole('textbox', { name: 'Description' })).not.toBeEditable()
  await press(page, 'Back')
  await expect(page.getByRole('tab', { name: 'Complaints' })).toHaveAttribute('aria-selected', 'true')

  await openFromMenu(page, 'Vehicle Intakes')
  await press(page, 'Add')
  await page.getByRole('combobox', { name: 'Fault Found' }).click()
  // Exactly one: a failed try that had stored the code after all would show here as a second
  // entry.
  await expect(page.getByRole('option', { name: 'Smells of fuel' })).toHaveCount(1)
})

test('a saved query for complaints opens their table, and no other one with it', async ({ page, client }) => {
  await page.goto('/#/mobile/cards/queries-list')
  await client.signIn('Alice')
  await page.getByRole('link').filter({ hasText: 'Complaints Not in Use' }).click()
  await press(page, 'View in Context')
  const rows = page.getByRole('listitem')
  await expect(rows).toHaveText([/Radio is out of order/])
  await openTable(page, 'Priorities')
  // The query's single row does not carry over to this table, which shows all four of its own.
  await expect(rows).toHaveCount(4)
  await openTable(page, 'Complaints')
  // This complaint was not among the query's rows, so the table is whole again on the way back.
  await expect(rows.filter({ hasText: 'Brakes squeal' })).toBeVisible()
})
