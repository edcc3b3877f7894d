/*
 * These tests cover the intervals of preventive maintenance: making one of each type, changing the
 * type, two people editing at once, and the tree of PMs. The helpers split the making of an
 * interval in two: begin opens a new form and fills in what the types share, and saveAndReturn
 * saves it, finds it in the list and reads it anew. The test fills in what belongs to the type
 * between those calls. The client sets how the service behaves and brings in a second planner.
 */
import type { Page } from '@playwright/test'
import { expect, openFromMenu, save, saveRecord, test } from './client'

/**
 * The types are offered either in a select or as tabs, and this works with both.
 */
async function chooseType(page: Page, type: string) {
  const select = page.getByRole('combobox', { name: 'Metric Type' })
  const tab = page.getByRole('tab', { name: type })
  await expect(select.or(tab)).toBeVisible()
  // isVisible answers at once without waiting. The check above makes sure that one of the two is
  // there, so a missing tab really means the select.
  if (await tab.isVisible()) return tab.click()
  await select.click()
  await page.getByRole('option', { name: type }).click()
}

async function begin(page: Page, name: string, type: string) {
  await openFromMenu(page, 'PM Intervals')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await page.getByLabel('Name').fill(name)
  await page.getByRole('combobox', { name: 'Group' }).click()
  await page.getByRole('option', { name: 'Heavy Trucks' }).click()
  await chooseType(page, type)
}

/** Pressed twice, it makes one interval. It is there with all that belongs to it, also after the page was read anew. */
async function saveAndReturn(page: Page, name: string) {
  await page.getByRole('button', { name: 'Save' }).dblclick()
  await expect(page.getByText('Saved successfully')).toBeVisible()
  await openFromMenu(page, 'PM Intervals')
  // The name has to be unique to the test's own interval, because a second match would look like
  // the double press had made two.
  await expect(page.getByRole('listitem').filter({ hasText: name })).toHaveCount(1)
  await page.getByRole('listitem').filter({ hasText: name }).click()
  await page.reload()
}

const chart = (page: Page, text: string) => page.getByRole('img', { name: text })

test('a planner defines intervals of every type, and finds them as they were', async ({ page, client }) => {
  // Three intervals are made, saved and read again in one test, so it gets three times the usual
  // time.
  test.slow()
  await page.goto('/')
  await client.signIn('Maya')

  await begin(page, 'Coolant', 'Standard')
  await expect(page.getByText('If no measure is selected, Interval will be in Days.')).toBeVisible()
  await page.getByRole('textbox', { name: 'Interval', exact: true }).fill('5000')
  await page.getByRole('combobox', { name: 'Measure' }).click()
  await page.getByRole('option', { name: 'Miles' }).click()
  await page.getByLabel('Coming Due Miles').fill('500')
  // The unit changes only how the number is shown: 500 of 5000 miles is 10 percent. After the
  // reload the field holds 10, while the chart still speaks of 500 miles.
  await page.getByRole('group', { name: 'Coming Due As' }).getByRole('button', { name: 'Percent' }).click()
  // What stands in the form is still there for the next try.
  await client.behave({ fail: { 'maintenance/pmintervals/createwithintervaltype': 500 } })
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  // Called without settings, this ends the failure, so that the same form can now be saved without
  // filling it in again.
  await client.behave()
  await saveAndReturn(page, 'Coolant')
  await expect(page.getByLabel('Coming Due Percentage')).toHaveValue('10')
  await expect(chart(page, 'Coming Due Period will begin 500 Miles BEFORE end of interval')).toBeVisible()

  await begin(page, 'Road Test', 'Annual')
  await page.getByRole('radio', { name: 'Specific Day' }).click()
  await page.getByLabel('Due Period Days').fill('30')
  await saveAndReturn(page, 'Road Test')
  await expect(page.getByRole('radio', { name: 'Specific Day' })).toBeChecked()
  await expect(chart(page, 'Due Period will begin 30 Days BEFORE end of interval')).toBeVisible()

  await begin(page, 'Spring Check', 'Flex Date')
  // Exclusions can be added only to an interval that has been saved, so they come after
  // saveAndReturn.
  await expect(page.getByText('You must save the current Flex Date Metric')).toBeVisible()
  await page.getByLabel('Interval Days').fill('180')
  await page.getByLabel('Critical Days').fill('14')
  await saveAndReturn(page, 'Spring Check')
  await page.getByRole('button', { name: 'Add Exclusion' }).click()
  // The period runs over the turn of the year, and the list has to show both years in their order.
  await page.getByLabel('From').fill('2031-12-20')
  await page.getByLabel('Until').fill('2032-01-06')
  await saveRecord(page)
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('list', { name: 'Exclusions' }).getByRole('listitem')).toHaveText(/2031.*2032/)
  await expect(chart(page, 'Critical Period will begin 14 Days AFTER end of interval')).toBeVisible()
})

