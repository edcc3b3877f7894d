/*
 * Has a driver report a problem in two ways, in a dialog opened from an asset and in the form
 * reached from the menu. The first test lets the attaching of documents fail and saves again; the
 * second leaves out a required field and then supplies it. Both finish in the list of work
 * requests, where one match has to be found, so a report made twice would fail.
 */
import { choose, expect, openFromMenu, save, saveRecord, showBlock, test } from './client'

test('a driver reports a problem with a photo and a document, once', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Dana')
  const openList = async (name: string) => {
    await page.getByRole('button', { name: 'Menu' }).click()
    await page.getByRole('navigation', { name: 'Menu' }).getByRole('link', { name }).first().click()
    // Returns a locator, which is looked up anew when it is used, so callers can filter it before
    // the items have loaded.
    return page.getByRole('list', { name }).getByRole('listitem')
  }
  const van = (await openList('My Assets')).filter({ hasText: '1205' })
  await van.getByRole('button', { name: 'Add Work Request' }).click()
  const problem = page.getByRole('dialog', { name: 'Add Work Request' })
  await problem.getByText('Safety Defect').click()
  await problem.getByRole('button', { name: 'Continue' }).click()
  await expect(problem.getByRole('combobox', { name: 'Priority' })).toHaveText('High')
  await problem.getByLabel('Description').fill('The mirror is broken')

  async function addFile(name: string, mimeType: string, buffer: Buffer) {
    // Waits for the chooser before the click that opens it, or the event could be missed. On a
    // phone a further choice comes in between, so the promise is awaited after both clicks.
    const chooser = page.waitForEvent('filechooser')
    await problem.getByRole('button', { name: 'upload' }).click()
    if (isMobile) await page.getByRole('button', { name: 'Files' }).click()
    await (await chooser).setFiles({ name, mimeType, buffer })
  }
  const documents = problem.getByRole('list', { name: 'Photos/Documents' }).getByRole('listitem')
  // A screenshot is a real JPEG, which gives the preview something to decode.
  await addFile('Mirror.jpg', 'image/jpeg', await page.screenshot({ type: 'jpeg' }))
  // A ratio of 1 asks for the whole picture to be in view; by default a sliver would do.
  await expect(documents.locator('img')).toBeInViewport({ ratio: 1 })
  // Added just to be removed again: this file must be missing from the documents of the finished
  // request.
  await addFile('Wrong.txt', 'text/plain', Buffer.from('Wrong'))
  await documents.getByRole('button', { name: 'Delete Wrong' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(documents).toHaveCount(1)
  await addFile('Accident.txt', 'text/plain', Buffer.from('By a branch'))

  await client.behave({ fail: { 'entities/documentmappings': 500 } })
  await problem.getByRole('button', { name: 'Save' }).click()
  // The message speaks of the documents alone, and the dialog stays open, as Save is pressed in it
  // again below.
  await expect(page.getByText('its documents are not attached')).toBeVisible()
  await client.behave()
  // Has to finish the report begun by the first save. Three clicks on Save in all must still lead
  // to one request with its two documents.
  await problem.getByRole('button', { name: 'Save' }).dblclick()
  await expect(problem).toBeHidden()
  await expect(page.getByText(/WR-\d+ reported/)).toBeVisible()

  const request = (await openList('Work Requests')).filter({ hasText: 'The mirror is broken' })
  await expect(request).toHaveCount(1)
  await request.getByRole('link').click()
  const block = await showBlock(page, 'Documents')
  await expect(block.getByRole('listitem')).toHaveText([/Mirror/, /Accident/])
})

test('who has never seen the client reports a problem from the menu on', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Dana')
  await openFromMenu(page, 'Report a Problem')
  await choose(page, 'Asset', '1205')
  await page.getByLabel('Description').fill('The wipers smear')
  // The priority is still missing, so this save is meant to be refused.
  await save(page)
  await expect(page.getByText('Required', { exact: true })).toBeVisible()
  await choose(page, 'Priority', 'Normal')
  await saveRecord(page)
  // The number in the title shows that the form has become a stored request.
  await expect(page).toHaveTitle(/^Report a Problem: WR-\d+/)
  await openFromMenu(page, 'Work Requests')
  await expect(page.getByRole('link', { name: /The wipers smear.*1205/ })).toHaveCount(1)
})
