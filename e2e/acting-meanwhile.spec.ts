/*
 * Lets people act on something that has changed since they loaded it. One page opens a record or a
 * dialog and stops short of the last click; a second page, from client.invite, then changes the
 * same thing, and only after that does the first go on. This order is what the tests rest on: the
 * first page must hold the old state, and the second one's change must have gone through. The
 * first is then told what has changed, and in several tests tries again on the new state. Helpers
 * that fill in a form therefore often return its button or dialog unpressed.
 */
import type { Page } from '@playwright/test'
import { choosePlace } from './board'
import {
  choose,
  expect,
  openFromMenu,
  openRecord,
  press,
  pressCommand,
  save,
  saveRecord,
  showBlock,
  test,
} from './client'
import { enterReading, now } from './enterReading'
import { checklistsOf, openChecklist, openRow, openTask } from './taskChecklists'

/**
 * The block has to be shown before the meter can be found in it, so this is called again whenever
 * the page has been left or a dialog closed.
 */
const odometerOf = async (page: Page) =>
  (await showBlock(page, 'Meter Readings')).getByRole('region', { name: 'Odometer' })

/**
 * Fills in the dialog but does not save, so that two people can have it open at once and the
 * caller decides who is first. The old device ends at 300000 and the new one starts at 10, which
 * the totals below build on.
 */
async function replaceDevice(page: Page) {
  const odometer = await odometerOf(page)
  await odometer.getByRole('button', { name: 'Replace Device' }).click()
  const change = page.getByRole('dialog', { name: 'Replace Device' })
  await change.getByLabel('Date/Time Changed').fill(now())
  await change.getByLabel('Final Meter Reading').fill('300000')
  await change.getByLabel('New Meter Reading').fill('10')
  return change
}

test('a meter whose device a colleague has replaced counts nothing twice', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '2203')
  // Typed but not added. No other value is entered before Add is pressed further down, when the
  // device it was read from is gone.
  await (await odometerOf(page)).getByLabel('Update Meter Reading').fill('300000')
  const change = await replaceDevice(page)
  const sheet = await client.invite('Piotr', new URL('/#/mobile/cards/fuel-and-meter-spreadsheet', page.url()).href)
  await choose(sheet, 'Asset', '2203')
  // The meter is filled in after the asset is chosen. Waiting for it ties the reading that follows
  // to the odometer.
  await expect(sheet.getByRole('combobox', { name: 'Meter' })).toHaveText('Odometer')
  await sheet.getByLabel('Reading', { exact: true }).fill('300000')

  // Both Maya and Piotr now hold entries for the old device, and Alice is the first to save.
  const alice = await client.invite('Alice', page.url())
  await (await replaceDevice(alice)).getByRole('button', { name: 'Save' }).click()
  await expect(alice.getByText('Saved successfully')).toBeVisible()

  // Maya's dialog still describes the old device. Saved as well, it would replace the new device
  // at once, so she is told that it shows 10, the start value Alice has entered.
  await change.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Somebody has replaced this device already. The new one shows 10')).toBeVisible()
  await change.getByRole('button', { name: 'Cancel' }).click()
  // The dialog holds unsaved entries, so cancelling it has to be confirmed.
  await press(page, 'Leave')
  const odometer = await odometerOf(page)
  await odometer.getByRole('button', { name: 'Add' }).click()
  await expect(page.getByText('Somebody has replaced the device behind this meter')).toBeVisible()
  await enterReading(odometer, 'Update Meter Reading', 12)
  // The old device contributes 300000 and the new one 12 − 10 = 2, hence 300002. Had the stale
  // 300000 been taken for the new device, the total would be 300000 + 299990.
  await expect(odometer).toContainText(/Current Reading:\s*12.*Life Total:\s*300002/)

  // The spreadsheet is another way in for a reading, and its row was filled in before the
  // replacement, so it has to be refused as well.
  await press(sheet, 'Save')
  await expect(sheet.getByText('Somebody has replaced the device behind this meter')).toBeVisible()
})

