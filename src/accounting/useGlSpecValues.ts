import { reactive, ref } from 'vue'
import { NamedFailure } from '../core/messages'
import type { DataRecord } from '../core/types'
import { useAnswer } from '../core/useAnswer'
import { fetchGlSpecs, fieldOf, glSpecSchema, storedGlValues } from './glSpecValues'

/** The GL values of one record, as its form edits them: one for each GL spec of its organizational unit. */
export function useGlSpecValues(item: () => DataRecord, fetchEntityName: () => Promise<string>) {
  const { answer: form, failed, take } = useAnswer<Awaited<ReturnType<typeof read>>>()
  const isSaving = ref(false)

  async function read() {
    const entityName = await fetchEntityName()
    const values = storedGlValues(entityName, item())
    const [specs, valueOf] = await Promise.all([fetchGlSpecs(entityName, item()), values.fetch()])
    const stored: Record<string, number | null> = Object.fromEntries(
      specs.map((spec) => [fieldOf(spec), valueOf(spec)?.glSpecAllowedValueId ?? null]),
    )
    return { specs, schema: glSpecSchema(specs), values, stored, chosen: reactive({ ...stored }) }
  }

  let running: Promise<void> | undefined

  async function load() {
    // What is on its way would not be among what is read.
    await running?.catch(() => {})
    await take(read())
  }

  function changedSpecs() {
    if (!form.value) return []
    const { specs, stored, chosen } = form.value
    return specs.filter((spec) => (chosen[fieldOf(spec)] || null) !== stored[fieldOf(spec)])
  }

  async function store() {
    const specs = changedSpecs()
    if (!form.value || specs.length === 0) return
    const { values, stored, chosen } = form.value
    // A save before this one may have got further than anybody has heard.
    const valueOf = await values.fetch()
    const answers = await Promise.allSettled(
      specs.map(async (spec) => {
        const choice = chosen[fieldOf(spec)] || null
        await values.store(valueOf(spec), choice)
        stored[fieldOf(spec)] = choice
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

  return { form, failed, isSaving, load, handleSaveClick, hasChanges: () => changedSpecs().length > 0 }
}
