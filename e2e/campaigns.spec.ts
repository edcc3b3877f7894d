/*
 * Takes one campaign from its first ten assets through a changed filter, a failed save and a
 * reload to its submission, after which the assets are locked. The screen's Save does not store
 * the choice of assets; the block has a button of its own for that. The order matters, since
 * nothing can be chosen any more after the last step.
 */
import { expect, openFromMenu, save, saveRecord, showBlock, test } from './client'

test('a manager chooses the assets of a campaign by a filter, which is kept until the campaign is submitted', async ({
  page,
  client,
}) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Campaigns')
  await page.getByRole('link').filter({ hasText: 'CA-22' }).click()

  const block = await showBlock(page, 'Assets')
  await expect(block.getByRole('listitem')).toHaveCount(10)
  const choose = block.getByRole('button', { name: 'Choose Assets' })
  await choose.click()
  await block.getByRole('button', { name: 'Filter', exact: true }).click()
  const filter = page.getByRole('dialog', { name: 'Filter' })
  const make = filter.getByRole('textbox', { name: 'Value' })
  await expect(make).toHaveValue('Varnholt')
  await make.fill('Grünhag')
  await filter.getByRole('button', { name: 'Apply' }).click()
  await expect(block.getByText('5 rows, filtered')).toBeVisible()

  // Not saveRecord, because the page answers with another message while a choice of assets is
  // still open.
  await save(page)
  await expect(page.getByText('Everything else is saved.')).toBeVisible()

  // What has been chosen is still there for the next try.
  await client.behave({ fail: { 'maintenance/campaignassets/savemultipleforcampaign': 500 } })
  // The button counts what the filter leaves, and is found again under the same name after the
  // failure only if the five are still chosen.
  const saveAssets = block.getByRole('button', { name: 'Save 5 Assets' })
  await saveAssets.click()
  await expect(page.getByText('The service is out of order.')).toBeVisible()
  await client.behave()
  await saveAssets.click()
  await expect(block.getByRole('listitem').filter({ hasText: 'Park Mower' })).toHaveCount(5)

  await page.reload()
  await block.scrollIntoViewIfNeeded()
  // The reload has emptied the page, so the filter that shows now was kept by the service.
  await choose.click()
  await expect(block.getByText('5 rows, filtered')).toBeVisible()
  await expect(block.getByRole('grid')).toContainText('Grünhag')

  await page.getByRole('combobox', { name: 'Disposition', exact: true }).click()
  await page.getByRole('option', { name: 'Submitted', exact: true }).click()
  await saveRecord(page)
  await page.reload()
  await block.scrollIntoViewIfNeeded()
  await expect(block).toContainText('Once a Campaign is submitted, Assets may not be modified.')
  await expect(block.getByRole('listitem')).toHaveCount(5)
  await expect(block.getByRole('button')).toHaveCount(0)
})