test('a task is completed with no reading of a device that a colleague has replaced', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Tasks', 'Change oil and filters', '2203')
  await choose(page, 'Disposition', 'In Progress')
  await choose(page, 'Work Accomplished', 'Replaced')
  // Completing does not go through at once but asks about the meter first. The question stays open
  // while Alice replaces the device.
  await pressCommand(page, 'Complete and Close Task')
  const question = page.getByRole('alertdialog', { name: 'Meter Reading' })
  await expect(question).toContainText('Is this current?')
  const alice = await client.invite('Alice', '/')
  await openRecord(alice, 'Assets', '2203')
  await (await replaceDevice(alice)).getByRole('button', { name: 'Save' }).click()
  await expect(alice.getByText('Saved successfully')).toBeVisible()

  // The reading offered here comes from before the replacement. It is refused, and the question
  // stays open for the other answer.
  await question.getByRole('button', { name: 'Save New Reading' }).click()
  await expect(page.getByText('Somebody has read the meter meanwhile: it shows 10.')).toBeVisible()
  // This answer sends no reading, so the task can be completed whatever the meter shows by now.
  await question.getByRole('button', { name: 'Keep Current Reading' }).click()
  await expect(page.getByText('Saved successfully')).toBeVisible()
})

test('a count leaves what others have done while its question was open', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Storerooms', 'Small Parts Store')
  // Goes as far as the question and returns it unanswered. The button carries the number of parts
  // counted, here the one quantity filled in.
  const count = async (page: Page, quantity: string) => {
    await press(page, 'Count')
    await page.getByLabel('New quantity of ZAH-1000').fill(quantity)
    await press(page, 'Adjust Stock (1)')
    return page.getByRole('alertdialog', { name: 'Are you sure' })
  }
  const question = await count(page, '7')

  const maya = await client.invite('Maya', page.url())
  // Maya's 3 is stored while Piotr's 7 still waits for his OK.
  await (await count(maya, '3')).getByRole('button', { name: 'OK' }).click()
  await expect(maya.getByText('Saved successfully')).toBeVisible()

  await question.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Others have changed this meanwhile: ZAH-1000 (now “3”)')).toBeVisible()
  await press(page, 'Adjust Stock (1)')
  // The locator finds the question that has just been opened anew. Its old quantity is now Maya's
  // 3, so Piotr decides on the stock as it is.
  await expect(question).toContainText(/Old Quantity:\s*3/)
})

test('whoever clocks out on one device does not end what they have begun on another', async ({ page, client }) => {
  const timeOf = (page: Page) => page.locator('[data-title="Time"]')
  // Comes by way of the menu, so it works from wherever the page happens to be, and returns once
  // the clock is confirmed to run.
  const clockIn = async (page: Page, task: string) => {
    await openFromMenu(page, 'My Tasks')
    await page.getByRole('link', { name: task }).first().click()
    await timeOf(page).scrollIntoViewIfNeeded()
    await timeOf(page).getByRole('button', { name: 'Clock In' }).click()
    await expect(page.getByText('Clocked into Task!')).toBeVisible()
  }
  await page.goto('/')
  await client.signIn('Theo')
  await clockIn(page, 'Replace the bulb')
  // The same person on a second device. Clocking in there leaves the first page showing the bulb
  // as the running task.
  const other = await client.invite('Theo', '/')
  await clockIn(other, 'Change oil and filters')

  await timeOf(page).getByRole('button', { name: 'Clock Out' }).click()
  // The button belongs to the bulb, but the oil change is what runs now, so nothing may end. The
  // digits stand for the number before the task's name, which the test does not fix.
  await expect(page.getByText(/Nothing has ended: .* “\d+ Change oil and filters” by now/)).toBeVisible()
  // The name of the button says that the time is still running. The dialog behind it shows the
  // current task, so clocking out there ends the right one.
  await page.getByRole('button', { name: 'Timeclock, clocked in' }).click()
  const clock = page.getByRole('dialog', { name: 'Timeclock' })
  await expect(clock).toContainText('Change oil and filters')
  await clock.getByRole('button', { name: 'Clock Out' }).click()
  await expect(page.getByText('Clocked out!')).toBeVisible()
})

