/*
 * Prints barcodes and reads them back from the PDF, so that page size, content and position are
 * checked on the result itself; a last test adds an identifier to an asset. A long press opens the
 * print dialog, the download is awaited before the print button is clicked, and the picture in the
 * file is unpacked into dots for the barcode reader. Positions are turned from dots into inches
 * with the resolution the caller expects of that kind of print.
 */
import type { Locator, Page } from '@playwright/test'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { inflateSync } from 'node:zlib'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { expect, openFromMenu, showBlock, test } from './client'

// The reader would fetch its program from the web.
const reader = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm')
// This has to run before the first barcode is read, because the reader is set up with these bytes
// from the installed package.
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(reader)).buffer } })

/** Long enough to be meant: a click opens the barcode's text. */
async function hold(barcode: Locator, page: Page) {
  await barcode.scrollIntoViewIfNeeded()
  await barcode.locator('img').hover()
  // The button stays down until the dialog shows, so the test need not know how long a press has
  // to last.
  await page.mouse.down()
  await expect(page.getByRole('dialog', { name: 'Print Barcode' })).toBeVisible()
  await page.mouse.up()
}

/** The page that opens: its size in inches, the barcode on it, and where that begins, in inches from the picture's corner. */
async function readPrint(page: Page, dotsPerInch: number) {
  // A browser without a window of its own has no viewer, either.
  const file = readFileSync(await (await page.waitForEvent('download')).path())
  // Latin-1 gives one character for each byte, so a position found in the text is also the
  // position in the file, which the cut before unpacking relies on.
  const text = file.toString('latin1')
  // A PDF measures in points, 72 to the inch: 612 by 792 points give 8.5 by 11.
  const size = /MediaBox \[0 0 ([\d.]+) ([\d.]+)\]/
    .exec(text)
    ?.slice(1)
    .map((points) => Number(points) / 72)
  const picture = /Subtype \/Image\s+\/Width (\d+)\s+\/Height (\d+)[^]*?stream\n/.exec(text)
  if (!picture) throw new Error('There is nothing on the page.')

  const [width, height] = picture.slice(1).map(Number)
  // The reader wants four bytes for a dot, the file holds three. Filling with 255 makes the dots
  // opaque, and the loop then writes only the three colors.
  const data = new Uint8ClampedArray(width * height * 4).fill(255)
  // The match ends right behind "stream" and its line break, so the cut begins at the first packed
  // byte. It runs on to the end of the file, but unpacking stops where the packed data ends.
  const lines = inflateSync(file.subarray(picture.index + picture[0].length))
  // Each line begins with a byte that says how it is written: as differences from dot to dot.
  const written = width * 3 + 1
  for (let line = 0; line < height; line++) {
    const colors = [0, 0, 0]
    for (let place = 0; place < written - 1; place++) {
      // Each color adds to the same color of the dot before and wraps at 256: 250 followed by a
      // difference of 10 gives 4. The sums start at 0 again on every line, and the 1 skips the
      // line's leading byte.
      colors[place % 3] = (colors[place % 3] + lines[line * written + 1 + place]) % 256
      data[(line * width + Math.floor(place / 3)) * 4 + (place % 3)] = colors[place % 3]
    }
  }
  // If no barcode is found, taking the first result apart throws, and the test fails here.
  const [{ format, text: value, position }] = await readBarcodes({ data, width, height, colorSpace: 'srgb' })
  return { size, format, value, left: position.topLeft.x / dotsPerInch, top: position.topLeft.y / dotsPerInch }
}

async function openFirst(page: Page, list: string) {
  await openFromMenu(page, list)
  await page.getByRole('list', { name: list }).getByRole('link').first().click()
}

test('barcodes are printed on a label and on the chosen place of a sheet', async ({ page, client, isMobile }) => {
  test.skip(isMobile, 'Phones have no label printer.')
  await page.goto('/')
  await client.signIn('Alice')
  await openFirst(page, 'Vehicle Intakes')
  const bars = { barcode: page.getByRole('button', { name: 'Key Tag' }), format: 'Code39', value: 'KEY-4402' }
  const square = {
    barcode: page.getByRole('button', { name: 'Data Sheet' }),
    format: 'QRCode',
    value: 'https://oakridge.example/sheets/7312',
  }

  for (const { barcode, format, value } of [bars, square]) {
    await hold(barcode, page)
    // Not awaited yet: the call starts to listen for the download at once, and the click that
    // causes it comes next.
    const print = readPrint(page, 200)
    await page.getByRole('button', { name: 'Print to barcode printer' }).click()
    expect(await print).toMatchObject({ size: [1, 4], format, value })
  }

  // The last two numbers are where the label begins, in inches. Rows are one inch apart, so row 10
  // begins at 0.5 + 9 = 9.5.
  for (const [{ barcode, format, value }, row, col, left, top] of [
    [bars, 1, 1, 0.2, 0.5],
    [square, 10, 2, 4.45, 9.5],
  ] as const) {
    await hold(barcode, page)
    await page.getByRole('button', { name: 'Print to sheet' }).click()
    await page.getByLabel('Row (1-10)').fill(String(row))
    await page.getByLabel('Col (1-2)').fill(String(col))
    const print = readPrint(page, 300)
    await page.getByRole('button', { name: 'Print', exact: true }).click()
    const found = await print
    expect(found).toMatchObject({ size: [8.5, 11], format, value })
    // Within the label that begins there.
    expect(Math.floor((found.left - left) / 4)).toBe(0)
    // Rounding down gives 0 from the label's upper edge to just under an inch below it. For row
    // 10, a barcode at 9.7 passes, while 9.4 gives -1 and 10.6 gives 1.
    expect(Math.floor(found.top - top)).toBe(0)
  }
})

test('an asset shows its identifiers, and keeps one that is added', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Maya')
  await openFirst(page, 'Assets')
  const block = await showBlock(page, 'Identifiers')
  await expect(block.getByRole('listitem')).toHaveText([/Engine Number/, /Former Fleet Number/])

  await block.getByRole('button', { name: 'Add Identifier' }).click()
  await block.getByLabel('Value').fill('7002-118')
  await block.getByRole('combobox', { name: 'Identifier' }).click()
  await page.getByRole('option', { name: 'Fuel Card' }).click()
  const added = block.getByText('Fuel Card: 7002-118')
  await expect(added).toBeVisible()
  // No Save was pressed, so only a reload can show that the identifier was kept.
  await page.reload()
  await block.scrollIntoViewIfNeeded()
  await expect(added).toBeVisible()
})
