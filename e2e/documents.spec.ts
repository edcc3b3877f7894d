import type { Page } from '@playwright/test'
import { type Client, expect, openFromMenu, test } from './client'

async function openAssets(page: Page, client: Client) {
  await page.goto('/')
  await client.signIn('Maya')
  await openFromMenu(page, 'Assets')
}

/** Made once it comes into view. */
async function documentsOf(page: Page) {
  const block = page.locator('[data-title="Documents"]')
  await block.scrollIntoViewIfNeeded()
  return block
}

test('a picture is added to an asset, looked at and removed again', async ({ page, client, isMobile }) => {
  await openAssets(page, client)
  await page.getByRole('list', { name: 'Assets' }).getByRole('link').first().click()
  const upload = (await documentsOf(page)).getByRole('button', { name: 'upload' })
  if (isMobile) {
    await upload.click()
    await page.getByRole('button', { name: 'Camera' }).click()
  } else {
    const chooser = page.waitForEvent('filechooser')
    await upload.click()
    const buffer = await page.screenshot({ type: 'jpeg' })
    await (await chooser).setFiles({ name: 'Dent.jpg', mimeType: 'image/jpeg', buffer })
  }
  await expect(page.getByText('Document successfully uploaded.')).toBeVisible()

  await page.reload()
  const documents = (await documentsOf(page)).getByRole('listitem')
  await documents.getByRole('button').first().click()
  const picture = page.getByRole('dialog').getByRole('img')
  await expect(picture).toHaveJSProperty('naturalWidth', isMobile ? 720 : 1280)
  await page.getByRole('button', { name: 'Close' }).click()

  await documents.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('Document successfully removed')).toBeVisible()
  await expect(documents).toHaveCount(0)
})

test('beside a new asset the documents of all can be opened, no more', async ({ page, client, isMobile }) => {
  await openAssets(page, client)
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  const block = await documentsOf(page)

  // A phone's own browser asks for it without signing in.
  const opened = isMobile
    ? page.context().waitForEvent('response', (answer) => answer.url().includes('/file?') && answer.ok())
    : page.waitForEvent('popup')
  await block.getByRole('button', { name: 'Insurance Card.pdf' }).click()
  await opened
  await expect(block.getByRole('button', { name: /upload|Delete/ })).toHaveCount(0)
})
