/*
 * Acts as the authorization server of a fleet. The authorize endpoint gives out a signed code and
 * a session cookie, the token endpoint exchanges the code or a refresh token for new tokens, and
 * caller reads the access token of an API request. What a token is for, and whose it is, stands in
 * its signed claims. The calls share fleet.revoked, the ids of tokens that no longer count; accept
 * looks there each time.
 */
import { createHash } from 'node:crypto'
import { type Fleet, fleetName } from './fleet.ts'
import { json, page, Refusal } from './http.ts'
import { signInPage, signOutPage } from './signInPage.ts'
import { type Claims, sign, verify } from './tokens.ts'

const phoneAddress = 'https://app.vantrel.example'
const aMinute = 60
const anHour = 60 * aMinute
/**
 * Lifetimes are in seconds: an hour is 3600, this month of thirty days 2,592,000.
 */
const aMonth = 30 * 24 * anHour

const isOwnAddress = (address: string, fleet: Fleet) => {
  // The URL constructor throws on text that is no address. This way a missing redirect_uri, read
  // as empty text, is refused like any strange one.
  if (!URL.canParse(address)) return false
  const { protocol, hostname, origin } = new URL(address)
  if (origin === phoneAddress) return true
  // The pattern takes localhost and the names below it: "app.localhost" matches, "mylocalhost"
  // does not.
  return /^https?:$/.test(protocol) && (/(^|\.)localhost$/.test(hostname) || fleetName(hostname) === fleet.name)
}

/** The query goes to the very end: a redirect address may hold the client's own route behind "#". */
const withQuery = (address: string, query: Record<string, string | null>) => {
  const given = Object.entries(query).filter((entry): entry is [string, string] => entry[1] !== null)
  const text = given.map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join('&')
  // "/#/home" with the code abc becomes "/#/home?code=abc"; where a question mark is there
  // already, "&code=abc" is added.
  return text ? `${address}${address.includes('?') ? '&' : '?'}${text}` : address
}

/** Whoever draws the pages itself can't see where a redirect leads, and asks for JSON. */
const redirect = (request: Request, location: string) =>
  request.headers.get('accept')?.startsWith('application/json')
    ? json({ location })
    : new Response(null, { status: 302, headers: { location } })

/** The claims of a text that is good for this use here and has not been revoked. */
const accept = (token: string, use: Claims['use'], fleet: Fleet) => {
  const claims = verify(token)
  // The use has to match too, or a refresh token would pass as an access token.
  return claims?.use === use && claims.fleet === fleet.name && !fleet.revoked.has(claims.jti) ? claims : undefined
}

const cookieName = 'sampleSession'

const rememberedPerson = (request: Request, fleet: Fleet) => {
  const cookie = request.headers.get('cookie')?.match(new RegExp(`${cookieName}=([^;]+)`))?.[1]
  return cookie && accept(cookie, 'session', fleet)?.username
}

const remember = (request: Request, response: Response, session: string) => {
  // A page of another localhost name gets its cookies back only with these attributes.
  const attributes = request.headers.has('origin') ? 'SameSite=None; Secure' : 'SameSite=Lax'
  // An empty session takes the cookie away, as Max-Age=0 ends it at once.
  const end = session ? '' : '; Max-Age=0'
  response.headers.set('set-cookie', `${cookieName}=${session}; Path=/connect; HttpOnly; ${attributes}${end}`)
  return response
}

const authorize = (request: Request, fleet: Fleet) => {
  const { searchParams } = new URL(request.url)
  const redirectUri = searchParams.get('redirect_uri') ?? ''
  const state = searchParams.get('state')
  // Has to come before the address is used: both the code and the cancelled answer are sent there.
  if (!isOwnAddress(redirectUri, fleet)) throw new Refusal(400, 'Signing in would lead to a strange address.')

  // With prompt=login the cookie is passed over, so the sign-in page comes up unless the query
  // names a person.
  const known = searchParams.get('prompt') === 'login' ? undefined : rememberedPerson(request, fleet)
  const username = searchParams.get('person') ?? known
  if (!username || !fleet.account(username)) {
    const cancelled = withQuery(redirectUri, { error: 'access_denied', state })
    return page(signInPage(fleet.people(), searchParams, cancelled))
  }

  const scope = searchParams.get('scope') ?? ''
  const challenge = searchParams.get('code_challenge') ?? undefined
  // The code carries the redirect address and the challenge, which readCode compares later. It
  // lasts 300 seconds.
  const code = sign({ use: 'code', username, fleet: fleet.name, redirectUri, scope, challenge }, 5 * aMinute)
  const session = sign({ use: 'session', username, fleet: fleet.name }, aMonth)
  return remember(request, redirect(request, withQuery(redirectUri, { code, scope, state })), session)
}

