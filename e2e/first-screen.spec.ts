import { gzipSync } from 'node:zlib'
import { expect, logIn, test } from './client'

test('the first screen is small enough for a phone on a bad line', async ({ page }) => {
  const sizes = { js: 0, css: 0 }
  const read: Promise<unknown>[] = []
  page.on('response', (response) => {
    for (const kind of ['js', 'css'] as const)
      if (response.url().includes('/assets/') && response.url().endsWith(`.${kind}`))
        read.push(response.body().then((body) => (sizes[kind] += gzipSync(body).length)))
  })
  await page.goto('/')
  await expect(logIn(page)).toBeVisible()
  await Promise.all(read)

  expect(sizes.js).toBeGreaterThan(0)
  expect(sizes.js).toBeLessThan(150_000)
  expect(sizes.css).toBeLessThan(45_000)
})
