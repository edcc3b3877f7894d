/** A value that holds while something runs, up to its first wait: whatever that asks for at once goes by it. */
export function createMoment<Value>(value: Value) {
  return {
    now: () => value,
    during<Result>(other: Value, run: () => Result) {
      const before = value
      value = other
      try {
        return run()
      } finally {
        value = before
      }
    },
  }
}
