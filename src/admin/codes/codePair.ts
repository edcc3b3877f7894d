/*
 * Reads, prepares and stores a maintenance code together with its configuration, two records
 * handled as one pair. Keys and resources are derived from the kind's entity, so the same
 * functions serve different kinds. A new pair has ids of 0, and storing writes the code first,
 * because the configuration refers to its id. The ids are written into the given objects, so
 * another try must use the same pair.
 */
import { ApiService } from '../../core/api/ApiService'
import { allOf, equals } from '../../core/api/query'
import { camelCase, pluralize } from '../../core/text'
import type { DataRecord } from '../../core/types'
import { requireDisposition } from '../../core/workflowSteps'
import type { CodeKind } from './codeKinds'

/** A code, and what the company makes of it. Each is a record of its own. */
export interface CodePair {
  code: DataRecord
  config: DataRecord
}

/** The names that go by the kind's own: "systemCode", "systemCodeId", "systemCodeConfigId". */
export function namesOf({ entity }: CodeKind) {
  // For Complaint this gives "complaint", "complaintId", "complaintConfigId", "complaints" and
  // "complaintconfigs".
  const nested = camelCase(entity)
  const configs = `${entity.toLowerCase()}configs`
  return {
    nested,
    codeKey: `${nested}Id`,
    configKey: `${nested}ConfigId`,
    codes: pluralize(entity).toLowerCase(),
    configs,
  }
}

export async function readPair(kind: CodeKind, configId: number): Promise<CodePair> {
  const { nested, configKey, configs } = namesOf(kind)
  // The code comes nested in its configuration. For AssemblyCode the path is
  // "AssemblyCode.SystemCode.SystemCodeGroup", which brings along the group that isLocked looks
  // at.
  const { data } = await ApiService.fetchItemList<DataRecord[]>('maintenance', configs, {
    amount: 1,
    page: 1,
    expands: [{ name: [kind.entity, kind.expands].filter(Boolean).join('.') }],
    filter: allOf(equals(configKey, configId)),
  })
  // Without a match there is no code, and the next line throws. Taking the code out also keeps it
  // from being sent again inside the configuration.
  const { [nested]: code, ...config } = data[0] ?? {}
  if (!code) throw new Error('This code does not exist any more.')
  return { code, config }
}

async function fetchGroupId(code: string) {
  const query = { filter: allOf(equals('code', code)) }
  const { data } = await ApiService.fetchItemList<DataRecord[]>('maintenance', 'systemcodegroups', query)
  if (!data[0]) throw new Error(`There is no group "${code}" for new codes.`)
  return data[0].systemCodeGroupId
}

const activeState = async (entity: string) => (await requireDisposition(entity, 'Active')).dispositionId

export async function newPair(kind: CodeKind): Promise<CodePair> {
  // The default replaces undefined only, so a kind with a blank of null keeps its null.
  const { entity, fields, hasState, group, blank = '' } = kind
  const { codeKey, configKey } = namesOf(kind)
  // An id of 0 makes storePair create the record. It also fills in the code's id here.
  const config = { [configKey]: 0, [codeKey]: 0, dispositionId: await activeState(`${entity}Config`) }
  const code: DataRecord = { [codeKey]: 0 }
  for (const [name, { inputType }] of Object.entries(fields)) code[name] = inputType === 'InputText' ? blank : null
  // Comes after the loop, which has just set the state to null along with the other fields that
  // are no texts.
  if (hasState) code.dispositionId = await activeState(entity)
  if (group) code.systemCodeGroupId = await fetchGroupId(group)
  return { code, config }
}

/** Whatever fails, the next call goes on from there: both records have their ids as soon as they are stored. */
export async function storePair(kind: CodeKind, { code, config }: CodePair, isLocked: boolean) {
  const { codeKey, configKey, codes, configs } = namesOf(kind)
  const store = (resource: string, key: string, record: DataRecord) =>
    record[key]
      ? ApiService.updateItem('maintenance', resource, record[key], record)
      : ApiService.createItem('maintenance', resource, record)

  if (!isLocked) code[codeKey] = (await store(codes, codeKey, code)).data[codeKey]
  // Must stand between the two writes: a new code has its id only now, and the configuration is
  // sent with it.
  config[codeKey] = code[codeKey]
  config[configKey] = (await store(configs, configKey, config)).data[configKey]
}
