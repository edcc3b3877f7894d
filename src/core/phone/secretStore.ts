import { isPhoneShell } from './shell'

interface Secrets {
  get(key: string): Promise<string | null>
  set(key: string, text: string): Promise<void>
  remove(key: string): Promise<void>
}

async function shellSecrets(): Promise<Secrets> {
  const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  return {
    get: (key) => SecureStorage.getItem(key),
    set: (key, text) => SecureStorage.setItem(key, text),
    remove: (key) => SecureStorage.removeItem(key),
  }
}

/** Texts under a key that the browser uses but never hands out, so that a copy of the files is worth nothing. */
async function browserSecrets(): Promise<Secrets> {
  const database = await new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('secrets')
    request.onupgradeneeded = () => request.result.createObjectStore('secrets')
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
  // The browser closes the database when the person clears the site's data, and at times for reasons of its own.
  database.onclose = () => (opened = undefined)

  const run = <T>(mode: IDBTransactionMode, step: (store: IDBObjectStore) => IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
      const transaction = database.transaction('secrets', mode)
      const request = step(transaction.objectStore('secrets'))
      transaction.oncomplete = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
    })

  // Under a number, no text can take the key's place. Of two pages that start together, the first one's key holds.
  const keyPlace = 0
  const readKey = () => run<CryptoKey | undefined>('readonly', (store) => store.get(keyPlace))
  let key = await readKey()
  if (!key) {
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
    key = await run('readwrite', (store) => store.add(made, keyPlace)).then(() => made, readKey)
  }
  if (!key) throw new Error('The browser keeps no key.')
  const secretKey = key

  return {
    async get(name) {
      const kept = await run<{ iv: BufferSource; data: BufferSource } | undefined>('readonly', (store) =>
        store.get(name),
      )
      if (!kept) return null
      return new TextDecoder().decode(
        await crypto.subtle.decrypt({ name: 'AES-GCM', iv: kept.iv }, secretKey, kept.data),
      )
    },
    async set(name, text) {
      const iv = crypto.getRandomValues(new Uint8Array(12))
      const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, secretKey, new TextEncoder().encode(text))
      await run('readwrite', (store) => store.put({ iv, data }, name))
    },
    remove: (name) => run('readwrite', (store) => store.delete(name)),
  }
}

function passingSecrets(): Secrets {
  const texts = new Map<string, string>()
  return {
    get: async (key) => texts.get(key) ?? null,
    set: async (key, text) => void texts.set(key, text),
    remove: async (key) => void texts.delete(key),
  }
}

let opened: Promise<Secrets> | undefined
let lastStep: Promise<unknown> = Promise.resolve()

function open() {
  return (opened ??= isPhoneShell()
    ? shellSecrets()
    : browserSecrets().catch((error) => {
        console.warn('No protected storage here: secrets last until the page is closed.', error)
        return passingSecrets()
      }))
}

/** One step after the other, in the order in which they were asked for, whatever became of those before. */
function inOrder<T>(step: (secrets: Secrets) => Promise<T>) {
  const result = lastStep.then(open).then(step)
  lastStep = result.catch(() => {})
  return result
}

/** Keeps secrets over restarts, as well protected as the device allows. */
export const SecretStore: Secrets = {
  /** A text that can't be read any more, say after the app was restored on another phone, counts as absent. */
  get: (key) =>
    inOrder((secrets) => secrets.get(key)).catch((error) => {
      console.warn(`The stored ${key} can't be read.`, error)
      return null
    }),
  set: (key, text) => inOrder((secrets) => secrets.set(key, text)),
  remove: (key) => inOrder((secrets) => secrets.remove(key)),
}
