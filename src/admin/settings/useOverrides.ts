/*
 * Shows the overrides of one owner as fields of a record and stores a field as soon as it changes.
 * Loading fills the record from the settings store; a watcher for each key then passes changes to
 * the writing, which ends by showing what is stored. Those assignments set off the watchers too,
 * and stop where the field already equals the stored value.
 */
import { computed, reactive, ref, watch } from 'vue'
import { inTime } from '../../core/inTime'
import { NamedFailure, messages } from '../../core/messages'
import { useSettings } from '../../core/stores/settings'
import type { DataRecord } from '../../core/types'
import { useAnswer } from '../../core/useAnswer'
import type { Override } from './overrides'
import { scopedSettings } from './scopedSettings'

/** What one site or organizational unit has in place of the company's settings. Each choice is stored at once. */
export function useOverrides(
  scope: 'Site' | 'Organizational Unit',
  owner: number,
  overrides: Record<string, Override>,
) {
  const own = scopedSettings(scope, owner)
  const company = scopedSettings('Customer')
  const shown = (key: string) => overrides[key].read(own.find(key)?.value, company.find(key)?.value)

  const item = ref<DataRecord>({})
  const writing = reactive(new Set<string>())
  function showStored() {
    // A key that is being written is left alone, or the choice under way would be overwritten by
    // the old value.
    for (const key in overrides) if (!writing.has(key)) item.value[key] = shown(key)
  }
  const { answer, failed, load } = useAnswer(async () => {
    await useSettings().fetchSettings()
    showStored()
    return item.value
  })
  void load()

  async function write(key: string) {
    // While a key is being written, a further choice needs no second run: the loop below compares
    // the field again after each request.
    if (writing.has(key) || item.value[key] === shown(key)) return
    writing.add(key)
    try {
      let sent
      do {
        sent = item.value[key]
        const text = overrides[key].write(sent)
        // Somebody else may have made or deleted the setting meanwhile.
        await inTime(useSettings().fetchSettings())
        // No text means inheriting, so the setting is removed instead of being stored empty.
        await (text === undefined ? own.remove(key) : own.store(key, text))
        // Somebody who chooses again meanwhile means the last choice.
      } while (item.value[key] !== sent)
    } catch (failure) {
      messages.showErrorMessage(new NamedFailure(overrides[key].title ?? key, failure))
    } finally {
      // This must come before showing the stored values, which would otherwise skip the key and
      // leave a refused choice on the screen.
      writing.delete(key)
      showStored()
    }
  }
  for (const key in overrides) {
    watch(
      () => item.value[key],
      () => void write(key),
    )
  }

  return { answer, failed, load, isWriting: computed(() => writing.size > 0) }
}
