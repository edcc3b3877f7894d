import { AuthConfig } from './AuthConfig'

/** A sign-in that has ended without a token, in words for the person. Any other failure is one of the server. */
export class SignInFailure extends Error {}

/** What the answer of the authorization server has to match. */
interface OpenRequest {
  state: string
  verifier?: string
}

/** How long people wait without a word, in milliseconds. */
const PATIENCE = 10_000
/** Where this tab keeps its request until the answer is there. */
const KEY = 'healthSignIn'

const toBase64Url = (bytes: Uint8Array) =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')
const randomText = () => toBase64Url(crypto.getRandomValues(new Uint8Array(32)))

/** The server's answer to a code, even if it refuses it. */
async function exchange(code: string, proof = {}) {
  const answer = await fetch(`${AuthConfig.getAuthUrl()}/connect/token`, {
    method: 'POST',
    headers: { accept: 'application/json' },
    body: new URLSearchParams({
      grant_type: 'authorization_code',
      client_id: AuthConfig.clientId,
      redirect_uri: AuthConfig.getRedirectUri(),
      code,
      ...proof,
    }),
    signal: AbortSignal.timeout(PATIENCE),
  })
  if (answer.status >= 500) throw new Error(`The authorization server has answered with ${answer.status}.`)
  return answer
}

/** Leads to the authorization server, which sends the person back with its answer. Its query may hold more. */
export async function askForCode(...more: string[]): Promise<never> {
  // Once this page is left, it can't say that the server is down. An empty code is refused, but answered.
  await exchange('')

  const request: OpenRequest = { state: randomText() }
  const query = [...AuthConfig.getAuthQuery(), `state=${request.state}`, ...more]
  // Missing on plain http outside localhost.
  if (crypto.subtle) {
    request.verifier = randomText()
    const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(request.verifier))
    query.push(`code_challenge=${toBase64Url(new Uint8Array(digest))}`, 'code_challenge_method=S256')
  }
  sessionStorage.setItem(KEY, JSON.stringify(request))
  location.assign(`${AuthConfig.getAuthUrl()}/connect/authorize?${query.join('&')}`)

  await new Promise((resolve) => setTimeout(resolve, PATIENCE))
  window.stop()
  throw new Error('The authorization server does not show its page.')
}

/**
 * The token for the services. Whoever has not been to the authorization server is led there; whoever comes back without
 * a token is not, or the two pages might send them to each other for ever.
 */
export async function signIn(): Promise<string> {
  const answer = new URLSearchParams(location.search)
  const request: OpenRequest | null = JSON.parse(sessionStorage.getItem(KEY) ?? 'null')
  sessionStorage.removeItem(KEY)
  // A reload must not try a used code again.
  history.replaceState(null, '', location.href.split('?')[0])

  const [code, error] = [answer.get('code'), answer.get('error')]
  if (!code && !error && !request) return askForCode()
  if (error && error !== 'access_denied') throw new SignInFailure('The sign-in was refused.')
  if (!code) throw new SignInFailure('Sign in was cancelled.')
  if (answer.get('state') !== request?.state) throw new SignInFailure('This sign-in was not started here.')

  const given = await exchange(code, request?.verifier && { code_verifier: request.verifier })
  if (!given.ok) throw new SignInFailure('The sign-in was refused.')
  const { access_token } = await given.json()
  if (!access_token) throw new Error('The authorization server has sent no token.')
  return access_token
}
