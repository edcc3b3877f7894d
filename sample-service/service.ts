import { readFile } from 'node:fs/promises'
import { setTimeout } from 'node:timers/promises'
import { answerApi } from './api.ts'
import { answerConnect } from './authorization.ts'
import { documentation } from './documentation.ts'
import { answerFile } from './files.ts'
import { createFleet, type Fleet, fleetName } from './fleet.ts'
import { failure, json, page, Refusal } from './http.ts'
import { rooms } from './rooms.ts'

/** Other addresses are left to the server of the pages. */
export const isForService = (address: string) => /^\/(settings\.js(\?|$)|api\/|connect\/|sample\/)/.test(address)

const phoneShell = new URL('./phone-shell.js', import.meta.url)

/** Tells the client where its service is; on a phone it also brings the stand-in for the phone shell. */
const settings = async (request: Request, { behaviour }: Fleet) => {
  const addresses = `window.fleetSettings = {
  apiUrl: location.origin + '/api',
  authorizationUrl: location.origin,
  mapTiles: '/sample/map',
}
`
  const isPhone = /android|iphone|ipad|mobile/i.test(request.headers.get('user-agent') ?? '')
  const script = addresses + (isPhone && !behaviour.withoutApp ? await readFile(phoneShell, 'utf8') : '')
  return new Response(script, { headers: { 'content-type': 'text/javascript' } })
}

/** The same plain square for every place, so that maps need no other server. */
const mapTile = () =>
  new Response(
    '<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"><path fill="#eef1f3" stroke="#c3ccd3" d="M0 0h256v256H0z"/></svg>',
    { headers: { 'content-type': 'image/svg+xml' } },
  )

/** Answers as a test has asked for, if it has. */
const misbehave = async ({ behaviour }: Fleet, path: string) => {
  const wanted = path.toLowerCase().replace(/^\/(api\/)?/, '')
  const askedOf = <Wish>(wishes: Record<string, Wish> = {}) =>
    Object.entries(wishes).find(([start]) => wanted.startsWith(start.toLowerCase()))?.[1]

  const delay = askedOf(behaviour.slow) ?? behaviour.delay
  if (delay) await setTimeout(delay)
  const fault = askedOf(behaviour.fail)
  if (!fault) return undefined
  if (fault === 'html') return page('<!doctype html><p>Please sign in to this network.</p>')
  if (fault === 'unhealthy') return json({ healthy: false })
  if (fault === 'silent') return new Promise<never>(() => {})
  throw new Refusal(fault, 'The service is out of order.')
}

/** Each service tells everybody whether it is well. */
const isHealthCheck = ({ method }: Request, path: string) => method === 'GET' && /^\/api\/[^/]+\/health$/i.test(path)

/** One fleet for each host name, so that tests can run side by side. */
export const createService = ({ kinds, cards, actions, fill, fillLast } = rooms) => {
  const openFleet = (name: string) => {
    const fleet = createFleet(name, kinds, cards)
    fill(fleet.records, cards)
    fillLast(fleet.records, cards)
    return fleet
  }

  const fleets = new Map<string, Fleet>()
  const fleetOf = (url: URL) => {
    const name = fleetName(url.host)
    const fleet = fleets.get(name) ?? openFleet(name)
    fleets.set(name, fleet)
    return fleet
  }

  const answerPath = async (request: Request, url: URL) => {
    const { pathname } = url
    if (pathname === '/sample/documentation') return documentation(kinds)
    if (pathname === '/sample/map') return mapTile()
    const fleet = fleetOf(url)
    if (pathname === '/sample/file') return answerFile(url, fleet)
    if (pathname === '/sample/behaviour') {
      fleet.behaviour = await request.json()
      return json({})
    }
    const misbehaviour = await misbehave(fleet, pathname)
    if (misbehaviour) return misbehaviour
    if (isHealthCheck(request, pathname)) return json({ healthy: true })
    return pathname.startsWith('/api/') ? answerApi(request, fleet, actions) : answerConnect(request, fleet)
  }

  return async (request: Request) => {
    const url = new URL(request.url)
    if (url.pathname === '/settings.js') return settings(request, fleetOf(url))
    const response = await answerPath(request, url).catch(failure)
    // Pages of another localhost name may read all this. The phone stand-in also brings the session's cookie.
    response.headers.set('access-control-allow-credentials', 'true')
    response.headers.set('access-control-expose-headers', 'vantrel-total-count, content-disposition')
    return response
  }
}
