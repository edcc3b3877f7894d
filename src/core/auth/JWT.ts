/*
 * Splits a token at its dots and reads header and payload as JSON, once, when an instance is made.
 * The getters then work on the parsed payload, and the static shortcuts parse the token anew with
 * each call.
 */
import { textFromBase64 } from '../browser/base64'
import type { DataValue } from '../types'

/**
 * Claims count seconds and Date counts milliseconds: 1709647629 becomes 1709647629000, which is
 * 2024-03-05T14:07:09Z.
 */
const toDate = (seconds: number) => new Date(seconds * 1000)

/** Reads a token's claims. The signature is the server's business: it is never checked here. */
export class JWT {
  readonly header: DataValue
  readonly payload: DataValue

  constructor(token: string) {
    try {
      const { header, payload } = JWT.parse(token)
      this.header = header
      this.payload = payload
    } catch {
      // Bad Base64, bad JSON and a missing segment all end here, so callers have one error to
      // expect.
      throw new Error('Not a JWT.')
    }
  }

  getExpiration(): number {
    // A token without this claim gives undefined, and the date made from it is invalid.
    return this.payload.exp
  }
  getNotBefore(): number {
    return this.payload.nbf
  }
  getExpirationAsDate() {
    return toDate(this.getExpiration())
  }
  getNotBeforeAsDate() {
    return toDate(this.getNotBefore())
  }

  static parse(token: string): { header: DataValue; payload: DataValue; signature: string } {
    const [header, payload, signature] = token.split('.')
    if (signature === undefined) throw new Error('A segment is missing.')
    return { header: JSON.parse(textFromBase64(header)), payload: JSON.parse(textFromBase64(payload)), signature }
  }

  static getExpiration = (token: string) => new JWT(token).getExpiration()
  static getNotBefore = (token: string) => new JWT(token).getNotBefore()
  static getExpirationAsDate = (token: string) => new JWT(token).getExpirationAsDate()
  static getNotBeforeAsDate = (token: string) => new JWT(token).getNotBeforeAsDate()
}
