import { ref } from 'vue'
import { NamedFailure } from '../../core/messages'
import type { SchemaProperty } from '../../core/schema'
import { useSettings } from '../../core/stores/settings'
import type { DataRecord } from '../../core/types'
import { scopedSettings } from './scopedSettings'
import { fromText, toText } from './settingValue'

/** What an administrator edits: one record whose fields are the customer's settings, by their keys. */
export function createCustomerSettings(properties: Record<string, SchemaProperty>) {
  const customer = scopedSettings('Customer')
  const item = ref<DataRecord>()
  /** As the settings are stored. */
  const original = ref<DataRecord>({})

  async function read() {
    await useSettings().fetchSettings()
    const stored = Object.entries(properties).flatMap(([key, property]) => {
      const setting = customer.find(key)
      return setting ? [[key, fromText(setting.value, property)]] : []
    })
    original.value = Object.fromEntries(stored)
    item.value = { ...original.value }
    return item.value
  }

  /** Stores what was changed, one after another, and answers what was refused: that keeps nobody from the rest. */
  async function save() {
    const refused: NamedFailure[] = []
    for (const [key, value] of Object.entries(item.value ?? {})) {
      if (toText(value) === toText(original.value[key])) continue
      try {
        await customer.store(key, toText(value))
        original.value = { ...original.value, [key]: value }
      } catch (failure) {
        refused.push(new NamedFailure(properties[key]?.title ?? key, failure))
      }
    }
    return refused
  }

  return { item, original, read, save }
}
