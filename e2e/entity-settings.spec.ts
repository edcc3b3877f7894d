/*
 * Changes what the form of an asset consists of, and looks at the effect. The first test takes a
 * custom field through its whole life, from adding to deleting. The second has Alice build and
 * save a template with defaults, hidden fields, a rule and a driver, after which Maya makes an
 * asset from it and has to meet all of that. The helpers depend on the order of calls:
 * openAssetSettings leads to the tree of templates, addTemplate leaves the new one open, and field
 * finds blocks in whichever tab is showing.
 */
import type { Page } from '@playwright/test'
import { choose, expect, openFromMenu, save, saveRecord, showBlock, test } from './client'

async function openAssetSettings(page: Page) {
  await openFromMenu(page, 'Fields and Templates')
  // The word has to end after "Asset", so a link named "Assets" does not match; of the others that
  // begin with the word, the first is taken.
  await page
    .getByRole('link', { name: /^Asset\b/ })
    .first()
    .click()
  await expect(page.getByRole('heading', { name: 'Select Template' })).toBeVisible()
}

const editor = (page: Page, name: string) => page.getByRole('region', { name, exact: true })

async function saveTemplate(page: Page, name: string) {
  await editor(page, name).getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText(`${name} Template saved successfully.`)).toBeVisible()
}

const chooseTemplate = (page: Page, name: string) =>
  page.getByRole('tree', { name: 'Templates' }).getByText(name, { exact: true }).click()

async function addTemplate(page: Page, parent: string, name: string) {
  // The parent has to be chosen and its editor open before the button is pressed, as the window
  // itself is given nothing but a name.
  await chooseTemplate(page, parent)
  await expect(editor(page, parent)).toBeVisible()
  await page.getByRole('button', { name: 'Add Template' }).click()
  const window = page.getByRole('dialog', { name: 'Add Template' })
  await window.getByLabel('Template Name').fill(name)
  await window.getByRole('button', { name: 'Save' }).click()
  await expect(window).toBeHidden()
  // Opens the new template, so that the edits of the caller go into it and not into its parent.
  await chooseTemplate(page, name)
  await expect(editor(page, name)).toBeVisible()
}

/** The block of one field in a template, once it has come into view. */
async function field(page: Page, title: string) {
  // Should blocks lie inside each other, the outer one contains the heading as well; the last
  // match is the innermost.
  const block = page.locator('.block', { has: page.getByRole('heading', { name: title, exact: true }) }).last()
  await block.scrollIntoViewIfNeeded()
  await expect(block.getByText('Hidden?')).toBeVisible()
  return block
}

test('a field that offers a choice gets a name, loses a choice and gets another, and goes again', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openAssetSettings(page)

  // The button may be named in the singular or the plural, so either will do.
  await page
    .getByRole('button', { name: 'Add Custom Fields' })
    .or(page.getByRole('button', { name: 'Add Custom Field' }))
    .click()
  await page.getByLabel('Custom Field Name').fill('Body')
  await choose(page, 'Type', 'Drop Down Selection')
  for (const value of ['Flatbed', 'Box', 'Tank']) {
    await page.getByLabel('Add a value').fill(value)
    await page.keyboard.press('Enter')
  }
  await editor(page, 'Add Custom Field').getByRole('button', { name: 'Save' }).click()

  await page.getByRole('button', { name: /^Body/ }).click()
  await page.getByLabel('Custom Field Name').fill('Bodywork')
  await page.getByRole('button', { name: 'Remove Box' }).click()
  await page.getByLabel('Add a value').fill('Crane')
  // The editor still bears the stored name, although the field already says "Bodywork".
  await editor(page, 'Update Body').getByRole('button', { name: 'Save' }).click()

  await page.getByRole('button', { name: /^Bodywork/ }).click()
  // Flatbed, Box and Tank, less Box and with Crane, make three again.
  await expect(page.getByRole('button', { name: /^Remove / })).toHaveCount(3)
  await expect(page.getByText('Crane')).toBeVisible()
  await page.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  // The list has to be back before the absence of the deleted field means anything.
  await expect(page.getByRole('button', { name: /^Asset Tag/ })).toBeVisible()
  await expect(page.getByRole('button', { name: /^Bodywork/ })).toHaveCount(0)
})

test('a new asset is what its template says, and refuses what that forbids', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openAssetSettings(page)
  await addTemplate(page, 'Vehicle', 'Snow Plow')

  await page.getByRole('tab', { name: 'Specification Details' }).click()
  await (await field(page, 'License Plate')).getByRole('switch', { name: 'Hidden?' }).click()
  const make = await field(page, 'Make')
  await make.getByRole('textbox', { name: 'Default Value' }).fill('Northfield')
  const year = await field(page, 'Year')
  await year.getByRole('button', { name: 'Add Rule' }).click()
  // On a phone the list opens by itself.
  if (!isMobile) await year.getByRole('combobox', { name: 'Rule', exact: true }).click()
  await page.getByRole('option', { name: 'NumericMinimum' }).click()
  // With a minimum of 2015, the year 2001 has to be refused below and 2020 taken.
  await year.getByRole('textbox', { name: 'Rule Value' }).fill('2015')

  await page.getByRole('tab', { name: 'Custom Specifications' }).click()
  const payload = await field(page, 'Payload Tons')
  await payload.getByRole('textbox', { name: 'Order' }).fill('0')
  await payload.getByRole('textbox', { name: 'Default Value' }).fill('7.5')
  await (await field(page, 'Radio Call Sign')).getByRole('switch', { name: 'Hidden?' }).click()

  await page.getByRole('tab', { name: 'Related Items' }).click()
  await page.getByRole('button', { name: 'Add Driver Assignment' }).click()
  await choose(page, 'Driver', 'Dana Reyes')
  // Choosing another template with unsaved changes brings up a question. Stay has to keep both the
  // template and the edits, or the Save that follows would have nothing of them to store.
  await chooseTemplate(page, 'Machine')
  await page.getByRole('button', { name: 'Stay' }).click()
  await saveTemplate(page, 'Snow Plow')

  // Maya comes in only after the template is saved, so what she sees was stored and is not left
  // over from Alice's page.
  const colleague = await client.invite('Maya', '/')
  await openFromMenu(colleague, 'Assets')
  await colleague.getByRole('button', { name: 'Add', exact: true }).click()
  await chooseTemplate(colleague, 'Snow Plow')
  await colleague.getByRole('button', { name: 'Continue' }).click()
  await expect(colleague.getByRole('textbox', { name: 'Make' })).toHaveValue('Northfield')
  await expect(colleague.getByLabel('Payload Tons')).toHaveValue('7.5')
  // The defaults above have shown that the form is filled, so a missing field is hidden and not
  // just late.
  await expect(colleague.getByLabel('License Plate')).toHaveCount(0)
  await expect(colleague.getByLabel('Radio Call Sign')).toHaveCount(0)

  await colleague.getByRole('textbox', { name: 'Asset', exact: true }).fill('9001')
  await colleague.getByRole('textbox', { name: 'Name', exact: true }).fill('Plow Nine')
  await choose(colleague, 'Type', 'Pickup')
  await choose(colleague, 'Site', 'North Depot')
  await colleague.getByLabel('Year').fill('2001')
  await save(colleague)
  await expect(colleague.getByText('Must not be less than 2015')).toBeVisible()
  await colleague.getByLabel('Year').fill('2020')
  await saveRecord(colleague)
  // Nobody entered a driver for this asset; the assignment comes from the Related Items of the
  // template.
  await expect((await showBlock(colleague, 'Drivers')).getByRole('link', { name: 'Dana Reyes' })).toBeVisible()
})
