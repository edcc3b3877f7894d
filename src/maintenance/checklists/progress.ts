import { dateTime } from '../../core/formats'
import { useDevice } from '../../core/stores/device'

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
  const { startDateTime, completedDateTime } = progress
  if (state === 'Completed') {
    // Where a table has a line for each, the end alone has to do.
    const start = useDevice().isMobile && startDateTime ? `Started ${dateTime(startDateTime)}\n` : ''
    return `${start}Completed on ${dateTime(completedDateTime)}`
  }
  return state === 'In Progress' ? `In Progress: started ${dateTime(startDateTime)}` : state
}
