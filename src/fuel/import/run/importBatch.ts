import { ApiService } from '../../../core/api/ApiService'
import { isRecord } from '../../../core/values'

/** One run of the importer: the file's rows are loaded, transformed, and the results posted. */
export interface ImportBatch {
  importBatchId: number
  importConfigId: number
  importActionId: number
  /** What has become of it. */
  importAction?: ImportAction
  /** The importer's words on that. */
  resultMessage?: string | null
  isProcessing: boolean
  loadToStageCount: number
  successTransformCount: number
  errorTransformCount: number
  successImportCount: number
  errorImportCount: number
}

export interface ImportAction {
  actionName: string
}

export const withAction = { expands: [{ name: 'ImportAction' }] }

export async function fetchStatus(importBatchId: number) {
  const path = `/importer/imports/getimportstatus/${importBatchId}`
  const { data } = await ApiService.get<ImportBatch>(path, withAction)
  if (!isRecord(data) || !data.importBatchId)
    throw new Error('The service did not answer with the state of the import.')
  return data
}

/** The batch with its action, which its last answer may lack. */
export async function fetchAction(batch: ImportBatch): Promise<ImportBatch> {
  if (batch.importAction) return batch
  const { data } = await ApiService.fetchItem<ImportAction>('importer', 'importactions', batch.importActionId)
  return { ...batch, importAction: data }
}
