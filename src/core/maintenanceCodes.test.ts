/*
 * Checks that the text of a maintenance code stops at the first missing level, whatever comes
 * below it.
 */
import { expect, it } from 'vitest'
import { processMaintenanceCode } from './maintenanceCodes'

it('leaves out a component without its assembly', () => {
  const [system, component] = [
    { code: '013', description: 'Brakes' },
    { code: '002', description: 'Brake drum' },
  ]
  expect(processMaintenanceCode(system, null, component)).toBe('013 Brakes')
})
