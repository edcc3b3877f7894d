/**
 * Runs the function once after a wait, with the arguments of the call that began it; calls during the wait are
 * dropped. So it is not for saving or searching, where the last call counts.
 */
export function debounce<Arguments extends unknown[]>(run: (...values: Arguments) => void, wait: number) {
  let isWaiting = false
  return (...values: Arguments) => {
    if (isWaiting) return
    isWaiting = true
    setTimeout(() => {
      isWaiting = false
      run(...values)
    }, wait)
  }
}
