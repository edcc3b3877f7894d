import { constants } from '../../core/constants'
import type { DataRecord } from '../../core/types'
import { formOf, type KnownForm, rule } from '../../screens/form/formOf'
import type { LineAmounts } from './requisitions/linePrice'

/** What a purchase document asks for, be it a part or the services of a work request. */
export interface DocumentLine extends DataRecord, LineAmounts {
  /** Whether it goes into the document that is made. */
  include: boolean
  /** Tells more of a work request; a part has its description. */
  text?: string
  /** How much of it has been done already. */
  state?: string
}

/** What people choose before one document is made from another. A command may keep more in it. */
export interface LineChoice extends DataRecord {
  lines: DocumentLine[]
  /** The document is made. The window stays for what is left to do with it. */
  isSettled?: boolean
}

const { MINIMUM } = constants.RuleOperators.Number

export const partAmounts = () =>
  formOf('part-amounts', {
    quantity: { title: 'Quantity', inputType: 'InputNumber', format: 'n', validationRules: [rule(MINIMUM, 0.01)] },
    price: { title: 'Cost', inputType: 'InputCurrency', isOptional: true },
  })

/** What a command asks in a `LinesWindow`. */
export interface LinesQuestion {
  title: string
  /** What stands on the button that confirms. */
  label: string
  /** The fields of each line, if not those of a part. */
  amounts?: KnownForm
  /** Whether it can be confirmed, for more reasons than a line that is included. */
  mayConfirm?: (choice: LineChoice) => boolean
  /** Rejects with the failure, which shows in the window. */
  confirm: (choice: LineChoice) => unknown
}

export const includedLines = ({ lines }: LineChoice) => lines.filter(({ include }) => include)