test('a board moves nothing that a colleague has moved on', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Work Order Workboard')
  const ordersIn = (page: Page, column: string) => page.locator(`[data-column=${column}] .kanban-tile`)
  // A locator is looked up anew at each use: this is the first approved tile at that moment, not a
  // fixed one. The name is kept as text to find the same order on Alice's board and in another
  // column.
  const moved = ordersIn(page, 'approved').first()
  const name = (await moved.getByRole('link').first().textContent()) ?? ''
  const alice = await client.invite('Alice', page.url())
  const theirs = ordersIn(alice, 'approved').filter({ hasText: name })
  await choosePlace(alice, theirs, 'Move to In Progress')
  // The locator is bound to the approved column, so a count of zero means that the tile has left
  // it.
  await expect(theirs).toHaveCount(0)

  // Maya's board has not been reloaded and is expected to offer the tile in its old place still.
  await choosePlace(page, moved, 'Move to Scheduled')
  await expect(page.getByText('Others have moved this meanwhile.')).toBeVisible()
  // The refusal also brings the board up to date: the tile stands where Alice has put it, not
  // under Scheduled.
  await expect(ordersIn(page, 'inprogress').filter({ hasText: name })).toBeVisible()
})

test('nobody completes a task that a colleague has stopped, or adds one to what is closed', async ({
  page,
  client,
}) => {
  const disposition = (page: Page) => page.getByRole('combobox', { name: 'Disposition' })
  await page.goto('/')
  await client.signIn('Theo')
  await openRecord(page, 'Work Orders', 'WO-1001')
  await showBlock(page, 'Tasks')
  await page.getByRole('link', { name: 'Replace the brake pads' }).click()
  await choose(page, 'Disposition', 'In Progress')
  await choose(page, 'Work Accomplished', 'Replaced')
  // Saved before Maya comes in, so both start from the same stored task.
  await saveRecord(page)
  const maya = await client.invite('Maya', page.url())
  await choose(maya, 'Disposition', 'Blocked')
  await saveRecord(maya)
  await pressCommand(page, 'Complete and Close Task')
  await expect(page.getByText('This Task is “Blocked” by now.')).toBeVisible()
  // The refusal replaces the stale value in the field, so Theo sees “Blocked” and has to choose
  // again.
  await expect(disposition(page)).toHaveText('Blocked')

  // Now both change the same field, and an ordinary save meets the conflict instead of the
  // command.
  await choose(page, 'Disposition', 'In Progress')
  await choose(maya, 'Disposition', 'Requested')
  await saveRecord(maya)
  await save(page)
  await expect(page.getByText('Others have changed this meanwhile: Disposition (now “Requested”)')).toBeVisible()
  // Having been told of “Requested”, Theo saves again, and this time his own choice goes through.
  await saveRecord(page)

  await page.goBack()
  await showBlock(page, 'Tasks')
  await press(page, 'Add Task')
  await page.getByLabel('Task', { exact: true }).fill('Bleed the brakes')
  // Read while the form is open, because Maya has to find this request and close it before the
  // task is saved.
  const request = (await page.getByRole('combobox', { name: 'Work Request' }).textContent()) ?? ''
  // Works on whatever record Maya has open, so it serves for the task and for the request.
  // Choosing “Closed” opens the list of reasons by itself.
  const close = async () => {
    await choose(maya, 'Status', 'Closed')
    await maya.getByRole('option', { name: 'Repair Unnecessary' }).click()
    await saveRecord(maya)
  }
  // Theo has saved since Maya last loaded the task. Without the reload her own save would run into
  // that change.
  await maya.reload()
  await close()
  // Takes just the number out of the text of the box: a text with “WR-1047” in it gives “WR-1047”.
  await openRecord(maya, 'Work Requests', request.match(/WR-\d+/)?.[0] ?? '')
  await close()
  await save(page)
  await expect(page.getByText(/is closed by now/)).toBeVisible()
})

