/*
 * Takes an uploaded file through three stages: its lines are staged as `ImportedRow`, transformed
 * into `ImportedResult`, and booked as usages or meter readings. `prepare` creates the batch,
 * `run` starts the work after answering, and clients follow it through `status`. A record is
 * removed from its stage once it succeeds, so whatever is left is waiting or refused, and a retry
 * simply goes over what is left. `works` chains the runs and retries of a batch so that they never
 * overlap.
 */
import { setTimeout } from 'node:timers/promises'
import { asRecord, asRecords, type Call } from '../../../call.ts'
import { toUtc } from '../../../conditions.ts'
import type { Feature } from '../../../definitions/feature.ts'
import { kind, referTo } from '../../../definitions/kind.ts'
import { answer, existing } from '../../../editing.ts'
import { Refusal } from '../../../http.ts'
import type { Row } from '../../../query.ts'
import { member, type Records } from '../../../records.ts'
import { createReading } from '../../assets/meters.ts'
import { createUsage } from '../usages.ts'
import { bookedKeys, duplicateHandling, resultKey } from './duplicates.ts'
import { definitionOf, stage, transform } from './staging.ts'

/**
 * The position gives the id, counted from 1: 'Error' is 2 and 'Complete with Errors' is 7. `fill`
 * adds them in this order, so a new action belongs at the end, or the ids of the others shift.
 */
const actions = ['New', 'Error', 'Retry', 'Complete', 'Cancel', 'Complete with Warning', 'Complete with Errors']
const actionId = (name: string) => actions.indexOf(name) + 1

/** So that 5,000 rows take half a minute: each of them is staged and posted. */
const ROWS_AT_ONCE = 50
/**
 * Milliseconds between two steps. 5,000 rows make 100 steps, which is 14 seconds for staging and
 * 14 more for posting.
 */
const PAUSE = 140
/** Whoever prepares an import runs it at once, or not at all. */
const PATIENCE = 5_000

/** What is still to be done, or was refused. */
const staged = ({ all }: Records, { importBatchId }: Row) =>
  all('ImportedRow').filter((one) => one.importBatchId === importBatchId)
const results = ({ all }: Records, { importBatchId }: Row) =>
  all('ImportedResult').filter((one) => one.importBatchId === importBatchId)

/**
 * Only a refusal concerns a single row. Any other error is thrown on and ends the whole run. A
 * reason may also be an object of messages, whose values are joined into one text.
 */
const reasonOf = (failure: unknown) => {
  if (!(failure instanceof Refusal)) throw failure
  const { reason } = failure
  return typeof reason === 'string' ? reason : Object.values(reason).flat().join(' ')
}

/**
 * Values may come as text or as booleans. Whatever does not read as 'true', a missing value
 * included, counts as false.
 */
const isTrue = (value: unknown) => String(value).toLowerCase() === 'true'

const book = (body: Row, call: Call) => {
  // Only usages have a transaction date. `resultKey` tells the two apart in the same way.
  if (!('transactionDate' in body)) return createReading(body, call)
  const { inHouse, isFueling } = body
  return createUsage({ ...call, body: { ...body, inHouse: isTrue(inHouse), isFueling: isTrue(isFueling) } })
}

/**
 * Handles 50 rows in one go and then pauses, so that other requests get their turn. The callers
 * pass a filtered copy, which is why `act` may remove records while this goes on. The timer does
 * not keep the process alive.
 */
const inSteps = async (rows: Row[], act: (row: Row) => void) => {
  for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
    rows.slice(start, start + ROWS_AT_ONCE).forEach(act)
    await setTimeout(PAUSE, undefined, { ref: false })
  }
}

/**
 * The mark of a refused record. Those still waiting have no action, and this is how the counts and
 * the error lists tell them apart.
 */
const refused = { importActionId: actionId('Error') }

const transformRows = (batch: Row, { fleet: { records } }: Call) => {
  const definition = definitionOf(records, batch.importConfigId)
  return inSteps(staged(records, batch), (row) => {
    // Gives either the bodies to book or the faults. Faults are written onto the row, which stays
    // staged until it is corrected and tried again.
    const { results, ...faults } = transform(row, definition, records)
    if (!results) return Object.assign(row, refused, faults)
    records.remove('ImportedRow', row.importedRowId)
    batch.successTransformCount = Number(batch.successTransformCount) + 1
    // One row may yield several bodies. Each becomes a result of its own, to be booked or refused
    // by itself, while the count above goes by rows.
    for (const body of results) {
      records.add('ImportedResult', { importBatchId: batch.importBatchId, resultJson: JSON.stringify(body) })
    }
  })
}

