import { choose, expect, openFromMenu, saveRecord, test } from './client'

test('what holds for the company is kept as a whole, and only what was changed', async ({ page, client }) => {
  await page.goto('/')
  await client.signIn('Alice')
  await openFromMenu(page, 'Customer Settings')
  const writes: string[] = []
  page.on('request', (request) => {
    if (request.method() !== 'GET' && request.url().includes('/settings/settings/')) writes.push(request.url())
  })
  await page.getByRole('navigation', { name: 'Settings' }).getByRole('button', { name: 'Accounting' }).click()
  await expect(page.getByRole('heading', { name: 'Accounting Settings' })).toBeInViewport()
  await saveRecord(page)
  expect(writes).toEqual([])

  const name = page.getByRole('textbox', { name: 'Company Name' })
  await name.fill('Brightwater Fleet')
  await choose(page, 'Decimal Places of Prices', '3')
  await client.behave({ fail: { 'settings/settings': 503 } })
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('Company Name:')).toBeVisible()
  await expect(name).toHaveValue('Brightwater Fleet')

  await client.behave()
  await saveRecord(page)
  await page.reload()
  await expect(name).toHaveValue('Brightwater Fleet')
  await expect(page.getByRole('combobox', { name: 'Decimal Places of Prices' })).toHaveText('3')
})
