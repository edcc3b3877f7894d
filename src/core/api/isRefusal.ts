import { isRecord } from '../values'

/** The service has understood a request, and won't do what it asks for. After any other failure it may be doing it. */
export const isRefusal = (failure: unknown) => isRecord(failure) && failure.status >= 400 && failure.status < 500
