import type { CustomSaveAnswer } from '../../core/plugs'
import type { CustomSave } from '../../core/views'
import { FAULTY } from '../saving/useOwnSave'

type Stage = 'preSave' | 'processSave' | 'postSave'

/** Which stage an answer of the specification view ends, and which one follows it. */
const answers = {
  'pre-save-completed': { stage: 'preSave', next: 'processSave' },
  'pre-save-cancelled': { stage: 'preSave' },
  'pre-save-failed': { stage: 'preSave' },
  'process-save-completed': { stage: 'processSave', next: 'postSave' },
  'process-save-failed': { stage: 'processSave' },
  'post-save-completed': { stage: 'postSave' },
  'post-save-failed': { stage: 'postSave' },
} as const satisfies Record<CustomSaveAnswer['type'], { stage: Stage; next?: Stage }>

interface SaveHost {
  /** Undefined: the specification view has no part in the save. */
  customSave?: CustomSave
  isValid: () => boolean
  /** Calls that method of the specification view. Throws when there is none. */
  callStep: (method: string) => unknown
  /** Stores the record, and then starts the stage "postSave" itself. */
  processSave: () => Promise<void>
  setBusy: (busy: boolean) => void
  /** The record has faults: says so, and shows them. */
  refuse: (text: string) => void
  showError: (failure: unknown) => void
}

/**
 * A save in up to three stages, each of which the specification view can take over. It answers with one event for each
 * stage; an answer to a stage that isn't running is passed over, so that nothing is stored twice.
 */
export function createStagedSave(host: SaveHost) {
  let running: Stage | undefined
  let hasPostSaveFailed = false
  /** What an answer has begun last: nobody waits for an event. */
  let following: Promise<void> | undefined

  function stop() {
    running = undefined
    host.setBusy(false)
  }

  function isRefused() {
    if (host.isValid()) return false
    stop()
    host.refuse(FAULTY)
    return true
  }

  async function start(stage: Stage) {
    running = stage
    host.setBusy(stage !== 'postSave')
    const method = typeof host.customSave === 'object' ? host.customSave[stage] : undefined
    try {
      if (method) await host.callStep(method)
      else if (stage === 'preSave') await answer({ type: 'pre-save-completed' })
      else if (stage === 'processSave') await host.processSave()
      else running = undefined
    } catch (failure) {
      hasPostSaveFailed = stage === 'postSave'
      stop()
      host.showError(failure)
    }
  }

  async function answer({ type, params }: CustomSaveAnswer) {
    const { stage, next } = { next: undefined, ...answers[type] }
    if (next) {
      if (running === stage && !isRefused()) await (following = start(next))
      return
    }
    if (type === 'post-save-failed') hasPostSaveFailed = true
    if (params?.error) host.showError(params.error)
    if (!running || running === stage) stop()
  }

  return {
    answer,

    /** Resolves with whether the record now has all that belongs to it. */
    async postSave() {
      hasPostSaveFailed = false
      await start('postSave')
      return !hasPostSaveFailed
    },

    /** The person has pressed Save. Resolves once that is over, or waits for an answer of theirs. */
    async begin() {
      if (isRefused()) return
      if (host.customSave === true) await host.callStep('customSave')
      else if (host.customSave) await start('preSave')
      else await host.processSave()
      let last
      while (last !== following) await (last = following)
    },
  }
}