test('what was measured at a step still counts when a colleague has completed it first', async ({ page, client }) => {
  // Opens the checklist, then the row in it, and returns the row. It is called again after a
  // reload, which closes what was open.
  const openStep = async (page: Page) => {
    const step = (await openChecklist(page, 'Brake Check')).getByRole('listitem').filter({ hasText: 'Parking Brake' })
    await openRow(step, 'Parking Brake')
    return step
  }
  await page.goto('/')
  await client.signIn('Theo')
  await openTask(page)
  const step = await openStep(page)
  await step.getByRole('button', { name: 'Start Parking Brake' }).click()
  // Both entries stay unsaved in Theo's form while Maya measures 5 and completes the step.
  await step.getByLabel('Clicks to Full Stop').fill('6')
  await step.getByLabel('Remarks').fill('Cable is new')
  const maya = await client.invite('Maya', page.url())
  await checklistsOf(maya).scrollIntoViewIfNeeded()
  const theirs = await openStep(maya)
  await theirs.getByLabel('Clicks to Full Stop').fill('5')
  await theirs.getByRole('button', { name: 'Complete Parking Brake' }).click()
  await expect(theirs.getByRole('button', { name: 'Parking Brake is completed' })).toBeVisible()

  await step.getByRole('button', { name: 'Complete Parking Brake' }).click()
  // The step cannot be completed twice, but that must not cost Theo his entries: they stay in the
  // form, and he is told that 5 is stored by now.
  await expect(page.getByText('"Parking Brake" is completed, but its fields still have to be saved')).toBeVisible()
  await expect(page.getByText('Clicks to Full Stop (now “5”)')).toBeVisible()
  // Starts listening before the click, as a quick answer could otherwise arrive unnoticed.
  // Awaiting it keeps Maya's reload from overtaking the save.
  const stored = page.waitForResponse(/updatelistforstep/)
  await step.getByRole('button', { name: 'Save' }).click()
  await stored
  await maya.reload()
  await checklistsOf(maya).scrollIntoViewIfNeeded()
  await openStep(maya)
  // After the reload Maya's form shows what is stored: Theo's 6 has replaced her 5, and the remark
  // that only he has written is there too.
  await expect(theirs.getByLabel('Clicks to Full Stop')).toHaveValue('6')
  await expect(theirs.getByLabel('Remarks')).toHaveValue('Cable is new')
})

test('a PM interval that a colleague has chosen first stays', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Requests', 'WR-1047')
  const interval = async (page: Page) => (await showBlock(page, 'PM Interval')).getByRole('combobox')
  // Picks by position, so the two pages are sure to choose different intervals, the first and the
  // second, whatever these are called.
  const pick = async (page: Page, place: number) => {
    await (await interval(page)).click()
    await page.getByRole('option').nth(place).click()
  }
  await pick(page, 0)
  const alice = await client.invite('Alice', page.url())
  await pick(alice, 1)
  // The interval has a save button of its own. Alice uses it, while Maya's choice is only picked
  // so far.
  await press(alice, 'Save PM Interval')
  await expect(alice.getByText('PM Interval saved successfully')).toBeVisible()
  const theirs = (await (await interval(alice)).textContent()) ?? ''

  await page.getByLabel('Description').fill('Only when it is cold')
  // Saves the description and the picked interval together, and it is the interval that runs into
  // Alice's choice.
  await save(page)
  await expect(page.getByText('Somebody else has chosen the PM Interval meanwhile.')).toBeVisible()
  await saveRecord(page)
  await expect(await showBlock(page, 'PM Interval')).toContainText(theirs)
  // Shows that Alice's interval is the stored one and not merely what the form was left with.
  await page.reload()
  await expect(await showBlock(page, 'PM Interval')).toContainText(theirs)
})

