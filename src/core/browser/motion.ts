/** People can ask their system for less of it. The page's styles heed that by themselves. */
export const isMotionReduced = () => matchMedia('(prefers-reduced-motion: reduce)').matches

export const glideTo = (element?: Element | null) =>
  element?.scrollIntoView({ behavior: isMotionReduced() ? 'auto' : 'smooth' })
