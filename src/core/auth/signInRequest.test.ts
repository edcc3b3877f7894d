/*
 * Checks that an answer finds its request by state among those that `open` has stored, and that
 * taking it removes it from there. The local `create` also opens each request at once and turns
 * its query into an object, so that the tests can compare the challenge sent with the verifier
 * kept.
 */
import { createHash } from 'node:crypto'
import { beforeEach, expect, it, vi } from 'vitest'
import { signInRequest } from './signInRequest'

async function create() {
  const request = await signInRequest.create()
  request.open()
  // Base64url without padding contains no "=", so each part splits into just a name and a value.
  return Object.fromEntries(request.query.map((part) => part.split('=')))
}

beforeEach(() => localStorage.clear())

it('hands the verifier of the challenge out once, to the answer with its state', async () => {
  const [first, second] = [await create(), await create()]
  expect(first.code_challenge_method).toBe('S256')
  expect(signInRequest.take(undefined)).toBeUndefined()

  const verifier = signInRequest.take(first.state)?.verifier ?? ''
  expect(createHash('sha256').update(verifier).digest('base64url')).toBe(first.code_challenge)
  expect(signInRequest.take(first.state)).toBeUndefined()
  expect(signInRequest.take(second.state)).toBeDefined()
})

it('sends the state alone where the browser has no digests', async () => {
  // `getRandomValues` must keep its own `crypto` as `this`. Without `subtle`, neither verifier nor
  // challenge is made.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) })
  const { state, ...rest } = await create()
  expect(rest).toEqual({})
  expect(signInRequest.take(state)).toEqual({ state })
  vi.unstubAllGlobals()
})

it('takes the answer to a page that was left open while others were opened and closed', async () => {
  const waiting = await signInRequest.create()
  // Six are more than the five that are kept. The waiting request is stored only by its own
  // `open`, which puts it in front and pushes the oldest out.
  for (let page = 0; page < 6; page++) await create()
  waiting.open()
  expect(signInRequest.take(waiting.state)).toBeDefined()
})
