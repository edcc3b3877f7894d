import type { Locator, Page } from '@playwright/test'
import { expect } from './client'

export async function middle(element: Locator) {
  await element.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await element.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  return { x: x + width / 2, y: y + height / 2 }
}

async function drag(page: Page, dragged: Locator, to: Locator) {
  const { x, y } = await middle(dragged)
  await page.mouse.move(x, y)
  await page.mouse.down()
  // Lifted, it shows where it can go.
  await page.mouse.move(x + 10, y)
  const place = to.locator('.place')
  const target = await middle((await place.count()) ? place : to)
  await page.mouse.move(target.x, target.y)
  await expect(page.locator('.target').first()).toBeVisible()
  await page.mouse.up()
}

/** Without a mouse, people press the strip. */
export async function choosePlace(page: Page, moved: Locator, place: string | RegExp) {
  await moved.getByRole('button', { name: 'Move' }).click()
  await page.getByRole('dialog').getByRole('button', { name: place }).click()
}

/** With the mouse where there is one. The place is named for the others. */
export const moveTile = (page: Page, isMobile: boolean, moved: Locator, to: Locator, place: string | RegExp) =>
  isMobile ? choosePlace(page, moved, place) : drag(page, moved, to)
