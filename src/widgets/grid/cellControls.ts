const controls = 'a, button, input, select, textarea, [contenteditable], [tabindex]'

/** Whether a click is for something in a cell that can be pressed or typed into. A label leads to its field. */
export const isForControl = (target: EventTarget | null) =>
  target instanceof Element && target.closest(`[role=gridcell] :is(${controls}, label)`) !== null

const usable = `:is(${controls}):not(:disabled, [tabindex="-1"])`

/** Gives the focus to the first control in a row. */
export function enterRow(row: Element | null) {
  row?.querySelector<HTMLElement>(`[role=gridcell] ${usable}`)?.focus()
}

/** Gives the focus to the first control in a cell. */
export function enterCell(cell: Element | null) {
  cell?.querySelector<HTMLElement>(usable)?.focus()
}

/** The browser's own field for a date takes the Tab key for each of its parts. In a row it leads on to the next cell. */
export function leaveDate(event: KeyboardEvent) {
  if (!(event.target instanceof Element) || !event.target.matches('[type=date], [type=datetime-local]')) return
  const cell = event.target.closest('[role=gridcell]')
  const beside = event.shiftKey ? cell?.previousElementSibling : cell?.nextElementSibling
  if (!beside?.querySelector(usable)) return
  event.preventDefault()
  enterCell(beside)
}

/** Whether Enter leads on from a field, as it says itself: a phone shows another key for it. */
export const leadsOn = ({ target, isComposing }: KeyboardEvent) =>
  !isComposing && target instanceof Element && target.getAttribute('enterkeyhint') === 'next'

/** Whether Escape leads back to the grid. In a field with an open list it closes the list first. */
export const leavesCell = ({ target, isComposing }: KeyboardEvent) =>
  !isComposing && target instanceof Element && target.closest('[aria-expanded=true]') === null
