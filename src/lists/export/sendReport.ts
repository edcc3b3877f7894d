import { ApiService } from '../../core/api/ApiService'
import { withAdvice } from '../../core/api/LostAnswer'
import { downloadBlob, openBlob } from '../../core/browser/blobs'
import { constants } from '../../core/constants'
import { messages } from '../../core/messages'
import { useAuth } from '../../core/stores/auth'
import type { ExportedColumn } from './reportColumns'
import { createReportFile, type ReportSubject } from './reportFile'
import type { ReportOptions } from './reportOptions'

const { EMAIL } = constants.Reports.DeliveryMethodTypes
const ADDRESS = '/reports/reportfiles/create'

/** The name that the service gives a file, if it gives one. */
export function sentFileName(disposition = '') {
  const [kind, ...members] = disposition.split(/;(?=(?:[^"]*"[^"]*")*[^"]*$)/).map((part) => part.trim())
  if (kind.toLowerCase() !== 'attachment') return undefined
  const member = (name: string) =>
    members.find((one) => one.toLowerCase().startsWith(`${name}=`))?.slice(name.length + 1)
  // Letters beyond Latin have a form of their own.
  const encoded = /^utf-8'[^']*'(.+)$/i.exec(member('filename*') ?? '')?.[1]
  return encoded ? decodeURIComponent(encoded) : member('filename')?.replace(/["']/g, '') || undefined
}

async function fetchReport(file: ReturnType<typeof createReportFile>) {
  const { reportName, reportFormat } = file
  const isPdf = reportFormat === 'Pdf'
  const headers = isPdf ? { Accept: 'application/pdf' } : undefined
  // As a file in every format: reading the answer would change it.
  const answer = await ApiService.post<Blob>(ADDRESS, file, { responseType: 'blob', headers })
  const { data } = answer
  if (data.type.includes('html')) throw new Error("The service sent an answer that can't be read.")

  const name = sentFileName(answer.headers['content-disposition']) ?? `${reportName}.${reportFormat.toLowerCase()}`
  if (!isPdf) await downloadBlob(data, name)
  else if (await openBlob(data, name)) messages.showMessage(`${name} report has been opened in a new window.`)
}

/** Has the service make the report: the person gets it at once, or whoever it is mailed to. */
export async function sendReport(options: ReportOptions, subject: ReportSubject, columns: ExportedColumn[]) {
  const auth = useAuth()
  // The report is made with the tokens that are sent along: those of a device that has just woken up are too old.
  if ((auth.expiresAt ?? Infinity) <= Date.now()) await auth.refreshToken()

  const file = createReportFile(options, subject, columns)
  if (options.format.deliveryMethod !== EMAIL) return fetchReport(file)
  try {
    await ApiService.post(ADDRESS, file)
  } catch (failure) {
    throw withAdvice(failure, 'Please ask the recipients before you send it again.')
  }
  messages.showSuccessMessage('Report created successfully!')
}
