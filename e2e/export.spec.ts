/*
 * Sends tables and single records out in the formats of the export dialog, and compares the files
 * with what the page shows. The helpers build on each other: open brings up the dialog, saveFile
 * goes from there to the text of a downloaded file, and send presses OK in a dialog that is
 * already set up and returns both the request and its answer. Files are read back and counted; for
 * PDF and mail, the tests look at what was asked of the server. The dialog keeps choices between
 * two openings, and the tests rely on that.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, openRecord, test } from './client'

const dialogOf = (page: Page) => page.getByRole('dialog', { name: 'Export Reports' })
const take = (page: Page, name: string) => page.getByRole('option', { name, exact: true }).click()

async function open(page: Page) {
  await page.getByRole('button', { name: 'Export' }).click()
  await dialogOf(page).getByRole('tab', { name: 'Format' }).click()
}

/** What the next press of OK asks for, and the answer. */
async function send(page: Page) {
  // The wait starts before the click, so that a quick answer is not missed.
  const answered = page.waitForResponse('**/reports/reportfiles/create')
  await dialogOf(page).getByRole('button', { name: 'OK' }).click()
  const answer = await answered
  return { asked: answer.request().postDataJSON(), answer }
}

/** The file that people get for a format other than PDF. */
async function saveFile(page: Page, format: string) {
  await open(page)
  await dialogOf(page).getByRole('button', { name: format }).click()
  const saved = page.waitForEvent('download')
  await dialogOf(page).getByRole('button', { name: 'OK' }).click()
  const file = await saved
  // For "CSV" the pattern is \.csv$, so the file has to end in the format that was chosen.
  expect(file.suggestedFilename()).toMatch(new RegExp(`\\.${format.toLowerCase()}$`))
  await expect(dialogOf(page)).toBeHidden()
  return readFile(await file.path(), 'utf8')
}

test('a table leaves as files with every row that it stands for, and by mail each week', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Phones show a list instead.')
  await page.goto('/#/mobile/cards/asset-costs-list')
  await client.signIn('Maya')
  await expect(page.getByText('50,000 rows')).toBeVisible()
  await page.getByRole('button', { name: 'Filter', exact: true }).click()
  await page.getByRole('button', { name: 'Add Filter' }).click()
  // Works by keyboard alone: each text narrows a list, Enter takes the match and Tab moves on to
  // the next box. The value "Disposal" is typed into the box that the last Tab leads to.
  for (const text of ['Category', 'Equals']) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await page.keyboard.press('Tab')
  }
  await page.keyboard.type('Disposal')
  await page.getByRole('button', { name: 'Add Group By' }).click()
  await page.getByRole('dialog').getByRole('combobox').last().click()
  await take(page, 'Work Reason')
  await page.getByRole('button', { name: 'Apply' }).click()
  // Row 0 holds the titles, so row 1 is the head of the first group. Its count of 2,000 is used
  // again for the file.
  await expect(page.getByRole('row').nth(1)).toContainText('Work Reason: Accident (2,000)')

  const lines = (await saveFile(page, 'CSV')).trimEnd().split('\r\n')
  // One line of titles and 10,000 rows. Without trimEnd, the line break at the end would count as
  // one more line.
  expect(lines).toHaveLength(10_001)
  expect(lines[0]).toMatch(
    /^Asset,Asset Name,Year,Month,Date,Category,Work Reason,System,Hours,Cost,.*Radio Call Sign.*Odometer Reading/,
  )
  // Splitting at each comma works as long as no title or value contains one.
  const [titles, ...rows] = lines.map((line) => line.split(','))
  // Finds a column by its title, so the checks do not depend on its position.
  const valuesOf = (title: string, group: string[][]) => group.map((row) => row[titles.indexOf(title)])
  expect(new Set(valuesOf('Category', rows))).toEqual(new Set(['Disposal']))
  // The file has no heads of groups, but its rows have to keep their order: the first 2,000 belong
  // to Accident, with the highest costs first.
  const firstGroup = rows.slice(0, 2_000)
  expect(new Set(valuesOf('Work Reason', firstGroup))).toEqual(new Set(['Accident']))
  const costs = valuesOf('Cost', firstGroup).map(Number)
  expect(costs).toEqual(costs.toSorted((one, other) => other - one))

  await open(page)
  await dialogOf(page).getByRole('tab', { name: 'CSV Options' }).click()
  await dialogOf(page).getByRole('switch', { name: 'Include Header Row' }).click()
  // The dialog is left with Cancel, and still the next file comes without titles: its first line
  // is the first row of the file before.
  await dialogOf(page).getByRole('button', { name: 'Cancel' }).click()
  expect((await saveFile(page, 'CSV')).split('\r\n')[0]).toBe(lines[1])
  expect(JSON.parse(await saveFile(page, 'JSON'))).toHaveLength(10_000)
  expect((await saveFile(page, 'XML')).match(/<record>/g)).toHaveLength(10_000)

  await open(page)
  await dialogOf(page).getByRole('button', { name: 'PDF' }).click()
  await dialogOf(page).getByRole('tab', { name: 'PDF Options' }).click()
  await dialogOf(page).getByRole('button', { name: 'A4' }).click()
  await dialogOf(page).getByRole('button', { name: 'Landscape' }).click()
  // The popup may open before the answer is read, so the wait for it starts ahead of send.
  const shown = page.waitForEvent('popup')
  const { asked } = await send(page)
  await shown
  expect(asked.pdfParameters.request.page).toMatchObject({ size: 'A4', landscapeOrientation: true })
  await expect(page.getByText('report has been opened in a new window')).toBeVisible()

  await open(page)
  await dialogOf(page).getByRole('button', { name: 'Email' }).click()
  await dialogOf(page).getByRole('tab', { name: 'Email Options' }).click()
  // The blanks around the comma are there on purpose; the request has to carry two clean
  // addresses.
  await page.getByRole('textbox', { name: 'Recipients' }).fill('theo@fleet.example , ana@fleet.example')
  await page.getByRole('textbox', { name: 'Subject' }).fill('Costs')
  await page.getByRole('textbox', { name: 'Body' }).fill('What disposal has cost.')
  await dialogOf(page).getByRole('tab', { name: 'Schedule' }).click()
  await dialogOf(page).getByRole('button', { name: 'Weekly' }).click()
  // Weekly alone is not enough: without the number of weeks and the day, OK is refused and the
  // dialog stays open.
  await dialogOf(page).getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Please ensure all fields are filled in before continuing.')).toBeVisible()
  await page.getByRole('textbox', { name: 'Every # Weeks' }).fill('2')
  await page.getByRole('combobox', { name: 'Day of Week' }).click()
  await take(page, 'Sunday')
  await dialogOf(page).getByRole('button', { name: 'OK' }).click()

  // This OK leads to a form that asks for a name for the filter. The report itself goes out only
  // with the next OK, the one in send.
  const form = page.getByRole('dialog', { name: 'Save Filter' })
  await form.getByRole('textbox', { name: 'Name' }).fill('Disposal by reason')
  await form.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Saved filter "Disposal by reason"')).toBeVisible()
  await expect(form).toBeHidden()
  const weekly = await send(page)
  await expect(page.getByText('Report created successfully!')).toBeVisible()
  // The recipients and the schedule are JSON texts within the JSON of the request, so they are
  // parsed once more.
  expect(JSON.parse(weekly.asked.configurations.Recipients)).toEqual(['theo@fleet.example', 'ana@fleet.example'])
  // Sunday is day 0, and the 2 is the number of weeks entered above.
  expect(JSON.parse(weekly.asked.scheduleData)).toMatchObject({ Interval: 2, IncludedDays: 0 })
  // The request carries a token of the user, which the answer must not repeat.
  expect(await weekly.answer.text()).not.toContain(weekly.asked.refreshToken)
})

