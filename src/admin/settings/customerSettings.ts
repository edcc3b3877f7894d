import { ref } from 'vue'
import { NamedFailure } from '../../core/messages'
import type { SchemaProperty } from '../../core/schema'
import { useSettings } from '../../core/stores/settings'
import type { DataRecord } from '../../core/types'
import { createEditedRecord } from '../../screens/saving/editedRecord'
import { scopedSettings } from './scopedSettings'
import { fromText, toText } from './settingValue'

/** What an administrator edits: one record whose fields are the customer's settings, by their keys. */
export function createCustomerSettings(properties: Record<string, SchemaProperty>) {
  const customer = scopedSettings('Customer')
  const item = ref<DataRecord>()
  /** As the settings are stored. */
  const original = ref<DataRecord>({})
  const { show, showNewer, changes, catchUp } = createEditedRecord(item, () => ({ name: 'settings', properties }))

  async function readStored() {
    await useSettings().fetchSettings()
    const stored = Object.entries(properties).flatMap(([key, property]) => {
      const setting = customer.find(key)
      return setting ? [[key, fromText(setting.value, property)]] : []
    })
    original.value = Object.fromEntries(stored)
    return original.value
  }

  async function read() {
    show(await readStored())
    return true
  }

  /** Stores what was changed, one after another, and answers what was refused: that keeps nobody from the rest. */
  async function save() {
    await catchUp(readStored)
    const refused: NamedFailure[] = []
    for (const [key, value] of Object.entries(changes())) {
      if (toText(value) === toText(original.value[key])) continue
      try {
        await customer.store(key, toText(value))
        original.value = { ...original.value, [key]: value }
      } catch (failure) {
        refused.push(new NamedFailure(properties[key]?.title ?? key, failure))
      }
    }
    showNewer(original.value)
    return refused
  }

  return { item, original, read, save }
}
