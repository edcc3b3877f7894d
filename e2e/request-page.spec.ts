/*
 * Tests the page of a work request, whose address carries its parameters: contentId opens an
 * existing request, templateId starts a new one. The first test works through a checklist, then
 * reloads to see that steps and notes were kept and that another request is unaffected. The second
 * creates a request, changes it and compares the calls sent to the server. Both open the address
 * first and sign in afterwards.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './client'

/**
 * The last segment is the JSON text in Base64. btoa accepts Latin-1 characters only, which the
 * numeric ids used here keep to.
 */
const address = (parameters: object) => `/#/mobile/work-requests/${btoa(JSON.stringify(parameters))}`
/**
 * Finds closed entries only, so a click can't shut one that is already open.
 */
const entry = (page: Page, name: string | RegExp) => page.getByRole('button', { name, expanded: false })

test('a technician goes through a checklist of a work request, and finds it again as it was left', async ({
  page,
  client,
}) => {
  await page.goto(address({ contentId: 94 }))
  await client.signIn('Theo')
  const brakeCheck = page.getByRole('list', { name: 'Brake Check' })
  const step = (name: string) => brakeCheck.getByRole('listitem').filter({ hasText: name })

  async function openChecklist(task: RegExp) {
    // The task comes first, because the checklist is opened from within it. A reload closes both,
    // hence the second call further down.
    await entry(page, task).click()
    await entry(page, 'Brake Check').click()
  }

  await openChecklist(/brake/)
  await expect(step('Brake Pads').getByLabel('Notes')).toHaveValue('Front left is at 4 mm.')
  // Tapped twice, it is only started.
  await step('Brake Lines').getByRole('button', { name: 'Start Brake Lines' }).dblclick()
  // Had the second tap gone on to complete the step, there would be no Complete button left to
  // press.
  await step('Brake Lines').getByRole('button', { name: 'Complete Brake Lines' }).click()
  await expect(step('Brake Lines')).toContainText('Completed')
  // Nothing is saved explicitly in this test: the notes and the state of a step have to be stored
  // as they are entered, or the reload would lose them.
  await step('Parking Brake').getByLabel('Notes').fill('Needs a steeper ramp')
  await step('Parking Brake').getByRole('button', { name: 'Start Parking Brake' }).click()
  await expect(step('Parking Brake')).toContainText('Started')

  await page.reload()
  await openChecklist(/brake/)
  await expect(step('Brake Lines').getByRole('button', { name: 'Brake Lines is completed' })).toBeVisible()
  await expect(step('Parking Brake').getByRole('button', { name: 'Complete Parking Brake' })).toBeVisible()
  await expect(step('Parking Brake').getByLabel('Notes')).toHaveValue('Needs a steeper ramp')

  // This request is about the same checklist on another vehicle.
  await page.goto(address({ contentId: 62 }))
  await openChecklist(/brake/)
  // Three Start buttons mean that none of the steps has begun here: progress belongs to the
  // request, not to the checklist as such.
  await expect(brakeCheck.getByRole('button', { name: /^Start/ })).toHaveCount(3)
})

test('a request from a template is made once, and has tasks only from then on', async ({ page, client }) => {
  await page.goto(address({ templateId: 10 }))
  await client.signIn('Maya')
  await page.getByLabel('Description').fill('Mirror is loose')
  await page.getByRole('combobox', { name: 'Asset' }).click()
  await page.getByRole('option').first().click()
  await expect(page.getByRole('heading', { name: 'Tasks' })).toBeHidden()

  const save = page.getByRole('button', { name: 'Save' })
  const sent: string[] = []
  // Notes the method of calls that create or update a work request, and skips the rest of the
  // traffic.
  page.on('request', (request) => /workrequests\/.*(create|update)/.test(request.url()) && sent.push(request.method()))
  await save.dblclick()
  // Waiting for this message lets the creation finish before the next edit, since the second save
  // has to go to the request just made.
  await expect(page.getByText('This work request has no tasks yet.')).toBeVisible()
  await page.getByLabel('Description').fill('Mirror is off')
  await save.click()
  // The double click may give one POST, and the later change must be a PUT to the same record.
  // Polling allows for the PUT going out a little after the click.
  await expect.poll(() => sent).toEqual(['POST', 'PUT'])

  await page.reload()
  await expect(page.getByLabel('Description')).toHaveValue('Mirror is off')
})
