/*
 * Checks how the toolbar store orders, removes and validates its action buttons. Every test gets a
 * new Pinia, so no button carries over, and reads the outcome as the list of names.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it } from 'vitest'
import { useToolbar, type ToolbarActionButton } from './toolbar'

const button = (name: string): ToolbarActionButton => ({ name, icon: 'fa-bell', clickHandler: () => {} })
const names = () => useToolbar().actions.map(({ name }) => name)

beforeEach(() => setActivePinia(createPinia()))

it('replaces, adds at both ends and removes by name', async () => {
  const toolbar = useToolbar()
  await toolbar.setActionButtons([button('old')])
  // Setting empties the list first, so 'old' goes; names are not compared, so both 'a' stay.
  await toolbar.setActionButtons([button('a'), button('b'), button('a')])
  await toolbar.addActionButton({ button: button('first'), end: false })
  await toolbar.addActionButton({ button: button('last'), end: true })
  expect(names()).toEqual(['first', 'a', 'b', 'a', 'last'])

  toolbar.removeActionButton('a')
  toolbar.removeActionButton('unknown')
  expect(names()).toEqual(['first', 'b', 'last'])
})

it('refuses a button without what it needs and still adds those behind it', async () => {
  const toolbar = useToolbar()
  // `JSON.parse` returns `any`, which lets the missing `clickHandler` past the compiler to the
  // check at run time.
  const incomplete = JSON.parse('{"name":"Filter","icon":"fa-filter"}')

  // Each add runs up to its push as soon as it is called, so 'b' is in before the rejection is
  // seen.
  await expect(toolbar.setActionButtons([button('a'), incomplete, button('b')])).rejects.toThrow(
    "Action Button [Filter] is invalid. All Actions must contain 'name', 'icon', 'clickHandler'",
  )
  expect(names()).toEqual(['a', 'b'])
})
