const names = new Intl.DateTimeFormat('en-US', { month: 'long' })

/** The months by their numbers, to choose from. */
export const months = Array.from({ length: 12 }, (_, index) => ({
  label: names.format(new Date(2024, index)),
  value: index + 1,
}))
