import { matCheck, matHourglassTop, matPlayArrow } from '@quasar/extras/material-icons'

/** How each state looks, on colors that a white sign can be seen on. */
export const progressSigns = {
  'Not Started': { icon: matPlayArrow, color: 'primary' },
  'In Progress': { icon: matHourglassTop, color: 'warning' },
  Completed: { icon: matCheck, color: 'positive' },
}
