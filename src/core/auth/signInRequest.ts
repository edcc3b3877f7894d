import { toBase64Url } from '../browser/base64'
import { CookieStorage } from '../browser/storage'

interface OpenRequest {
  state: string
  verifier?: string
}

export interface SignInRequest {
  state: string
  /** Its parts of the authorization page's query. */
  query: string[]
  /** From then on an answer to it is taken. */
  open: () => void
}

const KEY = 'signInRequests'
/** Login pages may be open in several tabs, and each waits for an answer of its own. */
const MOST = 5

const randomText = () => toBase64Url(crypto.getRandomValues(new Uint8Array(32)))

function openRequests(): OpenRequest[] {
  const requests = CookieStorage.getJSON(KEY)
  return Array.isArray(requests) ? requests : []
}

const keep = (requests: OpenRequest[]) => CookieStorage.set(KEY, requests, {})

/** Ties the answer of the authorization server to the page that asked, so that no link can sign a person in. */
export const signInRequest = {
  /** Takes a moment: a window that opens too long after the press is blocked, so have a request ready before. */
  async create(): Promise<SignInRequest> {
    const request: OpenRequest = { state: randomText() }
    const query = [`state=${request.state}`]

    // Browsers offer no digests on plain http outside localhost.
    if (crypto.subtle) {
      request.verifier = randomText()
      const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(request.verifier))
      query.push(`code_challenge=${toBase64Url(new Uint8Array(digest))}`, 'code_challenge_method=S256')
    }
    return { state: request.state, query, open: () => keep([request, ...openRequests()].slice(0, MOST)) }
  },

  /** The request that an answer belongs to, handed out once; nothing when nobody here asked for it. */
  take(state: string | undefined): OpenRequest | undefined {
    const requests = openRequests()
    const request = requests.find((request) => request.state === state)
    if (request) keep(requests.filter((other) => other !== request))
    return request
  },
}
