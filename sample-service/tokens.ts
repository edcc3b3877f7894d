import { createHmac, randomUUID, timingSafeEqual } from 'node:crypto'

/** The sample people have no passwords, so this key protects nothing. It is fixed: a restart signs nobody out. */
const key = 'sample-service'

export interface Claims {
  /** What the token is good for, and nothing else. */
  use: 'access' | 'refresh' | 'id' | 'code' | 'session' | 'file'
  username: string
  /** The fleet it was made for. */
  fleet: string
  /** Tells this text from every other. */
  jti: string
  redirectUri?: string
  scope?: string
  challenge?: string
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url')
const signature = (text: string) => createHmac('sha256', key).update(text).digest()

/** A JSON Web Token. Everything it needs to be checked stands in it, so the service keeps no list of them. */
export const sign = (claims: Omit<Claims, 'jti'>, seconds: number) => {
  const now = Math.floor(Date.now() / 1000)
  const payload = { ...claims, jti: randomUUID(), nbf: now, exp: now + seconds }
  const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(payload)}`
  return `${text}.${signature(text).toString('base64url')}`
}

/** The claims of a text that this service has signed and that has not expired, else nothing. */
export const verify = (token: string): Claims | undefined => {
  const [header, payload, given] = token.split('.')
  if (!header || !payload || !given) return undefined
  const wanted = signature(`${header}.${payload}`)
  const actual = Buffer.from(given, 'base64url')
  if (actual.length !== wanted.length || !timingSafeEqual(actual, wanted)) return undefined

  const claims: Claims & { exp: number } = JSON.parse(Buffer.from(payload, 'base64url').toString())
  return claims.exp > Date.now() / 1000 ? claims : undefined
}
