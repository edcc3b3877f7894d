// @vitest-environment node
import { expect, it, vi } from 'vitest'
import { callerOf } from '../../../caller.fixture.ts'
import { createService } from '../../../service.ts'
import { readCsv } from './csv.ts'

// The second cell keeps its delimiter and its doubled qualifiers, while trimming drops the line
// end inside it and the carriage return after 'd'. The empty line gives no row, but ';1;' does,
// with two empty cells around the 1.
it('reads cells that hold delimiters, ends of lines and the qualifier', () => {
  expect(readCsv('a;"b;""c""\n"; d \r\n\n;1;\n', ';', '"')).toEqual([
    ['a', 'b;"c"', 'd'],
    ['', '1', ''],
  ])
})

type Call = ReturnType<typeof callerOf>

/**
 * Files are sent as data URLs; the importer cuts off everything up to the comma before it decodes
 * the rest.
 */
const upload = (clerk: Call, name: string, file: Buffer) =>
  clerk('POST', 'documents/attachment/create', {
    body: { name, file: `data:text/csv;base64,${file.toString('base64')}` },
  })

/** The batch, once nothing of it is under way any more. */
const endOf = (clerk: Call, id: number) => {
  const expands = [{ name: 'ImportAction' }]
  const read = () => clerk('GET', `importer/imports/getimportstatus/${id}`, { query: { expands } })
  // Runs and retries are answered before their work is done, so the status has to be asked again
  // and again, for five seconds at most. The second read supplies the batch that the wait resolves
  // to.
  return vi.waitUntil(async () => (await read()).data.isProcessing === false && (await read()).data, 5_000)
}

/**
 * The first row is right, though its amount uses the point for thousands and the comma for
 * decimals. The second names an unknown vehicle. The third has three faults: month 13, an unknown
 * station and no amount.
 */
const file = `Vehicle,Date,Station,Receipt,Gallons,Amount
2203,01/04/2027,Tollgate Harbor,R-1,40,"1.155,60"
9999,01/04/2027,Tollgate Harbor,R-2,10,"1,038.90"
2204,13/45/2027,Tollgate Nowhere,R-3,20,
`

it('books each row of a file once, however often the refused ones are tried again', async () => {
  const service = createService()
  const [piotr, theo] = ['piotr.zielak', 'theo.lindqvist'].map((name) => callerOf(service, name))
  await upload(piotr, 'Fuel-1.CSV', Buffer.from(file))
  const before = (await piotr('GET', 'fluidusages/fluidusages')).total

  // The name differs from the uploaded 'Fuel-1.CSV' in case and lacks the extension; `prepare` has
  // to find the file all the same.
  const prepared = { filename: 'fuel-1', importConfigId: 1, fileLocation: 'VantrelDocument' }
  // Theo lacks the right to import, so not even a batch is prepared for him.
  expect((await theo('POST', 'importer/imports/preimport', { body: prepared })).status).toBe(403)
  let id = (await piotr('POST', 'importer/imports/preimport', { body: prepared })).data.importBatchId
  // Reads `id` at each call, so it follows the later batches of this test too.
  const end = () => endOf(piotr, id)
  await piotr('POST', `importer/imports/runimport/${id}`)
  // The first run may still be going on, and the batch must not be staged a second time.
  expect((await piotr('POST', `importer/imports/runimport/${id}`)).status).toBe(400)
  expect(await end()).toMatchObject({
    importAction: { actionName: 'Complete with Errors' },
    loadToStageCount: 3,
    successImportCount: 1,
    errorTransformCount: 2,
  })

  const { data: errors } = await piotr('GET', `importer/imports/getstageerrors/${id}`)
  // One entry for each refused row. The faults of a single row are joined by semicolons.
  expect(errors.map((row: { importErrorField: string }) => row.importErrorField)).toEqual([
    'PrimaryAssetIdentifier',
    'VendorStoreName;TransactionDate;FuelTotalCost',
  ])
  const correct = (rows: object[]) => piotr('PUT', `importer/imports/updatestageerrors/${id}`, { body: rows })
  const retry = () => piotr('POST', `importer/imports/retryimport/${id}`)
  // Both rows are sent back but only the first is corrected, so the retry books one more and
  // leaves the other refused.
  await correct([{ ...errors[0], primaryAssetIdentifier: '2205' }, errors[1]])
  await retry()
  expect(await end()).toMatchObject({ successImportCount: 2, errorTransformCount: 1 })

  // This row was booked by the retry and is no longer staged, so it cannot be corrected any more.
  expect((await correct([errors[0]])).status).toBe(400)
  const corrected = { transactionDate: '2027-01-05', vendorStoreName: 'Tollgate Harbor', fuelTotalCost: 77.8 }
  await correct([{ ...errors[1], ...corrected }])
  // Three requests at the same time queue up for the batch. The first one books the row, and the
  // others must find nothing left to book, so the count ends at 3 and not higher.
  await Promise.all([retry(), retry(), piotr('POST', `importer/imports/retryposttoapi/${id}`)])
  expect(await end()).toMatchObject({ successImportCount: 3, importAction: { actionName: 'Complete' } })

  const { data: usages, total } = await piotr('GET', 'fluidusages/fluidusageitems', {
    query: { expands: [{ name: 'FluidUsage' }], orderBy: [{ field: 'fluidUsageItemId', dir: 'asc' }] },
  })
  expect(Number(total)).toBe(Number(before) + 3)
  // '1.155,60' and '1,038.90' are both read as intended. The corrected date has no time and is
  // booked at noon in Chicago, which is 18:00 UTC.
  expect(usages.slice(-3)).toMatchObject([
    { quantity: 40, totalCost: 1155.6, fluidUsage: { invoiceNumber: 'R-1', inHouse: false } },
    { quantity: 10, totalCost: 1038.9, fluidUsage: { invoiceNumber: 'R-2' } },
    { quantity: 20, totalCost: 77.8, detailDate: '2027-01-05T18:00:00.000Z' },
  ])

  const [defaults] = (await piotr('GET', 'importer/fluidusageimportconfigs')).data
  // The same file once more, under each handling. Only its first row gets past the transformation,
  // so 1 is the most that can be booked: 0 when duplicates are refused, 1 when they are accepted,
  // and 0 again for null, which counts as refusing.
  for (const [duplicateHandlingMethod, successImportCount] of [
    [defaults.duplicateHandlingMethod, 0],
    [1, 1],
    [null, 0],
  ]) {
    const path = `importer/fluidusageimportconfigs/${defaults.fluidUsageImportConfigId}/update`
    await piotr('PUT', path, { body: { ...defaults, duplicateHandlingMethod } })
    // A batch can be run only once, so each round prepares a new one.
    id = (await piotr('POST', 'importer/imports/preimport', { body: prepared })).data.importBatchId
    await piotr('POST', `importer/imports/runimport/${id}`)
    expect(await end()).toMatchObject({ successImportCount })
  }
})

