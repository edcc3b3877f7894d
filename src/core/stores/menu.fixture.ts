/*
 * Builds menu entries for tests and loads them into the menu store through a mocked service.
 */
import { vi } from 'vitest'
import { answer } from '../api/answer.fixture'
import { ApiService } from '../api/ApiService'
import type { NavigationItem } from '../types'
import { useMenu } from './menu'

export const entry = (name: string, more: Partial<NavigationItem> = {}): NavigationItem => ({
  name,
  title: name,
  ...more,
})
export const names = (items: NavigationItem[]) => items.map(({ name }) => name)

export async function load(items: NavigationItem[]) {
  vi.spyOn(ApiService, 'fetchNavigation').mockResolvedValue(answer(items))
  await useMenu().fetchNavigation()
  // Needs fake timers; lets work finish that the fetch started without awaiting, such as creating
  // settings.
  await vi.advanceTimersByTimeAsync(0)
}
