/*
 * Turns a request for a report into a file to download or into a stored record for mailing.
 * createReport checks the request, then either hands it to keep or lets the writer of the chosen
 * format make the content. Csv, Xml and Json get their rows from an address in the request, while
 * Pdf starts from a card and builds the addresses itself. Both ways fetch through call.follow
 * instead of reading the listed records directly, so a report holds what the service answers at
 * that address.
 */
import { asRecord, asRecords, type Call } from '../../call.ts'
import { schemaOf } from '../../definitions/describe.ts'
import type { Feature } from '../../definitions/feature.ts'
import { is, kind } from '../../definitions/kind.ts'
import { Refusal } from '../../http.ts'
import { toPdf } from '../../pdf.ts'
import type { Row } from '../../query.ts'
import { chartTable } from './chartTable.ts'
import { type Column, toCsv, toXml, valueAt } from './reportFormats.ts'

/** The records at an address of this service, as the person may see them. Groups follow each other. */
const rowsAt = async (address: string, { url, follow }: Call): Promise<Row[]> => {
  // Parsing resolves steps such as /api/../ before the comparison, so an address that leaves /api/
  // is refused. The slash after the origin matters too: without it, port 30 would also match port
  // 3000.
  const isOurs = URL.canParse(address) && new URL(address).href.startsWith(`${url.origin}/api/`)
  if (!isOurs) throw new Refusal(400, 'A report can only be made of what this service keeps.')
  const answer: unknown = await (await follow(address)).json()
  const entries = Array.isArray(answer) ? asRecords(answer) : [asRecord(answer)]
  // A group carries aggregates and is replaced by its items; an entry without them stays as it is.
  return entries.flatMap((entry) => (entry.aggregates ? asRecords(entry.items) : [entry]))
}

/**
 * Reads JSON text that holds a list or a single value: ["a","b"] gives two entries, "a" gives one,
 * and a missing text gives none. Text that isn't JSON throws.
 */
const listIn = (text: unknown): string[] => [JSON.parse(String(text ?? '[]'))].flat().map(String)

/**
 * Names and titles are paired by position. With names a and b but only the title First, the second
 * column is headed b.
 */
const columnsIn = ({ Columns, ColumnDisplayNames }: Row): Column[] => {
  const titles = listIn(ColumnDisplayNames)
  return listIn(Columns).map((name, index) => ({ name, title: titles[index] ?? name }))
}

/**
 * Base64 can contain +, / and =, and a bare + would be read as a blank in a query string, hence
 * the second encoding.
 */
const queryText = (query: object) => encodeURIComponent(Buffer.from(JSON.stringify(query)).toString('base64'))

/** The figures of each chart, filtered as the person has set it. */
const chartLines = async (charts: Row[], { contentId, query }: Row, call: Call) => {
  const sections = asRecords(asRecord(query ?? {}).cardConfigurationSections ?? [])
  // The filters of all sections become one list that is applied to each chart; a section without a
  // filter adds nothing.
  const set = sections.flatMap((section) => {
    const { operation } = JSON.parse(String(asRecord(section.query).value ?? '{}'))
    return operation?.filter ?? []
  })
  const { all, find } = call.fleet.records
  const base = all('CustomerCurrency').find(({ isBaseCurrency }) => isBaseCurrency)
  const currency = find('CurrencyCode', base?.currencyCodeId)?.name
  const answers = charts.map(async ({ title, url, uses }) => {
    // uses may be a single value or a list, so it is flattened before the search. The field
    // matters only if there is a contentId to compare with.
    const field = [uses].flat().includes('assetFilter') ? 'assetId' : 'organizationalUnitId'
    const filters = [...(contentId ? [is(field, contentId)] : []), ...set]
    const answer = await call.follow(`${call.url.origin}/api${url}?operation=${queryText({ filter: { filters } })}`)
    const rows = asRecords(asRecord(await answer.json()).data)
    return [String(title), ...chartTable(rows, currency), '']
  })
  // The charts are fetched side by side, but Promise.all keeps their order, so the pages follow
  // the card. One failed chart fails the whole report.
  return (await Promise.all(answers)).flat()
}

/** A card on plain pages: the rows of its list, or the fields of its record. */
const printCard = async (asked: Row, call: Call) => {
  const { page, cards } = asRecord(asRecord(asked.pdfParameters).request)
  const [{ name, parameters }] = asRecords(cards)
  const { records, cards: known } = call.fleet
  const card = known.find((card) => card.name === name)
  if (!card) throw new Refusal(400, 'The service does not know what to print.')

  const { type, schema, data, charts } = asRecord(card.view(records.kinds))
  const { contentId, operation } = asRecord(parameters ?? {})
  if (charts) {
    const lines = await chartLines(asRecords(charts), asRecord(parameters ?? {}), call)
    return toPdf([String(asked.reportName), '', ...lines], asRecord(page))
  }
  // Compares by identity: a card that uses the very schema object of a kind gets its properties
  // from schemaOf, and any other card brings its own.
  const shown = records.kinds.find((kind) => kind.schema === schema)
  const { properties } = asRecord(shown ? schemaOf(shown, records.kinds) : schema)
  const { service, resource, operation: own } = asRecord(data)
  const query = queryText(asRecord(operation ?? own))
  // With a contentId the path ends in one record, and rowsAt wraps that single answer in a list.
  const place = [service, resource, ...(contentId ? [contentId] : [])].map(String).map(encodeURIComponent).join('/')
  const rows = await rowsAt(`${call.url.origin}/api/${place}?operation=${query}`, call)

  const isList = type === 'LIST'
  const fields = Object.entries(asRecord(properties)).map(([path, property]) => ({ path, ...asRecord(property) }))
  // A list prints only fields marked listVisible, while a single record also prints those that are
  // just detailVisible.
  const columns = fields.flatMap((field: Row) =>
    field.listVisible || (!isList && field.detailVisible)
      ? [{ name: String(field.path), title: `${field.title}` }]
      : [],
  )
  // Only null and undefined turn into an empty text; 0 and false are printed.
  const text = (row: Row, name: string) => String(valueAt(row, name) ?? '')
  const lines = isList
    ? [columns.map(({ title }) => title), ...rows.map((row) => columns.map(({ name }) => text(row, name)))]
    : rows.flatMap((row) => columns.map(({ name, title }) => [title, text(row, name)]))
  return toPdf([String(asked.reportName), '', ...lines.map((cells) => cells.join('  '))], asRecord(page))
}

