import { shallowRef } from 'vue'
import { constants } from './constants'
import { useSettings } from './stores/settings'
import { useUser } from './stores/user'

/**
 * A list that the signed-in person keeps, as JSON, in a setting of their own, so that it follows them from device to
 * device. A failed write is logged, whether or not somebody waits for it: the value stays in use until the next sign-in.
 */
export function userSetting<Value extends unknown[]>(key: string, delay = 0) {
  const settings = useSettings()
  const user = useUser()
  let writes = Promise.resolve()
  /** Runs while a change waits to be written. */
  const timer = shallowRef<ReturnType<typeof setTimeout>>()
  let waiting: (() => Promise<void>) | undefined

  /** Nothing without a setting, or with one that holds no readable list. */
  function load(): Value | undefined {
    const text = settings.usersetting({ key, personId: user.data?.personId })?.value
    try {
      const value: Value | undefined = text ? JSON.parse(text) : undefined
      return Array.isArray(value) ? value : undefined
    } catch (error) {
      console.error(`Unable to read the setting ${key}`, error)
    }
  }

  /** Makes the setting for a person who has none yet, and answers whether there is one now. */
  async function create(value: Value | null) {
    const personId = user.data?.personId
    const find = () => settings.usersetting({ key, personId })
    await inOrder(async () => {
      if (!find()) await settings.createSetting(newSetting(value && JSON.stringify(value), personId))
    }).catch(logged)
    return Boolean(find())
  }

  const newSetting = (value: string | null, personId?: number) => ({
    id: 0,
    referencedEntityId: personId,
    settingTypeId: constants.Settings.SettingTypes.USER,
    key,
    value,
  })

  /** Resolves when the value is stored, and rejects when it can't be. */
  const save = (value: Value) => inOrder(writeOf(value))

  /** Leaves time for further changes, of which only the last is written. */
  function saveLater(value: Value) {
    waiting = writeOf(value)
    clearTimeout(timer.value)
    timer.value = setTimeout(() => void flush(), delay)
  }

  function writeOf(value: Value) {
    const personId = user.data?.personId
    const text = JSON.stringify(value)
    return async () => {
      if (user.data?.personId !== personId) throw new Error('The person who changed it has signed out meanwhile.')
      const setting = settings.usersetting({ key, personId })
      // It may not have been possible to make it at the start.
      if (!setting) await settings.createSetting(newSetting(text, personId))
      else if (setting.value !== text) await settings.updateSetting({ ...setting, value: text })
    }
  }

  /** Writes at once what is still waiting, and resolves when nothing is on its way any more. */
  function flush() {
    clearTimeout(timer.value)
    timer.value = undefined
    if (waiting) void inOrder(waiting)
    waiting = undefined
    return writes
  }

  // One write at a time: an older value must not land after a newer one, nor a change before its setting exists.
  function inOrder(write: () => Promise<void>) {
    const written = writes.then(write)
    // Whoever saved may not wait for it; the next write goes ahead in any case.
    writes = written.catch(logged)
    return written
  }

  const logged = (error: unknown) => console.error(`Unable to store the setting ${key}`, error)

  return { timer, load, create, save, saveLater, flush }
}
