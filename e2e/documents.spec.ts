/*
 * Follows documents from the block of an asset: one is added, viewed and deleted, and an existing
 * one is opened. Phones and desktops take different ways to the same result, so both tests branch
 * on isMobile for the step that differs, the source of the picture or the sign that a file was
 * opened, and share the checks after it.
 */
import type { Page } from '@playwright/test'
import { expect, openRecord, showBlock, test } from './client'

const documentsOf = (page: Page) => showBlock(page, 'Documents')

test('a picture is added to an asset, looked at and removed again', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '1101')
  const upload = (await documentsOf(page)).getByRole('button', { name: 'upload' })
  if (isMobile) {
    await upload.click()
    await page.getByRole('button', { name: 'Camera' }).click()
  } else {
    // The wait has to begin before the click that opens the chooser, and is awaited further down.
    const chooser = page.waitForEvent('filechooser')
    await upload.click()
    // A screenshot of the page serves as the picture, so the test needs no image file.
    const buffer = await page.screenshot({ type: 'jpeg' })
    await (await chooser).setFiles({ name: 'Dent.jpg', mimeType: 'image/jpeg', buffer })
  }
  await expect(page.getByText('Document successfully uploaded.')).toBeVisible()

  // After a reload, the picture can come only from what was stored.
  await page.reload()
  const documents = (await documentsOf(page)).getByRole('listitem')
  await documents.getByRole('button').first().click()
  const picture = page.getByRole('dialog').getByRole('img')
  // An image that does not load has a natural width of 0, so this shows that it was really drawn.
  // The camera's picture is 720 wide, the screenshot 1280.
  await expect(picture).toHaveJSProperty('naturalWidth', isMobile ? 720 : 1280)
  await page.getByRole('button', { name: 'Close' }).click()

  await documents.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Document successfully removed')).toBeVisible()
  await expect(documents).toHaveCount(0)
})

test('the papers of an asset can be opened, and not beside a new one', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openRecord(page, 'Assets', '2203')
  // A phone's own browser asks for it without signing in.
  const opened = isMobile
    ? page.context().waitForEvent('response', (answer) => answer.url().includes('/file?') && answer.ok())
    : page.waitForEvent('popup')
  await (await documentsOf(page)).getByRole('button', { name: 'Insurance Card.pdf', exact: true }).click()
  await opened

  await page.goto('/#/mobile/cards/asset-details')
  // The form has to be ready first, since the check for nothing at all would pass on an empty
  // page.
  await expect(page.getByRole('button', { name: 'Save' })).toBeEnabled()
  await expect(page.locator('[data-title]')).toHaveCount(0)
})
