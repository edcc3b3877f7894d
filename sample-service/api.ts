/*
 * Takes an API request from its token to its response. The account is settled before the route, so
 * a caller without one gets a 401 even for an unknown path. The handler then gets all it needs in
 * one call object, and may return a Response or plain data.
 */
import { caller } from './authorization.ts'
import type { Call } from './call.ts'
import { createClock } from './conditions.ts'
import type { Actions } from './definitions/feature.ts'
import type { Fleet } from './fleet.ts'
import { json, Refusal } from './http.ts'
import { readQuery } from './query.ts'
import { findResource } from './resources.ts'
import { findRoute } from './routes.ts'

const clockOf = (request: Request) => {
  try {
    return createClock(request.headers.get('timezone') ?? 'UTC')
  } catch {
    // A time zone that createClock rejects counts as UTC, like a missing one, so the request still
    // gets its answer.
    return createClock('UTC')
  }
}

const bodyOf = async (request: Request): Promise<unknown> => {
  const text = await request.text()
  try {
    return text ? JSON.parse(text) : undefined
  } catch {
    throw new Refusal(400, 'The request is not JSON.')
  }
}

/** Named actions go before what every resource can do. */
export const answerApi = async (request: Request, fleet: Fleet, actions: Actions): Promise<Response> => {
  const account = fleet.account(caller(request, fleet))
  if (!account) throw new Refusal(401, 'Your account no longer exists.')

  const url = new URL(request.url)
  // "/api/assets/assets/7" becomes assets, assets and 7. Decoding after the split keeps an encoded
  // slash inside its segment.
  const segments = url.pathname.split('/').filter(Boolean).slice(1).map(decodeURIComponent)
  const found = findRoute(actions, request.method, segments) ?? findResource(fleet, request.method, segments)
  if (!found) throw new Refusal(404, `The service does not know ${request.method} ${url.pathname}.`)

  const call: Call = {
    fleet,
    account,
    clock: clockOf(request),
    url,
    query: readQuery(url.searchParams.get('operation')),
    body: await bodyOf(request),
    // Runs the whole way again as a GET with the same headers, so the same person and time zone
    // apply.
    follow: (address) => answerApi(new Request(address, { headers: request.headers }), fleet, actions),
    place: found.place,
  }
  const answer = await found.handle(call)
  return answer instanceof Response ? answer : json(answer)
}
