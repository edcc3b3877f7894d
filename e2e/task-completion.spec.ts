/*
 * Follows tasks to completion: by the command, by a changed status, with and without a meter
 * reading, and with failures or a colleague in between. Two further tests cover the codes that a
 * standard repair sets and the notices about warranties. Each test starts signed in as Maya and
 * opens its task by name. A call to behave with a failure makes that part of the service answer
 * with an error until behave is called without one.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, openRecord, press, saveRecord, showBlock, test } from './client'

const saved = (page: Page) => expect(page.getByText('Saved successfully')).toBeVisible()

async function openTask(page: Page, name: string, asset: string) {
  await openRecord(page, 'Tasks', name, asset)
  // Waiting for the title makes sure that the new task has replaced the one before, as in "Task:
  // 12 Change oil and filters ". The name goes into the pattern as it is, so one with characters
  // such as brackets would have to be escaped.
  await expect(page).toHaveTitle(new RegExp(`^Task: \\d+ ${name} `))
}

const disposition = (page: Page) => page.getByRole('combobox', { name: 'Disposition' })

test.beforeEach(async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
})

test('a task in progress is completed by the rules of its form, and with its meter reading', async ({
  page,
  client,
}) => {
  await openTask(page, 'Replace the brake pads', 'In Progress')
  // The button isn't there while Work Accomplished is still to be chosen, and it goes away again
  // once the task is completed.
  await expect(page.getByRole('button', { name: 'Complete and Close Task' })).toHaveCount(0)
  await choose(page, 'Work Accomplished', 'Replaced')
  const name = page.getByLabel('Task', { exact: true })
  await name.fill('')
  await press(page, 'Complete and Close Task')
  await expect(page.getByText('Please resolve all errors before continuing.')).toBeVisible()
  await name.fill('Replace the pads')
  // A plain save is enough: the completion that was refused for the empty name is still wanted,
  // and goes through with it.
  await saveRecord(page)
  await expect(disposition(page)).toHaveText('Completed')
  await expect(page.getByRole('button', { name: 'Complete and Close Task' })).toHaveCount(0)

  await openTask(page, 'Change oil and filters', '2203')
  await choose(page, 'Disposition', 'In Progress')
  await choose(page, 'Work Accomplished', 'Replaced')
  await press(page, 'Complete and Close Task')
  const dialog = page.getByRole('alertdialog', { name: 'Meter Reading' })
  await expect(dialog).toContainText('Is this current?')
  // Cancelling the reading gives up the completion as well, so the task stays in progress.
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(disposition(page)).toHaveText('In Progress')

  // Neither a failure nor a colleague who stops the work leaves it to the next Save to complete it.
  await press(page, 'Complete and Close Task')
  // Set only now that the dialog is open, so that the error meets the saving of the reading and
  // not the steps before it.
  await client.behave({ fail: { 'maintenance/tasks': 500 } })
  await press(page, 'Save New Reading')
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await expect(disposition(page)).toHaveText('In Progress')
  await client.behave()
  // This save must store the task without completing it. The command is pressed again two lines
  // later, which would fail on a completed task.
  await saveRecord(page)
  const alice = await client.invite('Alice', page.url())
  await press(page, 'Complete and Close Task')
  // The order matters: the dialog is open on the first page before Alice saves, so the completion
  // starts from a state that is out of date by the time it is confirmed.
  await choose(alice, 'Disposition', 'Blocked')
  await saveRecord(alice)
  await press(page, 'Save New Reading')
  await expect(page.getByText('This Task is “Blocked” by now.')).toBeVisible()
  // The form takes over the colleague's choice instead of overwriting it with Completed.
  await expect(disposition(page)).toHaveText('Blocked')

  await choose(page, 'Disposition', 'In Progress')
  await press(page, 'Complete and Close Task')
  await press(page, 'Save New Reading')
  await saved(page)
  await expect(disposition(page)).toHaveText('Completed')
})

test('a task that is saved as completed asks for its reading, again after a failure', async ({ page, client }) => {
  await openTask(page, 'Change oil and filters', '2203')
  await choose(page, 'Status', 'Closed')
  // Choosing Closed leads straight on to the choices below it, so this option is clicked without
  // opening a list first.
  await page.getByRole('option', { name: 'Completed' }).click()
  // Once all choices have arrived.
  await expect(page.getByRole('combobox', { name: 'Work Accomplished' })).toHaveAttribute('aria-required', 'true')
  await press(page, 'Save')
  await expect(page.getByText('Please resolve all errors before continuing.')).toBeVisible()
  await choose(page, 'Work Accomplished', 'Replaced')

  const dialog = page.getByRole('alertdialog', { name: 'Meter Reading' })
  const reading = dialog.getByLabel('Odometer')
  await press(page, 'Save')
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toHaveCount(0)
  // The dialog still opens with the service failing. The error comes only when the new reading is
  // saved.
  await client.behave({ fail: { 'maintenance/tasks': 500 } })
  await press(page, 'Save')
  // What is typed takes the place of the last reading.
  await reading.click()
  // Typed key by key, because fill would empty the field itself and hide whether the old reading
  // gives way.
  await page.keyboard.type('125100')
  await press(page, 'Save New Reading')
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  await press(page, 'Save')
  // The reading typed before the failure is offered again, so nobody has to enter it twice.
  await expect(reading).toHaveValue('125100')
  await press(page, 'Save New Reading')
  await saved(page)

  // Whoever saves once more is asked again, but that is the same reading.
  await press(page, 'Save')
  await press(page, 'Save New Reading')
  await saved(page)

  await openFromMenu(page, 'Meter Readings')
  // Exactly one entry: neither the failed attempt nor the second successful save has left another
  // 125100.
  await expect(
    page.getByRole('list', { name: 'Meter Readings' }).getByRole('link').filter({ hasText: '125100' }),
  ).toHaveCount(1)
})

test('a standard repair fills and locks its codes until it is cleared', async ({ page }) => {
  await openTask(page, 'Replace the battery', 'In Progress')
  const codes = ['Work Reason', 'Failure Code', 'Work Accomplished'].map((name) => page.getByRole('combobox', { name }))
  // Takes the first match, since a locator that finds several comboboxes of that name would fail
  // in the checks below.
  const [reason, failure, accomplished] = codes.map((code) => code.first())
  await choose(page, 'Standard Repair', 'Brake Pad Replacement')
  for (const [code, text] of [
    [reason, 'Driver Report'],
    [failure, 'Worn'],
    [accomplished, 'Replaced'],
  ] as const) {
    await expect(code).toContainText(text)
    await expect(code).not.toBeEditable()
  }
  const block = await showBlock(page, 'Standard Repair')
  await expect(block.getByRole('textbox', { name: 'Standard Repair' })).toHaveValue('Brake Pad Replacement')

  await choose(page, 'Standard Repair', 'Oil Leak Repair')
  await expect(failure).toContainText('Leaking')
  // Which codes are locked depends on the repair. This one sets Failure Code but leaves Work
  // Reason free, so the lock of the previous repair has to go.
  await expect(reason).toBeEditable()
  await page.getByRole('combobox', { name: 'Standard Repair' }).first().focus()
  await page.keyboard.press('Delete')
  await expect(failure).toBeEditable()
  // Clearing the repair lifts the lock but keeps the value: Leaking stays, and can now be changed.
  await expect(failure).toContainText('Leaking')
  await expect(block).toContainText('No associated standard repair.')
})

test('what is under warranty is kept', async ({ page }) => {
  await openTask(page, 'Lubricate the chassis', '2203')
  await expect(page.getByRole('listitem').filter({ hasText: 'The Leaf Springs are under warranty' })).toHaveCount(2)
  await choose(page, 'System', 'Engine')
  await choose(page, 'Assembly', 'Air Intake')
  await choose(page, 'Component', 'Turbocharger')
  const notice = page.getByRole('alertdialog', { name: 'Warranty Notification' })
  await expect(notice).toContainText('The dealer pays')
  await press(page, 'OK')
  // Closing the notice doesn't drop the warranty, which remains on the page as a status that names
  // the component.
  await expect(page.getByRole('status').filter({ hasText: 'Turbocharger' })).toBeVisible()
})
