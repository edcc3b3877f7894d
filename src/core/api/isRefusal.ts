import { isRecord } from '../values'

/** The service has understood a request, and won't do what it asks for. After any other failure it may be doing it. */
export const isRefusal = (failure: unknown) => isRecord(failure) && failure.status >= 400 && failure.status < 500

/** Somebody has deleted what was asked for, or it never was. */
export const isGone = (failure: unknown) => isRecord(failure) && failure.status === 404

/** For a deletion: what somebody else has deleted meanwhile is gone as well. */
export async function unlessGone(deletion: Promise<unknown>) {
  try {
    await deletion
  } catch (failure) {
    if (!isGone(failure)) throw failure
  }
}

/** The person hasn't the right to what was asked for. */
export const isForbidden = (failure: unknown) => isRecord(failure) && failure.status === 403
