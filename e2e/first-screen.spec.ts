/*
 * Watches the network while the app starts: how many compressed bytes of script and style come
 * before the sign-in, and in which order data is asked for after a reload. Both tests attach their
 * listeners before the navigation they measure, or the earliest traffic would be missed.
 */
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
  // The listener cannot be awaited, so the sizes are complete only once these bodies have been
  // read and added up.
  await Promise.all(read)

  // Without this, a changed path or ending would leave the sum at 0 and pass the limit below.
  expect(sizes.js).toBeGreaterThan(0)
  expect(sizes.js).toBeLessThan(150_000)
  expect(sizes.css).toBeLessThan(45_000)
})

test('the first list is asked for once, while the start still reads what else it needs', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Fleet Manager')
  const rows = page.getByRole('list', { name: 'Assets' }).getByRole('link')
  await expect(rows.first()).toBeVisible()

  await client.behave({ delay: 300 })
  const steps: string[] = []
  const note = (step: string) => (url: string) => {
    const [, name] = /\/(card-assets-list|assets\/assets|customercurrencies)/.exec(url) ?? []
    if (name) steps.push(`${name} ${step}`)
  }
  const [asked, answered] = [note('asked'), note('answered')]
  page.on('request', (request) => asked(request.url()))
  page.on('response', (response) => answered(response.url()))
  await page.reload()
  await expect(rows.first()).toBeVisible()
  // A request that was never made has index -1 and would pass here; the count below catches that.
  expect(steps.indexOf('card-assets-list asked')).toBeLessThan(steps.indexOf('customercurrencies answered'))
  expect(steps.filter((step) => step === 'card-assets-list asked')).toHaveLength(1)
})
