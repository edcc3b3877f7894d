/**
 * Names and addresses kept on the device, in the call shape of a cookie store. Secrets belong into the protected
 * storage.
 */
export const CookieStorage = {
  /** Given options, the value is stored as JSON text. The options themselves have no effect: nothing expires. */
  set(key: string, value: unknown, options?: object) {
    localStorage.setItem(key, options ? JSON.stringify(value) : String(value))
  },

  get(key: string) {
    return localStorage.getItem(key)
  },

  remove(key: string) {
    localStorage.removeItem(key)
  },

  getJSON(key: string) {
    const text = localStorage.getItem(key)
    if (text === null) return null
    try {
      return JSON.parse(text)
    } catch (error) {
      console.error(error)
      return text
    }
  },
}
