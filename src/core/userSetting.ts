import { shallowRef } from 'vue'
import { constants } from './constants'
import { useSettings } from './stores/settings'
import { useUser } from './stores/user'

/**
 * One JSON value that the signed-in person keeps as a setting of their own, so that it follows them from device to
 * device. With a delay, only the last of several quick changes is written. A failed write is logged: the value stays
 * in use until the next sign-in.
 */
export function userSetting<Value>(key: string, delay = 0) {
  const settings = useSettings()
  const user = useUser()
  let writes = Promise.resolve()
  /** Runs while a change waits to be written. */
  const timer = shallowRef<ReturnType<typeof setTimeout>>()
  let waiting: (() => Promise<void>) | undefined

  /** Nothing without a setting, or with one that holds no readable value. */
  function load(): Value | undefined {
    const text = settings.usersetting({ key, personId: user.data?.personId })?.value
    try {
      return text ? (JSON.parse(text) ?? undefined) : undefined
    } catch (error) {
      console.error(`Unable to read the setting ${key}`, error)
    }
  }

  /** Makes the setting for a person who has none yet, and answers whether there is one now. */
  async function create(value: Value | null) {
    const personId = user.data?.personId
    const setting = {
      id: 0,
      referencedEntityId: personId,
      settingTypeId: constants.Settings.SettingTypes.USER,
      key,
      value: value && JSON.stringify(value),
    }
    await inOrder(async () => {
      if (!settings.usersetting({ key, personId })) await settings.createSetting(setting)
    })
    return Boolean(settings.usersetting({ key, personId }))
  }

  function save(value: Value) {
    const personId = user.data?.personId
    const text = JSON.stringify(value)
    waiting = async () => {
      const setting = settings.usersetting({ key, personId })
      if (setting && setting.value !== text) await settings.updateSetting({ ...setting, value: text })
    }
    clearTimeout(timer.value)
    timer.value = setTimeout(() => void flush(), delay)
  }

  /** Writes at once what is still waiting, and resolves when all is written. */
  function flush() {
    clearTimeout(timer.value)
    timer.value = undefined
    const write = waiting
    waiting = undefined
    return write ? inOrder(write) : writes
  }

  // One write at a time: an older value must not land after a newer one, nor a change before its setting exists.
  function inOrder(write: () => Promise<void>) {
    writes = writes.then(write).catch((error) => console.error(`Unable to store the setting ${key}`, error))
    return writes
  }

  return { timer, load, create, save, flush }
}
