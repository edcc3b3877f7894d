/*
 * Browser tests of adding a task to a work order, told apart by how many open work requests the
 * order has. Each test starts signed in at the list of work orders, searches for its order there
 * and presses Add Task. Then the ways part: the form comes with its request filled in, asks which
 * request is meant, or wants a new request first.
 */
import type { Page } from '@playwright/test'
import { choose, expect, test } from './client'

/** By the number of their open work requests. */
const workOrders = { none: 'WO-1005', one: 'WO-1001', several: 'WO-1003' }

/** The tasks of an order stand below its form, and show once they have come into sight. */
const tasksOf = (page: Page) => page.locator('[data-title="Tasks"]')

async function pressAddTask(page: Page) {
  await tasksOf(page).scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: 'Add Task' }).click()
}

/**
 * Needs the list of work orders on screen, and leaves the page wherever Add Task leads for that
 * order.
 */
async function addTask(page: Page, workOrder: string) {
  await page.getByRole('searchbox', { name: 'Search' }).fill(workOrder)
  await page.keyboard.press('Enter')
  await page.getByRole('link', { name: workOrder }).click()
  await pressAddTask(page)
}

const workRequest = (page: Page) => page.getByRole('combobox', { name: 'Work Request' })

test.beforeEach(async ({ page, client }) => {
  await page.goto('/#/mobile/cards/work-orders-list')
  await client.signIn('Maya')
})

test('a new task goes under the only open work request of its work order', async ({ page }) => {
  await addTask(page, workOrders.one)
  await expect(workRequest(page)).toHaveText(/WR-\d+/)
  await page.getByLabel('Task', { exact: true }).fill('Tighten the mirror')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page).toHaveTitle(/^Task: \d+ Tighten the mirror/)
  await page.goBack()
  await tasksOf(page).scrollIntoViewIfNeeded()
  await expect(page.getByRole('link', { name: 'Tighten the mirror' })).toBeVisible()
})

test('a new task asks for one of several open work requests', async ({ page }) => {
  await addTask(page, workOrders.several)
  await expect(page.getByText('There is more than one open Work Request.')).toBeVisible()
  const choice = page.getByRole('group', { name: 'Select a Work Request to continue' })
  // The label holds more than the number, so only a part such as WR-12 is cut out, to pick the
  // choice and to find it again in the form.
  const name = (await choice.locator('label').last().textContent())?.match(/WR-\d+/)?.[0] ?? ''
  await choice.getByText(name).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(workRequest(page)).toContainText(name)
})

test('where no work request is open, a new one brings the task', async ({ page }) => {
  await addTask(page, workOrders.none)
  await expect(page.getByText('There are no open Work Requests.')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'You must create a new Work Request first.' })).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()

  // Cancelling leaves the order open, so the button is pressed again without a new search.
  await pressAddTask(page)
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByLabel('Description').fill('Mirror is loose')
  await choose(page, 'Priority', 'Normal')
  await page.getByRole('button', { name: 'Save' }).click()
  // One save brings both records: the page that follows is a task, named after the description of
  // the request.
  await expect(page).toHaveTitle(/^Task: \d+ Mirror is loose/)
  await page.goBack()
  await tasksOf(page).scrollIntoViewIfNeeded()
  await expect(tasksOf(page).getByRole('link', { name: 'Mirror is loose' })).toBeVisible()
})
