import { toBase64Url } from '../browser/base64'
import { CookieStorage } from '../browser/storage'

interface SignInRequest {
  state: string
  verifier?: string
}

const KEY = 'signInRequests'
/** Login pages may be open in several tabs, and each waits for an answer of its own. */
const MOST = 5

const randomText = () => toBase64Url(crypto.getRandomValues(new Uint8Array(32)))

function open(): SignInRequest[] {
  const requests = CookieStorage.getJSON(KEY)
  return Array.isArray(requests) ? requests : []
}

/** Ties the answer of the authorization server to the page that asked, so that no link can sign a person in. */
export const signInRequest = {
  /**
   * Starts a request and gives its parts of the authorization page's query. Takes a moment: a window that opens too
   * long after the press is blocked, so have them ready before.
   */
  async create(): Promise<string[]> {
    const request: SignInRequest = { state: randomText() }
    const query = [`state=${request.state}`]

    // Missing on plain http outside localhost.
    if (crypto.subtle) {
      request.verifier = randomText()
      const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(request.verifier))
      query.push(`code_challenge=${toBase64Url(new Uint8Array(digest))}`, 'code_challenge_method=S256')
    }
    CookieStorage.set(KEY, [request, ...open()].slice(0, MOST), {})
    return query
  },

  /** The request that an answer belongs to, handed out once; nothing when nobody here asked for it. */
  take(state: string | undefined): SignInRequest | undefined {
    const requests = open()
    const request = requests.find((request) => request.state === state)
    if (request)
      CookieStorage.set(
        KEY,
        requests.filter((other) => other !== request),
        {},
      )
    return request
  },
}