const postResults = (batch: Row, call: Call) => {
  const { records } = call.fleet
  const { duplicateHandlingMethod: method } = definitionOf(records, batch.importConfigId).defaults
  const handling = method ?? duplicateHandling.reject
  // Read once and extended after each booking, so a row that occurs twice in the same file is a
  // duplicate as well.
  const booked = bookedKeys(records)
  return inSteps(results(records, batch), (result) => {
    try {
      const body = asRecord(JSON.parse(String(result.resultJson)))
      const key = resultKey(body)
      const isDuplicate = booked.has(key)
      // Caught below like any refusal by the booking itself, so the result stays with this
      // message.
      if (isDuplicate && handling === duplicateHandling.reject) throw new Refusal(400, 'This is booked already.')
      const suspect = isDuplicate && handling === duplicateHandling.markAsSuspect
      // The key is added and the result removed only after this has succeeded. If it throws, the
      // result is kept for a retry.
      book({ ...body, suspect }, call)
      booked.add(key)
      records.remove('ImportedResult', result.importedResultId)
      batch.successImportCount = Number(batch.successImportCount) + 1
    } catch (failure) {
      Object.assign(result, refused, { importMessage: reasonOf(failure) })
    }
  })
}

/** What each batch is busy with, one after the other. */
const works = new WeakMap<Row, Promise<void>>()

/**
 * Anything left, even a single refused row, makes it 'Complete with Errors'. One booked row out of
 * three gives '1 booked, 2 refused.'
 */
const settle = (batch: Row, { fleet: { records } }: Call) => {
  const left = staged(records, batch).length + results(records, batch).length
  batch.isProcessing = false
  batch.importActionId = actionId(left ? 'Complete with Errors' : 'Complete')
  batch.resultMessage = `${batch.successImportCount} booked, ${left} refused.`
}

/** Goes on behind the answer. */
const begin = (batch: Row, call: Call, work: () => Promise<void>) => {
  // The work that was begun last, if there is any. The new one waits for it, and since `run`
  // catches what its work throws, a failed run does not hold up the next.
  const before = works.get(batch)
  const run = async () => {
    await before
    try {
      await work()
      // Only the last in the queue settles the batch. Otherwise it would look finished while a
      // retry is still waiting.
      if (works.get(batch) === running) settle(batch, call)
    } catch (failure) {
      // For errors that are no refusals of a row, such as a document that cannot be found. The
      // request has been answered by then, so the message goes to the batch.
      const resultMessage = failure instanceof Error ? failure.message : String(failure)
      Object.assign(batch, { isProcessing: false, importActionId: actionId('Error'), resultMessage })
    }
  }
  // Starts `run` only after the current code is through, when `running` and `works` are set.
  const running = Promise.resolve().then(run)
  works.set(batch, running)
  // Set before the answer goes out, so that a status asked for right afterwards does not show the
  // batch as done.
  batch.isProcessing = true
  return {}
}

const requireImporter = ({ account }: Call) => {
  if (!account.rights.has('AccessFuelImports')) throw new Refusal(403, 'You are not allowed to import anything.')
}
/**
 * The right is checked first, so whoever lacks it is refused whether the batch exists or not.
 */
const batchOf = (call: Call) => {
  requireImporter(call)
  return existing('ImportBatch', call.place.id, call)
}

/** The query of a request is about its own answer alone, not about records that are stored once that has gone. */
const behind = (call: Call): Call => ({ ...call, query: {} })

const prepare = (call: Call) => {
  requireImporter(call)
  const { filename, importConfigId } = asRecord(call.body)
  const { records } = call.fleet
  // The name comes without its extension, and case does not matter: 'fuel-1' finds 'Fuel-1.CSV'.
  const file = records
    .all('Document')
    .find(({ name }) => String(name).toLowerCase() === `${filename}.csv`.toLowerCase())
  if (!file) throw new Refusal(400, `There is no file named ${filename}.`)
  const counts = ['loadToStage', 'successTransform', 'errorTransform', 'successImport', 'errorImport']
  // Nothing is read from the file yet. The batch counts as processing from the start, and `status`
  // takes that back if no run follows. The counts start at 0 because later steps add to them.
  const batch = records.add('ImportBatch', {
    importConfigId: existing('ImportConfig', importConfigId, call).importConfigId,
    documentId: file.documentId,
    importActionId: actionId('New'),
    resultMessage: null,
    isProcessing: true,
    createdOn: new Date().toISOString(),
    ...Object.fromEntries(counts.map((name) => [`${name}Count`, 0])),
  })
  return answer('ImportBatch', batch, call)
}

/** Older programs write files in the code page of their country. */
const textOf = ({ file }: Row) => {
  // Cuts the head off a data URL. Base64 has no commas, so nothing of the content is lost.
  const bytes = Buffer.from(String(file).replace(/^.*,/, ''), 'base64')
  try {
    // `fatal` makes invalid bytes throw instead of turning into replacement signs, and that leads
    // to the other code page.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1252').decode(bytes)
  }
}

