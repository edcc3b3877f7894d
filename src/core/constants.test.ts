/*
 * Checks how names and setting keys are put together, and that the outer object takes no change.
 */
import { expect, it } from 'vitest'
import { constants } from './constants'

it('makes the keys of every kind of numbered record', () => {
  const { Maintenance, Procurement } = constants
  expect(Maintenance.WORK_ORDER_IDENTIFIER_START_VALUE).toBe('Vantrel.WorkOrder.ExpressionSequenceValue.StartValue')
  expect(Maintenance.CAMPAIGN_IDENTIFIER_LENGTH).toBe('Vantrel.Campaign.ExpressionSequenceValue.Length')
  expect(Procurement.PURCHASE_ORDER_SEQUENCE_START_VALUE).toBe(
    'Vantrel.PurchaseOrder.ExpressionSequenceValue.StartValue',
  )
  expect(Procurement.PURCHASE_RETURN_IDENTIFIER_SUFFIX).toBe('Vantrel.PurchaseReturn.IdentifierSuffix')
})

// Reflect.set answers false where a plain assignment in a module would throw. Replacing a group
// and adding one are both tried; values inside the groups are not.
it('cannot be changed', () => {
  expect(Reflect.set(constants, 'Status', {})).toBe(false)
  expect(Reflect.set(constants, 'More', {})).toBe(false)
})
