import { constants } from '../../../core/constants'
import type { DataRecord } from '../../../core/types'

/** How the importer reads one kind of file. */
export interface ImportDefinition extends DataRecord {
  /** 0 until it is stored. */
  importConfigId: number
  importName: string
  importEntityId: number
  importEntity?: ImportEntity | null
  firstRowHasHeader: boolean
}

/** What such a file brings: usages, readings, or both. */
export interface ImportEntity {
  importEntityId: number
  importEntityName: string
}

export const DEFINITION = 'Vantrel.ImportConfig'

const { ImportEntities } = constants.Importer

export const newDefinition = (importEntity: ImportEntity): ImportDefinition => ({
  importConfigId: 0,
  importName: '',
  importEntityId: importEntity.importEntityId,
  importEntity,
  importEntityModel: '',
  fileLocation: 'VantrelDocument\\FuelImport',
  fileName: '',
  isDelimited: true,
  delimiter: ',',
  textQualifier: '"',
  fileExtension: 'csv',
  firstRowHasHeader: true,
  vantrelTimeZoneId: null,
})

/** What fills the fields that a row leaves open. */
export const newDefaults = (importConfigId: number): DataRecord => ({
  fluidUsageImportConfigId: 0,
  importConfigId,
  defaultToInHouse: false,
  defaultSiteName: '',
  defaultOilManufacturerIdentifier: '',
  defaultPersonEmployeeNumber: '',
})

/** How many records one row of the file becomes. */
export const resultsOfRow = ({ importEntity }: ImportDefinition) =>
  importEntity?.importEntityName === ImportEntities.FLUID_USAGE_WITH_METER_READING ? 2 : 1
