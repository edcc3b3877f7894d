/*
 * Plays two people against each other: Maya on the test's own page and Alice on the page that
 * client.invite returns. In the first test both change different fields of the same record, and
 * the records are then opened again to see that neither Save has undone the other; after that the
 * two complete steps of one checklist at the same moment. The second test has one person and makes
 * the storing of a meter reading fail, to see that the Save names what was left out and that the
 * next Save makes up for it.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openRecord, save, saveRecord, showBlock, test } from './client'
import { checklistsOf, openChecklist, openTask } from './taskChecklists'

/** A field of a record, and what somebody enters there. */
type Entry = [field: string, text: string]

/** What two people change at the same time: the row of its list, and the entries of each. */
const records: [list: string, row: string, Entry, Entry][] = [
  ['Assets', '2203', ['Notes', 'Squeals when cold'], ['License Plate', 'MN 4711']],
  ['Work Requests', 'WR-1028', ['Description', 'Only when it is cold'], ['Reported', '2026-03-05T08:00']],
  ['Work Orders', 'WO-1031', ['Notes', 'Waits for the tire'], ['Created', '2026-03-05T08:00']],
  ['Parts', 'OF-1040', ['Notes', 'Fits the vans, too'], ['Description', 'Oil Filter, Small']],
  ['Purchase Requisitions', 'PR-3103', ['Notes', 'Before the winter'], ['Disposition', 'Approved']],
  ['Tasks', 'Replace the brake pads', ['Notes', 'Front axle'], ['Estimated Hours', '3']],
]

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true })
/**
 * Asks the page which kind of field it is, so the table of records need not say it. getAttribute
 * waits for the field to be there, so this also holds back enter and expectEntry until the record
 * has been drawn.
 */
const isChoice = async (page: Page, name: string) => (await field(page, name).getAttribute('role')) === 'combobox'

const enter = async (page: Page, [name, text]: Entry) =>
  (await isChoice(page, name)) ? choose(page, name, text) : field(page, name).fill(text)

async function expectEntry(page: Page, [name, text]: Entry) {
  if (await isChoice(page, name)) await expect(field(page, name)).toHaveText(text)
  else await expect(field(page, name)).toHaveValue(text)
}

/**
 * The last wait matters to the caller, which reloads the page right afterwards: a reload before
 * the step is shown as completed could cut off the request.
 */
async function completeStep(page: Page, name: string) {
  const steps = await openChecklist(page, 'Brake Check')
  await steps.getByRole('button', { name: `Start ${name}` }).click()
  await steps.getByRole('button', { name: `Complete ${name}` }).click()
  await expect(steps.getByRole('button', { name: `${name} is completed` })).toBeVisible()
}

test('two colleagues work on the same records, and both find all of it afterwards', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  const alice = await client.invite('Alice', '/')

  const addresses: string[] = []
  for (const [list, row, mine, theirs] of records) {
    await openRecord(page, list, row)
    addresses.push(page.url())
    await enter(page, mine)
    // Maya's entry is already typed when Alice opens the record, and Alice saves first. Maya's
    // Save thus comes from a page that was loaded before Alice's change, which is the case that
    // could overwrite it.
    await alice.goto(page.url())
    await enter(alice, theirs)
    await saveRecord(alice)
    await saveRecord(page)
    await expectEntry(page, theirs)
  }
  // The addresses were collected in the order of the records, so one index fits both.
  for (const [index, [, , mine, theirs]] of records.entries()) {
    await alice.goto(addresses[index])
    await expectEntry(alice, mine)
    await expectEntry(alice, theirs)
  }

  await openTask(page)
  await alice.goto(page.url())
  await checklistsOf(alice).scrollIntoViewIfNeeded()
  // Started together so that the two requests can overlap. One after the other, the second would
  // build on the finished first and prove little.
  await Promise.all([completeStep(page, 'Parking Brake'), completeStep(alice, 'Brake Lines')])
  await alice.reload()
  await checklistsOf(alice).scrollIntoViewIfNeeded()
  const steps = await openChecklist(alice, 'Brake Check')
  await expect(steps.getByRole('button', { name: 'Parking Brake is completed' })).toBeVisible()
  await expect(steps.getByRole('button', { name: 'Brake Lines is completed' })).toBeVisible()
})

test('the Save of an asset stores the reading that was typed beside it, or names it', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '2203')
  await showBlock(page, 'Meter Readings')
  const odometer = page.getByRole('region', { name: 'Odometer' })
  await odometer.getByLabel('Update Meter Reading').fill('200000')
  // The rest of the record can still be stored, so the page has to tell the two apart: it names
  // the reading and says that everything else is saved.
  await client.behave({ fail: { 'assets/meterreadings/createmeterreading': 500 } })
  await save(page)
  await expect(page.getByText('The new meter reading:')).toBeVisible()
  await expect(page.getByText('Everything else is saved.')).toBeVisible()
  await client.behave()
  await saveRecord(page)
  await expect(odometer).toContainText(/Current Reading:\s*200000/)

  // A reading of 5 after one of 200000 is still taken, but the page has to say that it was marked
  // suspect.
  await odometer.getByLabel('Update Meter Reading').fill('5')
  await saveRecord(page)
  await expect(page.getByText('The meter reading of 5 was marked suspect.')).toBeVisible()
})
