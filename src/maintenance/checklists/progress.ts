import { dateTime } from '../../core/filters'

/** How far people have come with a checklist, or with one of its steps. */
export interface Progress {
  startDateTime: Date | null
  isCompleted: boolean
  completedDateTime: Date | null
}

export const begun = () => ({ startDateTime: new Date() })
export const completed = () => ({ isCompleted: true, completedDateTime: new Date() })

export function progressState({ isCompleted, startDateTime }: Progress) {
  if (isCompleted) return 'Completed'
  return startDateTime ? 'In Progress' : 'Not Started'
}

export function progressText(progress: Progress) {
  const state = progressState(progress)
  if (state === 'Completed') return `Completed on ${dateTime(progress.completedDateTime)}`
  return state === 'In Progress' ? `In Progress: started ${dateTime(progress.startDateTime)}` : state
}
