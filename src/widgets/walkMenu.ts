/** The arrow keys lead from one entry of an open menu to the next. */
export function walkMenu({ currentTarget }: KeyboardEvent, by: 1 | -1) {
  if (!(currentTarget instanceof Element)) return
  const entries = [...currentTarget.querySelectorAll<HTMLElement>('[role=menuitem]')]
  entries[entries.findIndex((entry) => entry === document.activeElement) + by]?.focus()
}