/**
 * Two good rows with decimal commas and no kilometers, then February 30, a date without a year,
 * and a row whose kilometers are expected to be refused.
 */
const foreignFile = `Vehicle;Datum;Zapfsäule;Menge;Kilometer
2203;31.01.2026;Fuel Island;12,5;
2202;31.01.2026;Fuel Island;1.012,5;
2203;30.02.2026;Fuel Island;10;
2203;28.02.;Fuel Island;10;
2203;01.02.2026;Fuel Island;10;40125
`

it('reads a file of another country, and takes fuel from the pumps of each vehicle’s own site', async () => {
  const piotr = callerOf(createService(), 'piotr.zielak')
  const { data: config } = await piotr('GET', 'importer/importconfigs/1')
  const { data: entities } = await piotr('GET', 'importer/importentities')
  const named = (name: string) => entities.find((one: { importEntityName: string }) => one.importEntityName === name)
  const { importEntityId } = named('Fluid Usage with Meter Reading')
  const changed = { ...config, delimiter: ';', importEntityId }
  await piotr('PUT', 'importer/importconfigs/1/update', { body: changed })
  // The old column maps name headers that this file does not have, so they make way for the new
  // ones.
  for (const { importMapId } of (await piotr('GET', 'importer/importmaps')).data)
    await piotr('DELETE', `importer/importmaps/${importMapId}/delete`)
  const columns = {
    PrimaryAssetIdentifier: 'Vehicle',
    TransactionDate: 'Datum',
    PartStoreName: 'Zapfsäule',
    FuelQuantity: 'Menge',
    MeterReadingKilometers: 'Kilometer',
  }
  for (const [destinationColumn, sourceColumnName] of Object.entries(columns)) {
    const body = { importConfigId: 1, destinationColumn, sourceColumnName, dateFormat: 'dd.MM.yyyy' }
    await piotr('POST', 'importer/importmaps/create', { body })
  }

  // In latin1 the 'ä' of the header is a single byte that is not valid UTF-8 there. The column is
  // found only if the importer falls back to the other code page.
  await upload(piotr, 'fuel.csv', Buffer.from(foreignFile, 'latin1'))
  const body = { filename: 'fuel', importConfigId: 1, fileLocation: 'VantrelDocument' }
  const { importBatchId } = (await piotr('POST', 'importer/imports/preimport', { body })).data
  await piotr('POST', `importer/imports/runimport/${importBatchId}`)
  expect(await endOf(piotr, importBatchId)).toMatchObject({ successImportCount: 2, errorTransformCount: 3 })

  const { data: usages } = await piotr('GET', 'fluidusages/fluidusageitems', {
    query: {
      expands: [{ name: 'FluidUsage.InventoryTransactionHeader.PartStore' }, { name: 'Asset' }],
      orderBy: [{ field: 'fluidUsageItemId', dir: 'asc' }],
    },
  })
  // Both rows say 'Fuel Island', a name that the stores of two sites share. The site of the
  // vehicle has to decide between them: 2 for vehicle 2203, 1 for 2202.
  expect(usages.slice(-2)).toMatchObject([
    { quantity: 12.5, asset: { siteId: 2 }, fluidUsage: { inventoryTransactionHeader: { partStore: { siteId: 2 } } } },
    {
      quantity: 1012.5,
      asset: { siteId: 1 },
      fluidUsage: { inventoryTransactionHeader: { partStore: { siteId: 1 } } },
    },
  ])
  const { data: errors } = await piotr('GET', `importer/imports/getstageerrors/${importBatchId}`)
  expect(errors.map((row: { importErrorField: string }) => row.importErrorField)).toEqual([
    'TransactionDate',
    'TransactionDate',
    'MeterReadingKilometers',
  ])
})