test('work orders leave as they were looked for, one of them as it stands, and a refusal keeps every choice', async ({
  page,
  client,
}) => {
  await page.goto('/#/mobile/cards/work-orders-list')
  await client.signIn('Maya')
  await page.getByRole('button', { name: 'Filter' }).click()
  await page.getByRole('menuitem', { name: 'Open' }).click()
  await expect(page.getByText('Saved filter "Open"')).toBeVisible()
  const search = page.getByRole('searchbox')
  await search.fill('Line Bus')
  await search.press('Enter')
  await search.blur()
  const rows = page.getByRole('list', { name: 'Work Orders' }).getByRole('listitem')
  // Waits until the search has taken effect; count, right below, reads the rows at once.
  await expect(rows.filter({ hasNotText: 'Line Bus' })).toHaveCount(0)
  const found = await rows.count()

  await client.behave({ fail: { reports: 500 } })
  await open(page)
  await dialogOf(page).getByRole('button', { name: 'CSV' }).click()
  await dialogOf(page).getByRole('textbox', { name: 'Report Name' }).fill('Buses')
  await dialogOf(page).getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  const saved = page.waitForEvent('download')
  // Nothing is chosen again after the refusal, so the format and the name of the file have to come
  // from the first attempt.
  await dialogOf(page).getByRole('button', { name: 'OK' }).click()
  const file = await saved
  expect(file.suggestedFilename()).toBe('Buses.csv')
  // The rows that were found, and one line of titles.
  expect((await readFile(await file.path(), 'utf8')).trimEnd().split('\r\n')).toHaveLength(found + 1)

  await rows.first().getByRole('link').click()
  const name = await page.getByRole('textbox', { name: 'Work Order' }).inputValue()
  // A record that is open leaves as a list with itself as the one entry.
  expect(JSON.parse(await saveFile(page, 'JSON'))).toMatchObject([{ workOrderIdentifier: name }])
  await open(page)
  await dialogOf(page).getByRole('button', { name: 'PDF' }).click()
  const { asked, answer } = await send(page)
  expect(answer.headers()['content-type']).toBe('application/pdf')
  // As a PDF, the record is asked for by the name of its card.
  expect(asked.pdfParameters.request.cards).toMatchObject([{ name: 'work-order-details' }])
})

test('what stands in a table beside a record is offered in no format that would leave it out', async ({
  page,
  client,
  isMobile,
}) => {
  test.skip(isMobile, 'Phones show no such command there.')
  await page.goto('/')
  await client.signIn('Piotr')
  await openRecord(page, 'Storerooms', 'Small Parts Store')
  await page.getByRole('region', { name: 'Parts on Hand' }).getByRole('button', { name: 'Export' }).click()
  // Once CSV is there, the formats have been drawn, and the absence of PDF means something.
  await expect(dialogOf(page).getByRole('button', { name: 'CSV' })).toBeVisible()
  await expect(dialogOf(page).getByRole('button', { name: 'PDF' })).toHaveCount(0)
})
