const controls = 'a, button, input, select, textarea, [contenteditable], [tabindex]'

/** Whether a click is for something in a cell that can be pressed or typed into. A label leads to its field. */
export const isForControl = (target: EventTarget | null) =>
  target instanceof Element && target.closest(`[role=gridcell] :is(${controls}, label)`) !== null

/** Gives the focus to the first of them in a row. */
export function enterRow(row: Element | null) {
  row?.querySelector<HTMLElement>(`[role=gridcell] :is(${controls}):not(:disabled, [tabindex="-1"])`)?.focus()
}

/** Whether Escape leads back to the grid. In a field with an open list it closes the list first. */
export const leavesCell = ({ target, isComposing }: KeyboardEvent) =>
  !isComposing && target instanceof Element && target.closest('[aria-expanded=true]') === null
