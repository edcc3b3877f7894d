/*
 * Settings are followed through three levels: company, site and organizational unit. Those of the
 * company are collected in a form and stored with Save, while a site or unit stores a choice as
 * soon as it is pressed. The effect of a site's setting is read from tasks, where a field becomes
 * required or not. A second person without the rights then opens the same unit and site.
 */
import { choose, expect, openFromMenu, openRecord, saveRecord, showBlock, test } from './client'

test('what holds for the company is kept as a whole, and only what was changed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Customer Settings')
  const writes: string[] = []
  // The listener has to be in place before the first Save. Reading settings is a GET and does not
  // count.
  page.on('request', (request) => {
    if (request.method() !== 'GET' && request.url().includes('/settings/settings/')) writes.push(request.url())
  })
  await page.getByRole('navigation', { name: 'Settings' }).getByRole('button', { name: 'Accounting' }).click()
  await expect(page.getByRole('heading', { name: 'Accounting Settings' })).toBeInViewport()
  await saveRecord(page)
  // This looks at the list once, without retrying, so it has to follow the completed save.
  expect(writes).toEqual([])

  const name = page.getByRole('textbox', { name: 'Company Name' })
  await name.fill('Brightwater Fleet')
  await choose(page, 'Decimal Places of Prices', '3')
  // With the settings answering 500, the save fails and both the message and the typed name must
  // stay on screen.
  await client.behave({ fail: { 'settings/settings': 500 } })
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('The service is out of order.').first()).toBeVisible()
  await expect(name).toHaveValue('Brightwater Fleet')

  // Called without arguments, behave ends the failure, and the same form can be saved without
  // typing anything again.
  await client.behave()
  await saveRecord(page)
  await page.reload()
  await expect(name).toHaveValue('Brightwater Fleet')
  await expect(page.getByRole('combobox', { name: 'Decimal Places of Prices' })).toHaveText('3')
})

test('a site and a unit have settings of their own until they inherit those of the company again', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openRecord(page, 'Sites', 'Harbor Street Yard')
  const chosen = (field: string, choice: string) =>
    page.getByRole('group', { name: field }).getByRole('button', { name: choice })
  /** Each choice is stored at once; a reload right after the press would cut that off. */
  const settle = async (field: string, choice: string) => {
    // Waiting starts before the click, since a quick answer could otherwise pass unnoticed.
    const stored = page.waitForResponse(
      (answer) => answer.request().method() !== 'GET' && answer.url().includes('/settings/'),
    )
    await chosen(field, choice).click()
    await stored
  }
  /** Whether a completed task needs a failure code. */
  const expectNeeded = async (taskId: number, isNeeded: boolean) => {
    // The card takes its parameters as base64 of JSON: for task 1, {"contentId":1} becomes
    // eyJjb250ZW50SWQiOjF9.
    await page.goto(`/#/mobile/cards/task-details/${btoa(`{"contentId":${taskId}}`)}`)
    // A task needs every code until the settings of its site have come.
    await page.reload({ waitUntil: 'networkidle' })
    const failureCode = page.getByRole('combobox', { name: 'Failure Code' })
    // The field must be there before its mark is counted, or a form not yet drawn would pass as
    // one that needs no code.
    await expect(failureCode).toBeVisible()
    // The combobox is matched together with the required mark, so the count is 1 when a code is
    // needed and 0 when not.
    await expect(failureCode.and(page.locator('[aria-required=true]'))).toHaveCount(Number(isNeeded))
  }
  // Task 1 follows the setting of Harbor Street Yard. Task 4 is the counterpart that must stay as
  // it is when that setting changes.
  const [ofYard, ofDepot] = [1, 4]

  await showBlock(page, 'Site Settings')
  await settle('Failure Code Required?', 'Yes')
  const site = page.url()
  await expectNeeded(ofYard, true)
  await expectNeeded(ofDepot, false)
  await page.goto(site)
  await showBlock(page, 'Site Settings')
  await expect(chosen('Failure Code Required?', 'Yes')).toHaveAttribute('aria-pressed', 'true')
  await settle('Failure Code Required?', 'Inherit')
  await expect(page.getByText('Changes to settings are applied immediately')).toBeVisible()
  // Back on Inherit, the same task needs no code any more, so the site's own Yes has really gone.
  await expectNeeded(ofYard, false)

  const unit = `/#/mobile/cards/organizational-unit-details/${btoa('{"contentId":1}')}`
  await page.goto(unit)
  await settle('First Day of Week', 'Monday')
  await page.reload()
  await expect(chosen('First Day of Week', 'Monday')).toHaveAttribute('aria-pressed', 'true')

  // Only for sites is a right known that settings need. Elsewhere the service says no.
  const maya = await client.invite('Maya', unit)
  const day = maya.getByRole('group', { name: 'First Day of Week' })
  await day.getByRole('button', { name: 'Sunday' }).click()
  await expect(maya.getByText('You are not allowed to')).toBeVisible()
  // The refused press must not stick: the button goes back to Monday, which was stored before.
  await expect(day.getByRole('button', { name: 'Monday' })).toHaveAttribute('aria-pressed', 'true')
  await maya.goto(site)
  await showBlock(maya, 'Site Settings')
  await expect(maya.getByText('You do not have sufficient permissions to edit these settings')).toBeVisible()
  // The buttons of the administrator are a plain text field here, holding the value that was set
  // last.
  const failureCode = maya.getByRole('textbox', { name: 'Failure Code Required?' })
  await expect(failureCode).toHaveValue('Inherit')
  await expect(failureCode).not.toBeEditable()
})
