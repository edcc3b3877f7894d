/** The years down to 1900, newest first. */
export function yearOptions(newest: number) {
  return Array.from({ length: newest - 1899 }, (_, index) => ({ label: String(newest - index), value: newest - index }))
}
