/*
 * Builds an HTML page from the kinds: for each, its API path in lower case, then its key followed
 * by its declared field names.
 */
import type { Kind } from './definitions/kind.ts'
import { page } from './http.ts'

/** Every resource of the service with its fields. */
export const documentation = (kinds: Kind[]) => {
  const rows = kinds.map(({ area, resource, key, fields }) => {
    const names = [key, ...Object.keys(fields)].join(', ')
    return `<dt><code>/api/${area}/${resource.toLowerCase()}</code></dt><dd>${names}</dd>`
  })
  return page(`<!doctype html><title>Web API</title><h1>Web API</h1><dl>${rows.join('\n')}</dl>`)
}
