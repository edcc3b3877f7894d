import { disposition, field, kind, lookUp, lowerFirst } from './kind.ts'

/** Says whether this fleet uses a code. */
const configOf = (code: string, entityId: number, title: string) => {
  const name = lowerFirst(code)
  return kind(`${code}Config`, 'maintenance', `${name}Configs`, {
    entityId,
    shownBy: [`${name}.code`, `${name}.description`],
    dispositions: { Active: 'Active', Inactive: 'Inactive' },
    may: { create: ['manager'], update: ['manager'] },
    fields: { [`${name}Id`]: lookUp(title, code, { required: true }), dispositionId: disposition() },
  })
}

/** What work is done on, in three levels. Each code has a configuration. */
export const maintenanceCodeKinds = [
  kind('SystemCode', 'maintenance', 'systemCodes', { shownBy: ['code', 'description'] }),
  kind('AssemblyCode', 'maintenance', 'assemblyCodes', {
    shownBy: ['code', 'description'],
    references: { systemCodeId: 'SystemCode' },
  }),
  kind('ComponentCode', 'maintenance', 'componentCodes', {
    shownBy: ['code', 'description'],
    references: { assemblyCodeId: 'AssemblyCode' },
  }),
  configOf('SystemCode', 258, 'System'),
  configOf('AssemblyCode', 259, 'Assembly'),
  configOf('ComponentCode', 260, 'Component'),
]

/** One component, chosen level by level. */
export const componentCode = field('InputNineDigit', 'number', { to: 'ComponentCode' })
/** As deep as it is known: the two levels above are fields of the same record. */
export const anyCode = field('InputNineDigitOptional', 'number', { to: 'ComponentCode' })