/**
 * The keys must equal reportFormat exactly, capital included; createReport puts them in lower case
 * for the ending of the file name.
 */
const formats: Record<
  string,
  { type: string; write: (asked: Row, call: Call) => Promise<string | Uint8Array<ArrayBuffer>> }
> = {
  Pdf: { type: 'application/pdf', write: printCard },
  Csv: {
    type: 'text/csv',
    write: async ({ reportRequest, configurations }, call) => {
      const configured = asRecord(configurations)
      const rows = await rowsAt(String(reportRequest), call)
      return toCsv(rows, columnsIn(configured), Boolean(configured.IncludeHeaderRow))
    },
  },
  Xml: {
    type: 'application/xml',
    write: async (asked, call) => toXml(await rowsAt(String(asked.reportRequest), call)),
  },
  Json: {
    type: 'application/json',
    write: async (asked, call) => JSON.stringify(await rowsAt(String(asked.reportRequest), call)),
  },
}

const isDay = (day: unknown) => Number.isInteger(day) && Number(day) >= 0 && Number(day) <= 6
const isFilled = (list: unknown) => Array.isArray(list) && list.length > 0

/** What each kind of schedule must say beside its start. */
const schedules: Record<string, (schedule: Row) => boolean> = {
  OnceSchedule: () => true,
  // Either part may be 0 but not both: 0 hours and 30 minutes pass. A part left out becomes NaN,
  // which fails the comparison.
  HourSchedule: ({ Hours, Minutes }) => Number(Hours) + Number(Minutes) > 0,
  DayIntervalSchedule: ({ Interval }) => Number(Interval) > 0,
  // Entries outside 0 to 6 don't count: [9, 2] passes because of the 2, and [9] does not.
  DaySpecificSchedule: ({ IncludedDays }) => Array.isArray(IncludedDays) && isFilled(IncludedDays.filter(isDay)),
  // IncludedDays is a single number here, not a list as in DaySpecificSchedule.
  WeekSchedule: ({ Interval, IncludedDays }) => Number(Interval) > 0 && isDay(IncludedDays),
  MonthCalendarDaysSchedule: ({ IncludedMonths, CalendarDays }) => isFilled(IncludedMonths) && Boolean(CalendarDays),
  MonthDayOfWeekSchedule: ({ IncludedMonths, DayOfWeek }) => isFilled(IncludedMonths) && isDay(DayOfWeek),
}

const checkSchedule = (text: unknown) => {
  const schedule = asRecord(JSON.parse(String(text ?? null)))
  // A $type of any other form gives an empty name, which has no check in schedules and so is
  // refused as incomplete.
  const name = /^VantrelSystems\.Schedules\.ScheduleTypes\.(\w+), Schedules$/.exec(String(schedule.$type))?.[1] ?? ''
  const isComplete = schedules[name]?.(schedule) && !Number.isNaN(Date.parse(String(schedule.StartDate)))
  if (!isComplete) throw new Refusal(400, 'The schedule is not complete.')
}

/** Reports that are mailed, now or later. The tokens that come along are nobody's to read. */
const keep = (asked: Row, { fleet, account: { personId } }: Call) => {
  const request = asRecord(asRecord(asked.pdfParameters ?? {}).request ?? {})
  // The undefined must follow the spread, or the user that was sent would be kept. The same holds
  // below for refreshToken, and for personId, which comes from the account and replaces one in the
  // request.
  const pdfParameters = { request: { ...request, user: undefined } }
  return fleet.records.add('ReportFile', { ...asked, refreshToken: undefined, pdfParameters, personId })
}

const createReport = async (call: Call) => {
  const asked = asRecord(call.body)
  const { DeliveryMethod, Recipients } = asRecord(asked.configurations)
  const format = formats[String(asked.reportFormat)]
  if (!format || !asked.reportName) throw new Refusal(400, 'A report needs a name and a format.')
  // Runs before anything is stored or written, so a refused schedule leaves no record behind.
  if (asked.isScheduledReport) checkSchedule(asked.scheduleData)
  if (DeliveryMethod === 'Email') {
    if (!listIn(Recipients).length) throw new Refusal(400, 'Nobody is named who gets the report.')
    return keep(asked, call)
  }

  const name = `${asked.reportName}.${String(asked.reportFormat).toLowerCase()}`
  // The plain file name may hold only printable ASCII without quotes and backslashes: Prüfung.pdf
  // becomes Pr_fung.pdf. The second form, filename*, carries the full name percent-encoded.
  const plainName = name.replace(/[^ -~]|["\\]/g, '_')
  return new Response(await format.write(asked, call), {
    headers: {
      'content-type': format.type,
      'content-disposition': `attachment; filename="${plainName}"; filename*=UTF-8''${encodeURIComponent(name)}`,
    },
  })
}

export const reports: Feature = {
  kinds: [
    kind('ReportFile', 'reports', 'reportFiles', {
      shownTo: (report, personId) => (report.personId === personId ? report : undefined),
    }),
  ],
  actions: { 'POST reports/reportfiles/create': createReport },
}
