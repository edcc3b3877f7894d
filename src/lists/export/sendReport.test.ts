/*
 * Sends reports through a mocked ApiService.post and looks at both ends: the body that was posted,
 * and the file name under which an answer is saved. Each test starts from options that already
 * carry a schedule, and varies the format and the way of delivery. The name taken from the
 * response header is tested by itself at the end.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, type MockInstance, vi } from 'vitest'
import { ApiService } from '../../core/api/ApiService'
import { messages } from '../../core/messages'
import { createOptions, formatsFor } from './reportOptions'
import { scheduleOf } from './reportSchedule'
import { sendReport, sentFileName } from './sendReport'

/**
 * The request is expected to arrive exactly like this, with its percent encoding untouched.
 */
const subject = {
  cardType: 'LIST' as const,
  cardName: 'work-orders-list',
  reportRequest: 'https://fleet.example/api/maintenance/workorders?operation=eyJncm91cEJ5IjpbXX0%2B',
}
const columns = [{ value: 'site.name', title: 'Site' }]
let post: MockInstance<typeof ApiService.post>
/**
 * Receives the name of each file that a clicked link would download.
 */
const saved = vi.fn()

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(messages, 'showSuccessMessage').mockReturnValue()
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:file')
  // A function rather than an arrow, because this has to be the link that was clicked.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    saved(this.download)
  })
  // The mock outlives a single test, and the mail test expects that nothing was saved.
  saved.mockClear()
  post = vi.spyOn(ApiService, 'post').mockResolvedValue({ data: new Blob(['{}']), status: 200, headers: {} })
})

/**
 * The schedule is set for direct delivery too, so that a test can see it being left out.
 */
function optionsFor(reportFormat: string, deliveryMethod: string) {
  const options = createOptions(formatsFor('LIST'))
  options.format = { reportName: 'Buses', reportFormat, deliveryMethod }
  options.schedule = scheduleOf('OnceSchedule')
  return options
}

// The mocked answer has no headers, so the name is made from the report's name and its format in
// lower case: Buses.json.
it('saves what the service sends as it is, without the schedule that was meant for mail', async () => {
  await sendReport(optionsFor('Json', 'DirectReturn'), subject, columns)
  expect(post).toHaveBeenCalledWith(
    expect.anything(),
    expect.objectContaining({ isScheduledReport: false, scheduleData: null, reportRequest: subject.reportRequest }),
    expect.objectContaining({ responseType: 'blob' }),
  )
  expect(saved).toHaveBeenCalledWith('Buses.json')
})

it('prints a card as it was opened', async () => {
  const parameters = { contentId: 7, query: { queryId: 3, name: 'North' } }
  await sendReport(optionsFor('Pdf', 'Email'), { ...subject, cardType: 'REPORT', parameters }, [])
  expect(post.mock.lastCall?.[1]).toMatchObject({ pdfParameters: { request: { cards: [{ parameters }] } } })
})

// Spaces around an address and the empty piece after the last comma must go: the text yields two
// recipients, not three.
it('mails to each recipient, and says no more than the format needs', async () => {
  const options = optionsFor('Csv', 'Email')
  options.email = { ...options.email, recipients: ' ana@fleet.example , theo@fleet.example, ', subject: 'Buses' }
  await sendReport(options, subject, columns)
  expect(post.mock.lastCall?.[1]).toMatchObject({
    isScheduledReport: true,
    configurations: {
      Columns: '["site.name"]',
      ColumnDisplayNames: '["Site"]',
      Recipients: '["ana@fleet.example","theo@fleet.example"]',
    },
  })
  expect(post.mock.lastCall?.[1]).not.toHaveProperty('pdfParameters')
  expect(saved).not.toHaveBeenCalled()
})

// A semicolon within quotes doesn't end the name, and the encoded filename* wins over the plain
// filename. Undefined lets the caller fall back to a name of its own.
it.each([
  ['attachment; filename="Costs; all.csv"', 'Costs; all.csv'],
  ["attachment;filename=a.csv; filename*=UTF-8''M%C3%A4rz.csv", 'März.csv'],
  ['inline; filename=a.csv', undefined],
  ['attachment', undefined],
  [undefined, undefined],
])('finds in the header %s the name %s', (header, name) => {
  expect(sentFileName(header)).toBe(name)
})
