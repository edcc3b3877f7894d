import { allOf, equals } from '../../core/api/query'
import { inAnySpelling } from '../../core/registry'
import type { InputResource } from '../../core/schema'
import { useMaintenance } from '../../core/stores/maintenance'
import { useTimeClock } from '../../core/stores/timeClock'
import type { DataRecord, QueryCondition, QueryOperation } from '../../core/types'
import { codeLabels } from '../../inputs/codeResource'
import type { KnownField } from '../../screens/form/formOf'

/** One of the tables of maintenance codes. */
export interface CodeKind {
  /** What people call one such code. */
  title: string
  /** The code's kind of record, as "SystemCode". That of its configuration has "Config" behind it. */
  entity: string
  fields: Record<string, KnownField>
  /** The fields that differ for a new code. */
  newFields?: Record<string, KnownField>
  configFields?: Record<string, KnownField>
  /** Tells a stored code that came with the service, and is not the company's to change. */
  isLocked: (code: DataRecord) => boolean
  /** What must come along with the code for that. */
  expands?: string
  /** The code has a state of its own, beside the one that it has for the company. */
  hasState?: boolean
  /** The group that new ones go into. */
  group?: string
  /** What stands in the texts of a new one that nobody has filled in, if not an empty text. */
  blank?: null
  /** Reads anew what all forms choose from. */
  refresh?: () => Promise<void>
}

/** The group of the company's own systems. */
const OWN = 'U'

const text = (title: string, maxLength?: number): KnownField => ({
  title,
  inputType: 'InputText',
  // The service checks them.
  isOptional: true,
  ...(maxLength && { maxLength }),
})

const lookUp = (title: string, resource: InputResource): KnownField => ({
  title,
  inputType: 'InputDropDown',
  isOptional: true,
  resource: { service: 'maintenance', labels: codeLabels('code', 'description'), ...resource },
})

/** Finds codes that are in use, and meet the other conditions. */
const active = (...conditions: QueryCondition[]): QueryOperation => ({
  filter: allOf(equals('disposition.status.name', 'Active'), ...conditions),
  orderBy: [{ field: 'code', dir: 'asc' }],
})

const systemCodes = (...conditions: QueryCondition[]) =>
  lookUp('System Code', { resource: 'systemcodes', value: 'systemCodeId', operation: active(...conditions) })

const assemblyCodes = lookUp('Assembly Code', {
  resource: 'assemblycodes',
  value: 'assemblyCodeId',
  operation: {
    ...active(equals('systemCode.systemCodeGroup.code', OWN)),
    expands: [{ name: 'SystemCode.SystemCodeGroup' }],
    orderBy: ['systemCode.code', 'code'].map((field) => ({ field, dir: 'asc' })),
  },
})

const codeState: KnownField = { title: 'Code Status/Disposition', inputType: 'InputState', readonly: true }

const hasNumber = ({ code }: DataRecord) => /^\d+$/.test(String(code ?? '').trim())
const isForeign = (system?: DataRecord | null) =>
  Boolean(system?.systemCodeGroup && system.systemCodeGroup.code !== OWN)

/** By the names that definitions use for their editors. */
const codeKinds: Record<string, CodeKind> = {
  SystemCode: {
    title: 'System Code',
    entity: 'SystemCode',
    fields: { code: text('System Code', 3), description: text('Description'), dispositionId: codeState },
    configFields: {
      isAllocatedCostCandidate: { title: 'Used in Allocated Costs?', inputType: 'InputBoolean', isOptional: true },
    },
    isLocked: hasNumber,
    hasState: true,
    group: OWN,
  },
  AssemblyCode: {
    title: 'Assembly Code',
    entity: 'AssemblyCode',
    fields: {
      code: text('Assembly Code', 3),
      description: text('Description'),
      systemCodeId: systemCodes(),
      dispositionId: codeState,
    },
    newFields: { systemCodeId: systemCodes(equals('systemCodeGroup.code', OWN)) },
    isLocked: ({ systemCode }) => isForeign(systemCode),
    expands: 'SystemCode.SystemCodeGroup',
    hasState: true,
  },
  ComponentCode: {
    title: 'Component Code',
    entity: 'ComponentCode',
    fields: {
      code: text('Component Code', 3),
      description: text('Description'),
      assemblyCodeId: assemblyCodes,
      assemblyCode: { title: 'System Code', inputType: 'SystemOfAssembly', isOptional: true },
      dispositionId: codeState,
    },
    isLocked: ({ assemblyCode }) => isForeign(assemblyCode?.systemCode),
    expands: 'AssemblyCode.SystemCode.SystemCodeGroup',
    hasState: true,
  },
  Complaint: {
    title: 'Complaint',
    entity: 'Complaint',
    fields: { code: text('Code', 3), description: text('Description') },
    isLocked: hasNumber,
    refresh: () => useMaintenance().fetchComplaints(),
  },
  FailureCode: {
    title: 'Failure Code',
    entity: 'FailureCode',
    fields: { code: text('Code', 4), name: text('Name'), example: text('Example') },
    isLocked: hasNumber,
  },
  PositionCode: {
    title: 'Position Code',
    entity: 'AssetPositionCode',
    fields: { code2D: text('Code 2D', 2), code4DAlpha: text('Code 4D Alpha', 4), description: text('Description') },
    isLocked: () => true,
    hasState: true,
    blank: null,
  },
  Priority: {
    title: 'Priority',
    entity: 'Priority',
    fields: { priorityName: text('Priority Name', 50) },
    isLocked: () => true,
    refresh: () => useMaintenance().fetchPriorities(),
  },
  WorkAccomplishedCode: {
    title: 'Work Accomplished Code',
    entity: 'WorkAccomplishedCode',
    fields: { code: text('Code', 2), name: text('Name'), definition: text('Definition') },
    isLocked: hasNumber,
    refresh: () => useTimeClock().fetchWorkAccomplishedCodes(),
  },
  WorkReason: {
    title: 'Work Reason',
    entity: 'WorkReason',
    fields: { code: text('Code', 3), name: text('Name'), repairType: text('Work Type') },
    isLocked: hasNumber,
  },
}

export function codeKindNamed(name = '') {
  const kind = inAnySpelling(name, (spelling) => codeKinds[spelling])
  if (!kind) throw new Error(`There is no table of codes named "${name}".`)
  return kind
}
