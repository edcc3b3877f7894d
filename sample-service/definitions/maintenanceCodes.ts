import { disposition, field, kind, lookUp, type Role } from './kind.ts'

const may: Partial<Record<'create' | 'update', Role[]>> = { create: ['manager'], update: ['manager'] }
const inUse = { Active: 'Active', Inactive: 'Inactive' }

/** What work is done on, in three levels. Each code has a configuration that says whether this fleet uses it. */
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
  kind('SystemCodeConfig', 'maintenance', 'systemCodeConfigs', {
    entityId: 258,
    shownBy: ['systemCode.code', 'systemCode.description'],
    dispositions: inUse,
    may,
    fields: { systemCodeId: lookUp('System', 'SystemCode', { required: true }), dispositionId: disposition() },
  }),
  kind('AssemblyCodeConfig', 'maintenance', 'assemblyCodeConfigs', {
    entityId: 259,
    shownBy: ['assemblyCode.code', 'assemblyCode.description'],
    dispositions: inUse,
    may,
    fields: { assemblyCodeId: lookUp('Assembly', 'AssemblyCode', { required: true }), dispositionId: disposition() },
  }),
  kind('ComponentCodeConfig', 'maintenance', 'componentCodeConfigs', {
    entityId: 260,
    shownBy: ['componentCode.code', 'componentCode.description'],
    dispositions: inUse,
    may,
    fields: { componentCodeId: lookUp('Component', 'ComponentCode', { required: true }), dispositionId: disposition() },
  }),
]

/** One component, chosen level by level. */
export const componentCode = field('InputNineDigit', 'number', { to: 'ComponentCode' })
/** As deep as it is known: the two levels above are fields of the same record. */
export const anyCode = field('InputNineDigitOptional', 'number', { to: 'ComponentCode' })