const readCode = (form: URLSearchParams, fleet: Fleet) => {
  const claims = accept(form.get('code') ?? '', 'code', fleet)
  if (!claims || claims.redirectUri !== form.get('redirect_uri')) return undefined
  const proof = createHash('sha256')
    .update(form.get('code_verifier') ?? '')
    .digest('base64url')
  // A client that sent a challenge has to show the text it was hashed from; without a challenge,
  // the proof is not looked at.
  return !claims.challenge || claims.challenge === proof ? claims : undefined
}

const token = async (request: Request, fleet: Fleet) => {
  const form = new URLSearchParams(await request.text())
  const refreshToken = form.get('refresh_token')
  const claims = refreshToken ? accept(refreshToken, 'refresh', fleet) : readCode(form, fleet)
  if (!claims || !fleet.account(claims.username)) throw new Refusal(400, 'This sign-in is no longer valid.')
  // Stands before the code is revoked, so a sign-in refused here does not use it up.
  if (fleet.behaviour.refuseSignIn) throw new Refusal(400, 'Your account is locked.')

  const { username } = claims
  // A code is good for one sign-in.
  if (claims.use === 'code') fleet.revoked.add(claims.jti)
  // A lifetime of 0 is kept, as only null and undefined fall back to the hour.
  const lifetime = fleet.behaviour.tokenLifetime ?? anHour
  const issue = (use: 'access' | 'refresh' | 'id', seconds: number) =>
    sign({ use, username, fleet: fleet.name }, seconds)
  return json({
    access_token: issue('access', lifetime),
    refresh_token: issue('refresh', aMonth),
    id_token: issue('id', lifetime),
    expires_in: lifetime,
    token_type: 'Bearer',
  })
}

const revoke = async (request: Request, fleet: Fleet) => {
  // A token is revoked whatever its use, so accept is not asked here. One that does not verify
  // gets the same empty answer.
  const claims = verify(new URLSearchParams(await request.text()).get('token') ?? '')
  if (claims) fleet.revoked.add(claims.jti)
  return json({})
}

/** Any page could lead here, so the person is asked first. */
const endSession = (request: Request, fleet: Fleet) => {
  const { searchParams } = new URL(request.url)
  if (!searchParams.has('confirmed')) return page(signOutPage(searchParams))

  const next = searchParams.get('post_logout_redirect_uri') ?? ''
  const isSentBack = !fleet.behaviour.keepsSignedOut && isOwnAddress(next, fleet)
  const answer = isSentBack ? redirect(request, next) : page('<p>You are signed out.</p>')
  // With "false" the person goes on and stays signed in; any other value clears the session
  // cookie.
  return searchParams.get('confirmed') === 'false' ? answer : remember(request, answer, '')
}

const endpoints: Record<string, (request: Request, fleet: Fleet) => Response | Promise<Response>> = {
  'GET authorize': authorize,
  'POST token': token,
  'POST revocation': revoke,
  'GET endsession': endSession,
}

export const answerConnect = async (request: Request, fleet: Fleet) => {
  const name = new URL(request.url).pathname.replace('/connect/', '').toLowerCase()
  const endpoint = endpoints[`${request.method} ${name}`]
  if (!endpoint) throw new Refusal(404, 'The authorization server has no such page.')
  const answer = await endpoint(request, fleet)
  if (fleet.behaviour.isolatesSignIn) answer.headers.set('cross-origin-opener-policy', 'same-origin')
  return answer
}

/** Who is calling: the user name of a good bearer token. */
export const caller = (request: Request, fleet: Fleet) => {
  const bearer = request.headers.get('authorization')?.match(/^Bearer (.+)$/i)?.[1] ?? ''
  // Only an access token will do: a code or a session, refresh or id token gets a 401.
  const claims = accept(bearer, 'access', fleet)
  if (!claims) throw new Refusal(401, 'Please sign in.')
  return claims.username
}