test('nobody takes in a delivery that a colleague has received', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'A phone receives at once what is still on order.')
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Purchase Orders', 'PO-7403')
  // Enters one piece and returns the button unpressed, so that both have the same delivery in
  // hand. The exact name keeps it apart from longer ones such as “Receive Parts”.
  const receive = async (page: Page) => {
    await pressCommand(page, 'Receive Parts')
    const window = page.getByRole('dialog', { name: 'Receive Parts' })
    await window.getByRole('group', { name: 'HB-1125' }).getByLabel('Quantity').first().fill('1')
    return window.getByRole('button', { name: 'Receive', exact: true })
  }
  const mine = await receive(page)
  const maya = await client.invite('Maya', page.url())
  await (await receive(maya)).click()
  // The title changes to the new receipt, which proves that Maya's delivery is booked before Piotr
  // clicks.
  await expect(maya).toHaveTitle(/^Purchase Receipt: RC-/)
  await mine.click()
  await expect(page.getByText(/Others have changed this meanwhile:.*HB-1125 \(1 of/)).toBeVisible()
  // No receipt has been opened for Piotr: he is still on the order.
  await expect(page).toHaveTitle(/^Purchase Order: /)
})

test('nothing is ordered that a colleague has refused meanwhile, nor more than they still ask for', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Work Estimates', 'WE-306')
  const alice = await client.invite('Alice', page.url())
  await choose(alice, 'Status', 'Closed')
  // The next list opens by itself.
  await alice.getByRole('option', { name: 'Not Approved' }).click()
  await saveRecord(alice)
  await pressCommand(page, 'Create Work Order')
  await expect(page.getByText('Others have changed this meanwhile: Disposition (now “Not Approved”)')).toBeVisible()
  // The first attempt only tells Maya of the refusal. Pressing again after that counts as her
  // decision, and the work order is created.
  await pressCommand(page, 'Create Work Order')
  await expect(page).toHaveTitle(/^Work Order: /)

  await openRecord(page, 'Purchase Requisitions', 'PR-3102')
  await pressCommand(page, 'Create Purchase Order')
  const window = page.getByRole('dialog', { name: 'Create Purchase Order' })
  await choose(page, 'Part Storeroom', 'Small Parts Store')
  // The dialog on Maya's page is already filled with the old quantity when Alice lowers it to 2.
  await alice.goto(page.url())
  await (await showBlock(alice, 'Parts')).getByRole('link', { name: 'BPS-1074' }).click()
  await alice.getByLabel('Quantity', { exact: true }).fill('2')
  await saveRecord(alice)
  await window.getByRole('button', { name: 'Create', exact: true }).click()
  await expect(page.getByText('Others have changed this meanwhile: BPS-1074 (now 2 at $64.20)')).toBeVisible()
  // The dialog stays open and takes over the new quantity, so creating the order again would ask
  // for no more than 2.
  await expect(window.getByRole('group', { name: 'BPS-1074' }).getByLabel('Quantity')).toHaveValue('2')
})

test('what a colleague has written meanwhile is not deleted unseen', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Tasks', 'Lubricate the chassis', '2203')
  const alice = await client.invite('Alice', page.url())
  await alice.getByLabel('Notes').fill('Use the blue grease')
  await saveRecord(alice)
  // Deletes and confirms, without expecting an outcome: the first call is to be refused, the
  // second to go through.
  const remove = async () => {
    await pressCommand(page, 'Delete')
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  }
  await remove()
  await expect(page.getByText('Others have changed this meanwhile: Notes (now “Use the blue grease”)')).toBeVisible()
  // The refusal also puts Alice's note in front of Maya, so her second attempt is made knowing it.
  await expect(page.getByLabel('Notes')).toHaveValue('Use the blue grease')
  await remove()
  await expect(page).toHaveTitle(/^Tasks/)
  // Alice deletes a task that is already gone. That must not leave her stuck on its page.
  await pressCommand(alice, 'Delete')
  await alice.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click()
  await expect(alice).not.toHaveTitle(/Lubricate/)
})
