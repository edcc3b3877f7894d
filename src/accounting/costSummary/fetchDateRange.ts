import { ApiService } from '../../core/api/ApiService'

interface DateRange {
  transactionDateBegin: unknown
  transactionDateEnd: unknown
}

/** From the first to the last day on which something was spent. */
export async function fetchDateRange(): Promise<DateRange> {
  const { data } = await ApiService.get<DateRange>('accounting/costsummaryrollup/transactiondaterange', null)
  return { transactionDateBegin: data.transactionDateBegin, transactionDateEnd: data.transactionDateEnd }
}
