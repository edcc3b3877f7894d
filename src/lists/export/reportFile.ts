import { ApiService } from '../../core/api/ApiService'
import { textFromBase64 } from '../../core/browser/base64'
import { constants } from '../../core/constants'
import type { SavedQuery } from '../../core/savedQueries'
import { useAuth } from '../../core/stores/auth'
import { useUser } from '../../core/stores/user'
import type { CardParameters, DataRecord, QueryOperation } from '../../core/types'
import { deepCopy } from '../../core/values'
import type { ViewDefinition } from '../../core/views'
import type { ExportedColumn } from './reportColumns'
import { isScheduled, type ReportOptions } from './reportOptions'
import { scheduleText } from './reportSchedule'

const { EMAIL } = constants.Reports.DeliveryMethodTypes

/** What a report is about. */
export interface ReportSubject {
  cardType?: ViewDefinition['type']
  /** The card that shows it, which a PDF draws. */
  cardName?: string
  /** Where the service finds it, with the query. */
  reportRequest: string
  parameters?: CardParameters | null
  /** The saved query of a list. */
  query?: SavedQuery
}

/** The query in an address of the service. A "+" of its Base64 text may arrive as a blank. */
function operationIn(address: string): QueryOperation {
  const text = new URL(address).searchParams.get('operation')
  return text ? JSON.parse(textFromBase64(text.replaceAll(' ', '+'))) : {}
}

function cardParameters({ cardType, reportRequest, parameters, query }: ReportSubject): DataRecord {
  if (cardType !== 'LIST') return deepCopy({ ...parameters, query: query ?? parameters?.query })
  return { operation: operationIn(reportRequest), queryId: query?.queryId ?? null }
}

function pdfParameters({ page }: ReportOptions, subject: ReportSubject, token: string | null) {
  return {
    request: {
      page,
      apiBaseUrl: ApiService.getBaseUrl(),
      language: navigator.language,
      currentTimezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
      user: { username: useUser().username, token },
      cards: [{ name: subject.cardName, parameters: cardParameters(subject) }],
    },
  }
}

function configurations({ format, csv, email }: ReportOptions, columns: ExportedColumn[]) {
  const { reportFormat, deliveryMethod } = format
  const recipients = (email.recipients ?? '').split(',').map((address) => address.trim())
  return {
    DeliveryMethod: deliveryMethod,
    ...(reportFormat === 'Csv' && {
      Columns: JSON.stringify(columns.map(({ value }) => value)),
      ColumnDisplayNames: JSON.stringify(columns.map(({ title }) => title)),
    }),
    IncludeHeaderRow: csv.includeHeaderRow,
    ReportFormat: reportFormat,
    ...(deliveryMethod === EMAIL && {
      Sender: email.sender,
      Recipients: JSON.stringify(recipients.filter(Boolean)),
      Subject: email.subject,
      TextBody: email.textBody,
      HtmlBody: email.htmlBody,
    }),
  }
}

/** What the service makes a report from. It holds the person's tokens: nobody may log or show it. */
export function createReportFile(options: ReportOptions, subject: ReportSubject, columns: ExportedColumn[]) {
  const { token, tokenInfo } = useAuth()
  const { reportName, reportFormat } = options.format
  const isPdf = reportFormat === 'Pdf'
  const isScheduledReport = isScheduled(options)
  return {
    reportName,
    reportRequest: isPdf ? '' : subject.reportRequest,
    reportFormat,
    isScheduledReport,
    scheduleData: isScheduledReport ? scheduleText(options.schedule) : null,
    // Schedules outlast the access token.
    refreshToken: tokenInfo?.refresh_token,
    configurations: configurations(options, columns),
    ...(isPdf && { pdfParameters: pdfParameters(options, subject, isScheduledReport ? null : token) }),
  }
}
