import { ref, watch } from 'vue'
import { NamedFailure } from '../core/messages'
import type { DataRecord } from '../core/types'
import { useAnswer } from '../core/useAnswer'
import { createEditedRecord } from '../screens/saving/editedRecord'
import { choicesIn, fetchGlSpecs, fieldOf, glSpecSchema, storedGlValues } from './glSpecValues'

/** The GL values of one record, as its form edits them: one for each GL spec of its organizational unit. */
export function useGlSpecValues(item: () => DataRecord, fetchEntityName: () => Promise<string>) {
  const { answer: form, failed, load: readForm } = useAnswer(read)
  const isSaving = ref(false)

  async function read() {
    const entityName = await fetchEntityName()
    const values = storedGlValues(entityName, item())
    const [specs, valueOf] = await Promise.all([fetchGlSpecs(entityName, item()), values.fetch()])
    return { specs, schema: glSpecSchema(entityName, specs), values, stored: choicesIn(specs, valueOf) }
  }

  const chosen = ref<DataRecord>({})
  const { show, showNewer, undo, changes, catchUp } = createEditedRecord(chosen, () => form.value?.schema)
  watch(form, (read) => read && show(read.stored), { flush: 'sync' })

  let running: Promise<void> | undefined

  async function load() {
    // What is on its way would not be among what is read.
    await running?.catch(() => {})
    await readForm()
  }

  function changedSpecs() {
    const changed = changes()
    return form.value?.specs.filter((spec) => fieldOf(spec) in changed) ?? []
  }

  async function store() {
    if (!form.value || changedSpecs().length === 0) return
    const { specs, values } = form.value
    // A save before this one may have got further than anybody has heard.
    const valueOf = await values.fetch()
    await catchUp(async () => choicesIn(specs, valueOf))
    const answers = await Promise.allSettled(
      changedSpecs().map(async (spec) => {
        const choice = chosen.value[fieldOf(spec)]
        await values.store(valueOf(spec), choice)
        showNewer({ [fieldOf(spec)]: choice })
      }),
    )
    const refused = answers.find((answer) => answer.status === 'rejected')
    if (refused) throw refused.reason
  }

  /** What could not be stored stays chosen for the next try. */
  function handleSaveClick() {
    isSaving.value = true
    running ??= store()
      .catch((failure) => {
        throw new NamedFailure('The GL values could not be saved:', failure)
      })
      .finally(() => {
        running = undefined
        isSaving.value = false
      })
    return running
  }

  return { form, chosen, failed, isSaving, load, handleSaveClick, undo, hasChanges: () => changedSpecs().length > 0 }
}