test('an interval changes its type, and only the new one is left', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'PM Intervals')
  await page.getByRole('listitem').filter({ hasText: 'Oil and Filters' }).click()
  // This length is not saved yet. It serves to show that going to another type and back loses
  // nothing that was typed.
  await page.getByRole('textbox', { name: 'Interval', exact: true }).fill('12000')

  await chooseType(page, 'Annual')
  await expect(page.getByText('Old Metric Type will be lost once this is saved.')).toBeVisible()
  // Up to the save, the old type can still be taken back together with its values.
  await chooseType(page, 'Standard')
  await expect(page.getByRole('textbox', { name: 'Interval', exact: true })).toHaveValue('12000')
  await chooseType(page, 'Annual')
  await page.getByRole('radio', { name: 'Month Last Completed' }).click()
  // Back asks because of the unsaved type, and Stay must leave the choice as it was for the save
  // below.
  await page.getByRole('button', { name: 'Back' }).click()
  await page.getByRole('button', { name: 'Stay' }).click()

  await saveRecord(page)
  await expect(page.getByText('Select only one type for this Metric.')).toBeVisible()
  // The choice of type is read from the service again, not from the form that has just been saved.
  await page.reload()
  await expect(page.getByRole('radio', { name: 'Month Last Completed' })).toBeChecked()
})

test('two planners change one interval, and each is told what the other has made of the same field', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'PM Intervals')
  await page.getByRole('listitem').filter({ hasText: 'Oil and Filters' }).click()
  // Takes the screen as a parameter, because both planners look at the same field on pages of
  // their own.
  const lengthOn = (screen: Page) => screen.getByRole('textbox', { name: 'Interval', exact: true })
  await lengthOn(page).fill('12000')

  // Alice opens the interval while Maya's 12000 is still unsaved, so both start from the same
  // stored state.
  const alice = await client.invite('Alice', page.url())
  await alice.getByLabel('Critical Percentage').fill('20')
  await saveRecord(alice)
  // Maya's form was loaded before Alice saved. As they changed different fields, her save goes
  // through, and Alice's 20 shows up next to her own 12000.
  await saveRecord(page)
  await expect(page.getByLabel('Critical Percentage')).toHaveValue('20')

  // Alice's page has not been told of the 12000. Now both have changed the same field, so her
  // first save is answered with a message that names it, and only the second one puts 11000 in its
  // place.
  await lengthOn(alice).fill('11000')
  await save(alice)
  await expect(alice.getByText('Others have changed this meanwhile: Interval')).toBeVisible()
  await saveRecord(alice)
  await page.reload()
  await expect(lengthOn(page)).toHaveValue('11000')
  await expect(page.getByLabel('Critical Percentage')).toHaveValue('20')
})

test('the tree shows how the PMs hang together, and opens them', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'PM Tree')
  const below = page.getByRole('group')
  // A group inside a group lies two levels down, which shows the nesting and not just the name.
  // Waiting for it also means that the tree is there before the next line looks for something
  // absent.
  await expect(below.getByRole('group').getByRole('treeitem')).toHaveText(/Safety Check/)
  await expect(page.getByText('Winter Service')).toHaveCount(0)
  await page.getByRole('button', { name: 'Open Safety Check' }).click()
  await expect(page.getByLabel('Name')).toHaveValue('Safety Check')
})
