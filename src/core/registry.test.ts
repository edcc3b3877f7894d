/*
 * Registers one component and looks it up under right and wrong names.
 */
import { expect, it, vi } from 'vitest'
import { componentNamed, registerComponents } from './registry'

it('finds a component however a definition spells it, and says once which name leads nowhere', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  registerComponents({ MeterList: async () => ({ default: {} }) })
  const spellings = ['MeterList', 'meterList', 'meter-list'].map((name) => componentNamed(name))
  // A set of one means that all three spellings gave the same component, and `anything` rules out
  // undefined.
  expect(new Set(spellings)).toEqual(new Set([expect.anything()]))

  // The repeated name warns once; a missing name doesn't warn at all.
  for (const name of ['MeterLits', 'MeterLits', undefined]) expect(componentNamed(name)).toBeUndefined()
  expect(warn).toHaveBeenCalledExactlyOnceWith('No room offers a component named "MeterLits".')
})
