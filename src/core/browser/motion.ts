/** People can ask their system for less motion. The page's styles heed that by themselves. */
export const isMotionReduced = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** How long something takes that moves whatever the styles say, in milliseconds. */
export const motionDuration = () => (isMotionReduced() ? 0 : 300)

export const glideTo = (element?: Element | null) =>
  element?.scrollIntoView({ behavior: isMotionReduced() ? 'auto' : 'smooth' })