const run = (call: Call) => {
  const batch = batchOf(call)
  // The entry stays after the work is done, so a batch is staged only once. What was refused goes
  // through the retries instead.
  if (works.has(batch)) throw new Refusal(400, 'This import has been run already.')
  const { records } = call.fleet
  return begin(batch, call, async () => {
    const { importBatchId, importConfigId, documentId } = batch
    const rows = stage(textOf(existing('Document', documentId, call)), definitionOf(records, importConfigId))
    for (const row of rows) records.add('ImportedRow', { importBatchId, ...row })
    batch.loadToStageCount = rows.length
    await transformRows(batch, behind(call))
    await postResults(batch, behind(call))
  })
}

const status = (call: Call) => {
  const batch = batchOf(call)
  const { records } = call.fleet
  // Prepared more than five seconds ago and never run. Without this, clients that wait for the end
  // of processing would wait forever.
  const isForgotten = !works.has(batch) && Date.now() - Date.parse(String(batch.createdOn)) > PATIENCE
  if (isForgotten) batch.isProcessing = false
  // Counted afresh each time rather than added up, so the number falls as retries succeed.
  batch.errorTransformCount = staged(records, batch).filter(({ importActionId }) => importActionId).length
  batch.errorImportCount = results(records, batch).filter(({ importActionId }) => importActionId).length
  return answer('ImportBatch', batch, call)
}

/** The refused ones of a batch: read, and corrected. */
const listOf = (kind: string, rowsOf: typeof staged) => {
  const read = (call: Call) => {
    const rows = rowsOf(call.fleet.records, batchOf(call)).filter(({ importActionId }) => importActionId)
    return rows.map((row) => answer(kind, row, call))
  }
  const correct = (call: Call) => {
    const { records } = call.fleet
    // Booked rows have left the stage and rows of other batches are not in this set, so neither
    // can be changed here.
    const own = new Set(rowsOf(records, batchOf(call)))
    const { key } = records.kindNamed(kind)
    for (const sent of asRecords(call.body)) {
      const row = records.find(kind, member(sent, key))
      if (!row || !own.has(row)) throw new Refusal(400, 'This row is booked already.')
      // A row must stay in its batch, and the action is a record of its own that came along with
      // the answer.
      const fields = Object.entries(sent).filter(([name]) => !['importBatchId', 'importAction'].includes(name))
      Object.assign(row, Object.fromEntries(fields.map(([name, value]) => [name, toUtc(value)])))
    }
    return read(call)
  }
  return { read, correct }
}
const stageErrors = listOf('ImportedRow', staged)
const postErrors = listOf('ImportedResult', results)

/** Reads files with usages and meter readings, and books what they hold. */
export const importer: Feature = {
  kinds: [
    kind('ImportAction', 'importer', 'importActions', { shownBy: ['actionName'] }),
    kind('ImportBatch', 'importer', 'importBatches', {
      references: referTo('ImportConfig', 'ImportAction', 'Document'),
    }),
    kind('ImportedRow', 'importer', 'importedRows', { references: referTo('ImportBatch', 'ImportAction') }),
    kind('ImportedResult', 'importer', 'importedResults', { references: referTo('ImportBatch', 'ImportAction') }),
  ],
  actions: {
    'GET importer/imports/getallbatches/:id': ({ fleet: { records }, place }) =>
      records.all('ImportBatch').filter(({ importConfigId }) => String(importConfigId) === place.id),
    'POST importer/imports/preimport': prepare,
    'POST importer/imports/runimport/:id': run,
    'GET importer/imports/getimportstatus/:id': status,
    'GET importer/importbatches/:id': status,
    'GET importer/imports/getstageerrors/:id': stageErrors.read,
    'PUT importer/imports/updatestageerrors/:id': stageErrors.correct,
    'GET importer/imports/getposttoapierrors/:id': postErrors.read,
    'PUT importer/imports/updateposttoapierrors/:id': postErrors.correct,
    'POST importer/imports/retryimport/:id': (call) => {
      const batch = batchOf(call)
      return begin(batch, call, async () => {
        // Corrected rows have to become results first, so that the next step can book them in the
        // same retry.
        await transformRows(batch, behind(call))
        await postResults(batch, behind(call))
      })
    },
    'POST importer/imports/retryposttoapi/:id': (call) => {
      const batch = batchOf(call)
      // Leaves staged rows alone: this is for results that were transformed well but refused when
      // they were booked.
      return begin(batch, call, () => postResults(batch, behind(call)))
    },
  },
  fill: ({ add }) => actions.forEach((actionName) => add('ImportAction', { actionName })),
}
