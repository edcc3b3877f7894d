/*
 * Two tests follow messages between people who each have a page of their own. In the first, Alice
 * writes to Theo, he answers from a second page, and the answer turns up in her list. The second
 * opens a message about a work order and goes from there to the record and back.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './client'

const list = '/#/mobile/cards/notification-recipients-list'

async function send(page: Page, subject: string, message: string) {
  await page.getByLabel('Subject').fill(subject)
  await page.getByRole('textbox', { name: 'Message' }).fill(message)
  await page.getByRole('button', { name: 'Send' }).click()
  // Waiting for the confirmation lets the caller go on to the other person's page, where the
  // message must already have arrived.
  await expect(page.getByText('Message sent successfully.')).toBeVisible()
}

test('a message reaches a colleague, and their answer comes back', async ({ page, client }) => {
  await page.goto(list)
  await client.signIn('Alice')
  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByRole('combobox', { name: 'Recipient' }).click()
  await page.getByText('Lindqvist, Theo').click()
  await send(page, 'Brake pads are here', 'They lie on your bench.')

  const theo = await client.invite('Theo', list)
  await theo.getByText('Brake pads are here').click()
  await expect(theo.getByLabel('From')).toHaveValue('Alice Novak')
  await expect(theo.getByRole('textbox', { name: 'Message' })).toHaveValue('They lie on your bench.')
  // The time differs from run to run, so any text at all will do.
  await expect(theo.getByLabel('Received')).toHaveValue(/./)
  await theo.getByRole('button', { name: 'Reply' }).click()
  await expect(theo.getByRole('combobox', { name: 'Recipient' })).toHaveText('Novak, Alice')
  // A reply that has been begun makes Back ask first. After Stay the form is still open, and send
  // replaces "Found" with the final subject.
  await theo.getByLabel('Subject').fill('Found')
  await theo.getByRole('button', { name: 'Back' }).click()
  await theo.getByRole('alertdialog', { name: 'Leave without saving?' }).getByRole('button', { name: 'Stay' }).click()
  await send(theo, 'Found them', 'Thank you.')

  await page.getByRole('button', { name: 'Back' }).click()
  await page.getByText('Found them').click()
  await expect(page.getByLabel('From')).toHaveValue('Theo Lindqvist')
})

test('a message about a record leads to that record', async ({ page, client }) => {
  await page.goto(list)
  await client.signIn('Theo')
  await page.getByText(/Work Order .+ is now In Progress/).click()
  const title = page.getByRole('textbox', { name: 'Title' })
  await expect(title).toHaveValue(/WO-\d+/)
  // Reading the value doesn't wait for it, so the check above must come first. Only the number is
  // kept, as the title may hold more, and the heading of the record is compared with it.
  const [number] = (await title.inputValue()).match(/WO-\d+/) ?? []
  await page.getByRole('button', { name: 'View Details' }).click()
  await expect(page.getByRole('heading', { name: `Work Order ${number}` })).toBeVisible()

  await page.getByRole('button', { name: 'Back' }).click()
  await expect(title).toBeVisible()
})
