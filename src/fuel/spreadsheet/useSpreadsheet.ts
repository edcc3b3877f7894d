import { computed, type InjectionKey, ref, shallowRef } from 'vue'
import { ApiService } from '../../core/api/ApiService'
import { withAdvice } from '../../core/api/LostAnswer'
import { NamedFailure, messages } from '../../core/messages'
import type { DataRecord, DataValue } from '../../core/types'
import { announce } from '../../core/useEntityActions'
import { deepCopy } from '../../core/values'
import type { MeterReading } from '../../assets/meters/meterReading'
import { asStored } from '../../core/api/asStored'
import { useGuardedSave } from '../../screens/saving/useGuardedSave'
import { deleteUsage, storeUsage } from '../usage/fluidUsage'
import {
  clearField,
  dropTakenOver,
  emptied,
  hasFuel,
  missingIn,
  priceFuel,
  type SpreadsheetRow,
  startRow,
} from './spreadsheetRow'

async function storeReading(row: SpreadsheetRow): Promise<MeterReading> {
  const reading = {
    meterReadingId: 0,
    readingTime: row.transactionDate,
    meterAssociationId: row.meterAssociationId,
    meterMethodId: row.meterAssociation?.meter?.meterMethodId,
    personId: row.personId,
    reading: row.reading,
    fluidUsageId: row.fluidUsageId ?? null,
  }
  try {
    const { data } = await ApiService.post<MeterReading>('/assets/meterreadings/CreateMeterReading', reading)
    asStored(data, {}, 'meterReadingId')
    return data
  } catch (failure) {
    const known = withAdvice(failure, 'Please look at the readings of the asset before you try again.')
    if (!row.fluidUsageId) throw known
    // Whoever left now and typed the row again would book its fuel twice.
    throw new NamedFailure(
      'The fuel is saved, but not the reading. Save again, or cancel to take the fuel back:',
      known,
    )
  } finally {
    announce('Vantrel.MeterReading', 'create', 0)
  }
}

const outcomeOf = (reading?: MeterReading): Required<Pick<SpreadsheetRow, 'responseType' | 'responseMessage'>> =>
  reading?.suspect
    ? {
        responseType: 'warning',
        responseMessage: `The meter reading of ${reading.reading} was not valid and was marked suspect.`,
      }
    : { responseType: 'success', responseMessage: 'Success' }

/** The row as it was sent, without what was only taken over. */
const asSaved = (row: SpreadsheetRow) =>
  hasFuel(row) ? row : { ...row, partStore: null, vendorStore: null, part: null, totalCost: null }

/** The rows that were saved since the sheet was opened, and the one that is being entered. */
export function useSpreadsheet() {
  const saved = shallowRef<SpreadsheetRow[]>([])
  const row = ref(startRow())
  /** The row as it was before anything was entered. */
  let begun: DataRecord = { ...row.value }
  /** What the next row takes over. */
  let source: SpreadsheetRow | undefined
  /** The Save of the row was refused: what is missing is marked. */
  const isRefused = ref(false)
  const missing = computed(() => missingIn(row.value))

  /** The person has chosen or typed something. What they have typed otherwise stays, as far as it fits. */
  function enter(field: string, value: DataValue, asOf: DataRecord = { ...row.value }) {
    const values: DataRecord = row.value
    values[field] = value
    if (field === 'partId') row.value.isFuelChosen = Boolean(value)
    if (field === 'assetId') changeAsset(asOf)
    // The meters of a corrected asset may still be on their way.
    const isReadHere = field === 'reading' && row.value.assetId
    if (isReadHere || (field === 'meterAssociationId' && value)) row.value.readMeterId = undefined
    for (const name of emptied[field] ?? []) clearField(row.value, name)
    priceFuel(row.value)
  }

  /** A reading that was typed while the asset was looked up is from there. An earlier one must be from the same kind of meter. */
  function changeAsset({ reading }: DataRecord) {
    const { value: entered } = row
    const meterId: number | undefined = entered.meterAssociation?.meterId ?? entered.readMeterId
    entered.readMeterId = entered.reading && entered.reading === reading ? meterId : undefined
    clearField(entered, 'meterAssociationId')
    if (!entered.assetId) return
    dropTakenOver(entered, begun)
    if (entered.part?.partTypeId !== entered.asset?.partTypeId) clearField(entered, 'partId')
  }

  /** Begins the next row. With the same key its fields stay, and with them the options that they have read. */
  function goOn(key = row.value.key) {
    row.value = startRow(source, key)
    begun = { ...row.value }
    isRefused.value = false
  }

  async function store() {
    source = deepCopy(row.value)
    try {
      // The ids are kept: after a failure, the next Save changes this usage.
      if (hasFuel(row.value)) Object.assign(row.value, await storeUsage(row.value))
      const reading = row.value.reading ? await storeReading(row.value) : undefined
      const outcome = outcomeOf(reading)
      if (outcome.responseType === 'warning') messages.showWarningMessage(outcome.responseMessage)
      const key = saved.value.length + 1
      saved.value = [...saved.value, { ...asSaved(row.value), ...outcome, key, inEdit: false }]
    } catch (failure) {
      row.value.responseType = 'error'
      throw failure
    }
    goOn()
  }

  const { isSaving, processSave, guarded, forget } = useGuardedSave({
    name: () => 'The last row of the spreadsheet',
    item: () => row.value,
    isValid: () => missing.value.length === 0,
    save: store,
  })

  async function save() {
    try {
      await processSave()
    } catch (failure) {
      isRefused.value = true
      throw failure
    }
  }

  /** Gives the row up. Its fuel may be stored already, if only the reading has failed. */
  async function cancel() {
    const { fluidUsageId } = row.value
    if (fluidUsageId) await deleteUsage(fluidUsageId)
    // What its fields are still looking for is not for the next row.
    goOn(row.value.key - 1)
    forget()
  }

  return { saved, row, missing, isRefused, isSaving, enter, save, cancel, guarded }
}

export type Spreadsheet = ReturnType<typeof useSpreadsheet>
export const spreadsheetKey: InjectionKey<Spreadsheet> = Symbol('spreadsheet')
