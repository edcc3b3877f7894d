import type { Call } from './call.ts'
import type { Fleet } from './fleet.ts'
import { Refusal } from './http.ts'
import type { Row } from './query.ts'
import { sign, verify } from './tokens.ts'

const someMinutes = 5 * 60

/** Where a plain browser finds the file of a document, which has nobody signed in: the address itself is good for a while. */
export const fileAddress = ({ documentId }: Row, { fleet, account, url }: Call) => {
  const claims = { use: 'file' as const, username: String(account.user.username), fleet: fleet.name }
  return `${url.origin}/sample/file?token=${sign({ ...claims, scope: String(documentId) }, someMinutes)}`
}

export const answerFile = ({ searchParams }: URL, fleet: Fleet) => {
  const claims = verify(searchParams.get('token') ?? '')
  const isGood = claims?.use === 'file' && claims.fleet === fleet.name
  const document = isGood ? fleet.records.find('Document', claims.scope) : undefined
  const [, type, content] = /^data:([^,]*?);base64,(.*)$/s.exec(String(document?.file)) ?? []
  if (!content) throw new Refusal(404, 'This file is no longer here. Please open it again from its record.')
  // A file comes from anybody, and must not act as a page of ours.
  const safety = { 'content-security-policy': 'sandbox', 'x-content-type-options': 'nosniff' }
  return new Response(Buffer.from(content, 'base64'), { headers: { 'content-type': type, ...safety } })
}
