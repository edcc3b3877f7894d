/*
 * Exercises the HTTP client without a network: what it sends, how it reads answers, and how it
 * waits, asks again and fails. Many tests go through `service`, which gives the same answer to
 * each request and keeps the request in `requests`; others set up `serve` or `fetch` themselves
 * where the answer must vary, fail or stay away. Before each test the list is emptied and the base
 * address, the token and a plain JSON answer are set anew.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { session } from '../auth/session'
import { ApiHttpClient } from './ApiHttpClient'
import { getList } from './getList'
import { JSON_TYPE, type SentRequest, serve } from './server.fixture'

let requests: SentRequest[]

function service(status: number, body: string | Blob, headers: Record<string, string> = JSON_TYPE) {
  serve((request) => {
    requests.push(request)
    // The count goes with each answer, so that a test can see response headers being handed on.
    return { status, body, headers: { ...headers, 'vantrel-total-count': '7' } }
  })
}

beforeEach(() => {
  requests = []
  // The client keeps its base address in a module variable, which would otherwise carry over from
  // one test to the next.
  ApiHttpClient.setBaseUrl('https://acme.example/api/')
  vi.spyOn(session, 'accessToken').mockReturnValue('token-1')
  service(200, '[]')
})

it('sends the token, the zone and an id of its own with every request', async () => {
  await ApiHttpClient.get('/assets/assets')
  vi.spyOn(session, 'accessToken').mockReturnValue(null)
  // The caller's headers are spread last in the client, so this `Accept` replaces the usual one
  // while `Content-Type` stays.
  await ApiHttpClient.delete('assets/assets/1/delete', { headers: { Accept: 'application/pdf' } })

  const [first, second] = requests.map(({ headers }) => headers)
  expect(first.Authorization).toBe('Bearer token-1')
  expect(first.Timezone).toBe('America/Chicago')
  // Chicago is 360 minutes behind UTC in winter and 300 in summer, so the test holds all year. The
  // client turns the sign of `getTimezoneOffset`, which is positive west of UTC.
  expect(first.UTCTimezoneOffset).toMatch(/^-3[06]0$/)
  expect(first['Http-Transmission-Id']).not.toBe(second['Http-Transmission-Id'])
  expect(second.Authorization).toBeUndefined()
  expect(second['Content-Type']).toBe('application/json')
  expect(second.Accept).toBe('application/pdf')
})

it.each([
  ['/assets/assets?operation=YQ%2B=', 'https://acme.example/api/assets/assets?operation=YQ%2B='],
  ['assets/assets?search=a b', 'https://acme.example/api/assets/assets?search=a b'],
  // The token stays with its own server.
  ['https://foreign.example/assets', 'https://acme.example/api/https://foreign.example/assets'],
  ['//foreign.example/assets', 'https://acme.example/api/foreign.example/assets'],
])('joins %s to the base address', async (path, address) => {
  await ApiHttpClient.get(path)
  // Leading slashes go and the rest is appended as it stands: `%2B` is not decoded, and the space
  // is not encoded here.
  expect(requests[0].url).toBe(address)
})

it('sends dates in UTC without a zone and leaves the record on the screen alone', async () => {
  const at = new Date('2024-03-05T14:07:09.045Z')
  // The same date stands at three depths, and an invalid one must become null and not make the
  // request fail.
  const record = { at, lines: [{ at, parts: [{ at }] }], never: new Date(NaN) }
  await ApiHttpClient.post('assets/assets/create', record)

  const sent = '2024-03-05T14:07:09.045'
  expect(JSON.parse(requests[0].body ?? '')).toEqual({
    at: sent,
    lines: [{ at: sent, parts: [{ at: sent }] }],
    never: null,
  })
  // `toBe` compares identity: the dates have to be converted in a copy, or the screen would be
  // left with texts.
  expect(record.lines[0].parts[0].at).toBe(at)
})

it('never logs what it sends', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const endless: Record<string, unknown> = { secret: 'refresh-token' }
  // A record that contains itself cannot become JSON, so the request fails before it is sent. The
  // log names the path only up to the question mark, which keeps the key out.
  endless.itself = endless
  await expect(ApiHttpClient.post('exports?key=refresh-token', endless)).rejects.toThrow()
  expect(log.mock.calls).toEqual([['Request data of exports is not JSON']])
})

it('reads date-times as dates, those without a zone as UTC', async () => {
  const texts = ['2024-03-05T14:07:09', '2024-03-05T14:07:09.5+02:00', '2024-03-05', '2024-03-05T14:07', '']
  // The texts become properties named 0 to 4, and the first one stands in the list once more on
  // its own.
  service(200, JSON.stringify([{ nested: Object.fromEntries(texts.entries()) }, texts[0]]))
  const { data, headers } = await ApiHttpClient.get('assets/assets')

  const dates = [new Date('2024-03-05T14:07:09Z'), new Date('2024-03-05T12:07:09.500Z')]
  // Only the two full date-times inside the object change. The day alone, the time without
  // seconds, the empty text and the text directly in the list stay texts.
  expect(data).toEqual([{ nested: { ...[...dates, ...texts.slice(2)] } }, texts[0]])
  expect(headers['vantrel-total-count']).toBe('7')
})

it('hands files and texts on as they come', async () => {
  const file = new Blob(['%PDF'])
  service(200, file, { 'content-type': 'application/pdf' })
  const { data } = await ApiHttpClient.get<Blob>('report', { responseType: 'blob' })
  expect(await data.text()).toBe('%PDF')
  // These digits would be valid JSON, but only an answer whose type says JSON is parsed.
  service(200, '2024', { 'content-type': 'text/plain' })
  expect((await ApiHttpClient.get('year')).data).toBe('2024')
})

it.each([{ 'content-type': 'text/html' }, JSON_TYPE])(
  'never takes a page for an answer, sent as %j',
  async (headers) => {
    // A page is refused for its type, or, where it claims to be JSON, because it cannot be parsed.
    service(200, '<p>Please sign in to this network.</p>', headers)
    await expect(ApiHttpClient.post('assets/assets/create', {})).rejects.toThrow("can't be read")
  },
)

it.each([
  [400, '{"name":["is missing"]}', JSON_TYPE, { name: ['is missing'] }],
  [500, '<h1>Away</h1>', { 'content-type': 'text/html' }, '<h1>Away</h1>'],
  [502, '<h1>Away</h1>', JSON_TYPE, '<h1>Away</h1>'],
  [409, new Blob(['{"friendlyMessage":"No rows"}']), JSON_TYPE, { friendlyMessage: 'No rows' }],
])('rejects with the answer %i of the service', async (status, body, headers, data) => {
  service(status, body, headers)
  // The reason is parsed even out of a blob, and stays text where it is no JSON. As this is a
  // read, a 502 rejects with the answer itself and not with a `LostAnswer`.
  await expect(ApiHttpClient.get('assets/assets')).rejects.toMatchObject({ status, data })
})

it('keeps the token out of what it rejects with when nobody answers', async () => {
  serve(() => Promise.reject(new TypeError('Failed to fetch')))
  const failure = await ApiHttpClient.get('assets/assets').catch((error) => error)
  // The spread copies whatever else hangs on the error, so a request or its headers attached to it
  // would fail the comparison.
  expect({ ...failure, message: failure.message }).toEqual({ message: expect.stringContaining('connection') })
})

it.each([
  ['the connection breaks', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['nobody answers in time', () => Promise.reject(new DOMException('Too late', 'TimeoutError'))],
  ['a server on the way gives up', () => ({ status: 504, body: '<h1>Gateway</h1>' })],
  ['the answer breaks off', () => ({ body: '{"taskId":', headers: JSON_TYPE })],
])('says that a change may be stored when %s', async (_, answer) => {
  serve(answer)
  await expect(ApiHttpClient.post('tasks/create', {})).rejects.toThrow('may be stored all the same')
  // A read stores nothing, so the same failure must not warn of a stored change.
  await expect(ApiHttpClient.get('tasks')).rejects.not.toThrow('may be stored')
})

it.each([
  ['a read, which it sends again', () => ApiHttpClient.get('tasks'), [15, 45]],
  ['a figure', () => ApiHttpClient.get('/analytics/tasks'), [60]],
  ['groups with totals', () => getList('/maintenance/tasks', { groupBy: [{ field: 'siteId' }] }), [60]],
  ['a change', () => ApiHttpClient.post('tasks/create'), [57]],
  ['a picture', () => ApiHttpClient.post('attachment/create', { file: 'x'.repeat(1_000_000) }), [157]],
  ['a report', () => ApiHttpClient.post('/reports/reportfiles/create', {}), [600]],
  ['an import', () => ApiHttpClient.post('/importer/imports/retryimport/1'), [600]],
  ['how an import gets on', () => ApiHttpClient.get('/importer/imports/getimportstatus/1'), [15, 45]],
])('frees the line of an answer that does not come: for %s', async (_, ask, seconds) => {
  vi.useFakeTimers()
  const waited: number[] = []
  // This `fetch` settles only when its signal aborts, so each entry in `waited` is how long the
  // client held one attempt open.
  vi.spyOn(globalThis, 'fetch').mockImplementation((_url, { signal } = {}) => {
    const begin = Date.now()
    return new Promise((_resolve, reject) => {
      signal?.addEventListener('abort', () => {
        waited.push(Math.round((Date.now() - begin) / 1000))
        reject(signal.reason)
      })
    })
  })
  // The expectation is attached before the clock runs; otherwise the rejection would come while
  // nobody handles it.
  const asked = expect(ask()).rejects.toThrow()
  await vi.runAllTimersAsync()
  await asked
  vi.useRealTimers()
  // A plain read gets 15 seconds and then the other 45 of its 60. A change gets 57, and a million
  // letters add 100 to that, which makes 157. What takes long is not sent again after it was late:
  // 60 seconds for a read, 600 for a change.
  expect(waited).toEqual(seconds)
})

it('takes as long for a file as something of it keeps coming', async () => {
  vi.useFakeTimers()
  const letters = [...'"a slow line"']
  const body = new ReadableStream({
    async pull(stream) {
      // Thirteen letters and the end of the stream take 14 seconds each, 196 in all. Each pause
      // stays below the 15 seconds of a first attempt, so the limit has to count from the last
      // piece and not from the beginning.
      await new Promise((resolve) => setTimeout(resolve, 14_000))
      const letter = letters.shift()
      if (letter) stream.enqueue(new TextEncoder().encode(letter))
      else stream.close()
    },
  })
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(body, { headers: JSON_TYPE }))
  // Not awaited yet, as the answer can come only once the timers below have run.
  const asked = ApiHttpClient.get('attachment/1')
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  expect((await asked).data).toBe('a slow line')
})

it('sends a request that was refused once more with another token, and gives up without one', async () => {
  // The first renewal brings a token that the server accepts, and later ones bring none.
  const renewToken = vi.spyOn(session, 'renewToken').mockResolvedValueOnce('token-2').mockResolvedValue(null)
  serve((request) => {
    requests.push(request)
    return { status: request.headers.Authorization === 'Bearer token-2' ? 200 : 401, body: '[]', headers: JSON_TYPE }
  })
  expect((await ApiHttpClient.post('assets/assets/create', { name: 'Van' })).data).toEqual([])
  // The second attempt has to carry the same body, or the change would be stored without its data.
  expect(requests.map(({ body }) => body)).toEqual(['{"name":"Van"}', '{"name":"Van"}'])

  // `accessToken` still gives the old token, so this read is refused too. Without a renewed one it
  // is not sent again, which makes two requests before and one now.
  await expect(ApiHttpClient.get('assets/assets')).rejects.toThrow('no longer valid')
  expect(renewToken).toHaveBeenCalledTimes(2)
  expect(requests).toHaveLength(3)
})
