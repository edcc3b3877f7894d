/*
 * Loads, saves and deletes an import definition together with its defaults. Two stored forms hold
 * the records on show; `begin` or `open` fills them, and `store` and `remove` work on what they
 * hold. The defaults point to the definition by `importConfigId`, so saving starts with the
 * definition and deleting ends with it. Nothing spans the separate requests, so each step leaves a
 * state from which the person can try again.
 */
import { ApiService } from '../../../core/api/ApiService'
import { unlessGone } from '../../../core/api/isRefusal'
import { allOf, equals } from '../../../core/api/query'
import type { DataRecord } from '../../../core/types'
import { announce } from '../../../core/useEntityActions'
import { defaultsForm, definitionForm } from './definitionForms'
import { DEFINITION, type ImportDefinition, type ImportEntity, newDefaults, newDefinition } from './importDefinition'
import type { ImportMap } from './importMap'
import { createStoredForm } from './storedForm'

/**
 * Maps and defaults both carry the key of their definition, so one filter finds either.
 */
const ofDefinition = (importConfigId: number) => ({ filter: allOf(equals('importConfigId', importConfigId)) })

export const fetchMaps = async (importConfigId: number) =>
  (await ApiService.fetchItemList<ImportMap[]>('importer', 'importmaps', ofDefinition(importConfigId))).data

/** A definition that was used says what became of the rows: it stays as it is. */
async function requireUnused({ importConfigId, importName }: ImportDefinition) {
  const { data } = await ApiService.get<unknown>(`/importer/imports/getallbatches/${importConfigId}`)
  // An answer that is no list leaves open whether the definition was used, so this counts as a
  // refusal too.
  if (!Array.isArray(data)) throw new Error(`Error attempting to delete ${importName}.`)
  if (data.length) throw new Error(`Cannot delete ${importName}. It is associated with at least one Import.`)
}

/** A definition with what fills the fields that a file leaves open: two records, which are stored one after the other. */
export function createDefinitionEditor() {
  const definition = createStoredForm<ImportDefinition>('importconfigs', definitionForm(), 'ImportEntity')
  const defaults = createStoredForm('fluidusageimportconfigs', defaultsForm(), 'CustomAssetIdentifierCustomField')

  function begin(entity: ImportEntity) {
    definition.show(newDefinition(entity))
    // The 0 is a placeholder: `store` replaces it with the key that the new definition gets.
    defaults.show(newDefaults(0))
  }

  async function open(importConfigId: number) {
    const [stored, { data: found }] = await Promise.all([
      definition.read(importConfigId),
      ApiService.fetchItemList<DataRecord[]>('importer', 'fluidusageimportconfigs', {
        ...ofDefinition(importConfigId),
        expands: [{ name: 'CustomAssetIdentifierCustomField' }],
      }),
    ])
    // Both forms change after both requests have succeeded, so a failed one leaves on show what
    // was there.
    definition.show(stored)
    // A definition may have no defaults yet; new ones with the key 0 make the next `store` create
    // them.
    defaults.show(found[0] ?? newDefaults(importConfigId))
  }

  /** Resolves to whether it is new. */
  async function store() {
    // Has to be read before the store, which puts the record with its new key on show.
    const isNew = !definition.item.value?.importConfigId
    const { importConfigId } = await definition.store()
    announce(DEFINITION, isNew ? 'create' : 'update', importConfigId)
    // If this fails, the definition is stored already and has its key, so the next attempt updates
    // it and does not create a second one.
    await defaults.store({ importConfigId })
    return isNew
  }

  async function remove(stored: ImportDefinition) {
    await requireUnused(stored)
    // Taken from the form and not from `stored`, so the definition has to be opened before it is
    // removed.
    const id = defaults.item.value?.fluidUsageImportConfigId
    if (id) {
      await unlessGone(ApiService.deleteItem('importer', 'fluidusageimportconfigs', id))
      // If anything fails from now on, the next Save has to create them anew.
      defaults.show({ ...defaults.item.value, fluidUsageImportConfigId: 0 })
    }
    for (const { importMapId } of await fetchMaps(stored.importConfigId)) {
      await unlessGone(ApiService.deleteItem('importer', 'importmaps', importMapId))
    }
    // Comes last: while the definition exists, a deletion that failed halfway can be repeated.
    await unlessGone(ApiService.deleteItem('importer', 'importconfigs', stored.importConfigId))
    announce(DEFINITION, 'delete', stored.importConfigId)
  }

  return { definition, defaults, begin, open, store, remove }
}
