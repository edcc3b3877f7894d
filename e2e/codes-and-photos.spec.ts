/*
 * Gives an asset a tag and a photo, by the means of a phone or of a desk, and reads both back
 * after a reload. The ways differ only in how the code or the picture gets in; the checks that
 * follow are the same for both. The photo test slows the service, and on a desk the reading of the
 * picture too, so that Save is pressed while the photo is still on its way.
 */
import type { Page } from '@playwright/test'
import { expect, saveRecord, test } from './client'

async function openAsset(page: Page) {
  await page.getByRole('list', { name: 'Assets' }).getByRole('link').first().click()
}

/** Takes as long for a small picture as a browser does for a large one. */
function readPicturesSlowly() {
  // The browser's own function is kept, because the replacement calls it after half a second. The
  // change lasts until the page is reloaded.
  const read = window.createImageBitmap
  window.createImageBitmap = async (file: ImageBitmapSource) => {
    await new Promise((resolve) => setTimeout(resolve, 500))
    return read(file)
  }
}

test('a scanned asset tag is drawn as the barcode that was scanned', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openAsset(page)

  const tag = page.getByRole('button', { name: 'Asset Tag YARD-2041' })
  if (isMobile) {
    await page.getByRole('button', { name: 'Asset Tag' }).click()
    // The shell is told what it will read before the scan is started.
    await page.evaluate("phoneShell.scans({ text: 'YARD-2041' })")
    await page.getByRole('button', { name: 'Scan Asset Tag' }).click()
  } else {
    // The scanner of a desk types, over the code that is there.
    await page.getByRole('button', { name: 'Asset Tag' }).focus()
    await page.keyboard.type('YARD-2041')
    await page.keyboard.press('Enter')
    await expect(tag).toBeFocused()
    // A scan that is broken off with Escape must leave the code before it untouched.
    await page.keyboard.type('7')
    await page.keyboard.press('Escape')
  }
  await expect(tag).toBeVisible()

  await saveRecord(page)
  await page.reload()
  await expect(tag).toBeVisible()
})

test('a photo is saved also by whoever does not wait for it, and removed again', async ({ page, client, isMobile }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openAsset(page)
  const photo = page.getByRole('button', { name: 'Photo' })
  const picture = photo.locator('img')

  await photo.click()
  await client.behave({ delay: 1000 })
  if (isMobile) {
    await page.getByRole('button', { name: /Camera|Take Photo/ }).click()
    await expect(picture).toBeVisible()
  } else {
    await page.evaluate(readPicturesSlowly)
    // The wait begins before the click, or the chooser could open unnoticed.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: /from Gallery/ }).click()
    await (await chooser).setFiles({ name: 'truck.png', mimeType: 'image/png', buffer: await page.screenshot() })
  }
  await saveRecord(page)
  await page.reload()
  await client.behave()
  // The natural width is that of the picture itself, so it also proves that the picture was loaded
  // and not just its frame.
  await expect(picture).toHaveJSProperty('naturalWidth', 720)

  await photo.click()
  await page.getByRole('button', { name: 'Delete Photo' }).click()
  await expect(picture).toHaveCount(0)
  await saveRecord(page)
  await page.reload()
  await expect(photo).toHaveAccessibleName('Photo: none')
})
