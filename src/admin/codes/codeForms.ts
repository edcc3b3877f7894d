import type { Schema } from '../../core/schema'
import { formOf, type KnownField } from '../../screens/form/formOf'
import type { CodeKind } from './codeKinds'
import { namesOf } from './codePair'

/** The state of a record shows by the kind of the record. */
function formFor(entity: string, key: string, fields: Record<string, KnownField>) {
  const { schema, editMetadata } = formOf(entity, fields, key)
  return { schema: { ...schema, entity }, editMetadata }
}

/** The form for a code, and the one for what the company makes of it. */
export function formsOf(kind: CodeKind, isStored: boolean) {
  const { entity, fields, newFields, configFields } = kind
  const { codeKey, configKey } = namesOf(kind)
  return {
    code: formFor(entity, codeKey, isStored ? fields : { ...fields, ...newFields }),
    config: formFor(`${entity}Config`, configKey, {
      dispositionId: { title: 'Customer Status/Disposition', inputType: 'InputState' },
      ...configFields,
    }),
  }
}

/** Names the fields of both, as "config.dispositionId". */
export const schemaOfPair = ({ code, config }: ReturnType<typeof formsOf>): Schema => ({
  name: code.schema.name,
  properties: Object.fromEntries(
    Object.entries({ code, config }).flatMap(([part, { schema }]) =>
      Object.entries(schema.properties).map(([name, property]) => [`${part}.${name}`, property]),
    ),
  ),
})
