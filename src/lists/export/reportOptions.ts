import { constants } from '../../core/constants'
import { pascalCase } from '../../core/text'
import type { ViewDefinition } from '../../core/views'
import { formOf, rule } from '../../screens/form/formOf'
import { type ScheduleOptions, scheduleOf } from './reportSchedule'

const { CardExportFormats } = constants.Settings
const { IMMEDIATE_RETURN, EMAIL } = constants.Reports.DeliveryMethodTypes
const { NOW } = constants.Reports.Schedules.ScheduleTypes

/** What people choose for a report, by the pane where they do. */
export interface ReportOptions {
  format: { reportName: string; reportFormat: string; deliveryMethod: string }
  page: {
    size: string
    landscapeOrientation: boolean
    margins: Record<'top' | 'right' | 'bottom' | 'left', string>
  }
  csv: { includeHeaderRow: boolean }
  email: {
    sender: string | null
    recipients: string | null
    subject: string | null
    textBody: string | null
    htmlBody: string | null
  }
  schedule: ScheduleOptions
}

export interface ReportFormat {
  /** As the service knows it: "Pdf". */
  formatId: string
  format: string
}

/** What the host offers, as "pdf", or else what its kind of card can be made into. */
export const formatsFor = (cardType: ViewDefinition['type'], exportTypes?: string[]): readonly ReportFormat[] =>
  exportTypes?.map((type) => ({ formatId: pascalCase(type), format: type.toUpperCase() })) ??
  CardExportFormats[cardType ?? 'NONE']

export function createOptions(formats: readonly ReportFormat[]): ReportOptions {
  const margin = '0.5in'
  const first = formats.find(({ formatId }) => formatId === 'Pdf') ?? formats[0]
  return {
    format: { reportName: '', reportFormat: first?.formatId ?? 'Pdf', deliveryMethod: IMMEDIATE_RETURN },
    page: {
      size: 'Letter',
      landscapeOrientation: false,
      margins: { top: margin, right: margin, bottom: margin, left: margin },
    },
    csv: { includeHeaderRow: true },
    email: { sender: null, recipients: null, subject: null, textBody: null, htmlBody: null },
    schedule: scheduleOf(NOW),
  }
}

/** A schedule is for mail alone: whoever prints gets the report at once. */
export const isScheduled = ({ format, schedule }: ReportOptions) =>
  format.deliveryMethod === EMAIL && schedule.type !== NOW

export const formatForm = (formats: readonly ReportFormat[]) =>
  formOf('report-format', {
    reportName: { title: 'Report Name', inputType: 'InputText' },
    reportFormat: {
      title: 'Format',
      inputType: 'InputRadioGroup',
      options: formats.map(({ formatId, format }) => ({ label: format, value: formatId })),
    },
    deliveryMethod: {
      title: 'Delivery Method',
      inputType: 'InputRadioGroup',
      options: [
        { label: 'Print/Save', value: IMMEDIATE_RETURN },
        { label: 'Email', value: EMAIL },
      ],
    },
  })

export const pageForm = () =>
  formOf('report-page', {
    size: {
      title: 'Paper Size',
      inputType: 'InputRadioGroup',
      options: ['Letter', 'Legal', 'Tabloid', 'A3', 'A4'].map((value) => ({ label: value, value })),
    },
    landscapeOrientation: {
      title: 'Orientation',
      inputType: 'InputRadioGroup',
      type: 'boolean',
      options: [
        { label: 'Portrait', value: false },
        { label: 'Landscape', value: true },
      ],
    },
  })

export const csvForm = () =>
  formOf('report-csv', { includeHeaderRow: { title: 'Include Header Row', inputType: 'InputBoolean' } })

export const emailForm = () =>
  formOf('report-email', {
    recipients: {
      title: 'Recipients',
      inputType: 'InputText',
      placeholder: 'A comma-separated list of emails to send this report to',
      maxLength: 5000,
      validationRules: [rule(constants.RuleOperators.String.STRING_CONTAINS, '@')],
    },
    subject: { title: 'Subject', inputType: 'InputText' },
    textBody: { title: 'Body', inputType: 'InputString' },
  })
