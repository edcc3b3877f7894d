/**
 * Once the page has been drawn as it is now: for whoever has much to show and does it step by step, and for the focus, which
 * would make the browser work out the whole page before it is finished.
 */
export const drawn = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))

/** Once there is nothing else to do. Safari doesn't say when that is. */
export const idle = () =>
  new Promise<void>((resolve) =>
    'requestIdleCallback' in window ? requestIdleCallback(() => resolve()) : setTimeout(resolve, 50),
  )
