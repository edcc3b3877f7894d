/**
 * Draws a side view of each type of asset as SVG text, for use as its picture. A shape holds
 * colors, paths and wheels in a box 120 wide and 80 high, and draw puts them on a common
 * background. The finished drawings keep the type names as keys, and those names become the asset
 * types when the assets are filled.
 */
interface Shape {
  color: string
  body: string
  windows: string
  /** The size of each, by where its middle stands. */
  wheels: Record<number, number>
}

/**
 * A new key here also creates an asset type. Owned assets find their type by exactly this name.
 */
const shapes: Record<string, Shape> = {
  Pickup: {
    color: '#00346c',
    body: 'M6 60V43h44V28h26l14 15 20 4v13z',
    windows: 'M56 33h17l10 10H56z',
    wheels: { 28: 9, 92: 9 },
  },
  Van: {
    color: '#5b6b7a',
    body: 'M8 60V20h66l18 21 18 5v14z',
    windows: 'M64 26h8l13 15H64z',
    wheels: { 28: 9, 92: 9 },
  },
  Bus: {
    color: '#2e7d32',
    body: 'M5 60V18h104l5 24v18z',
    windows: 'M11 24h16v14H11zM31 24h16v14H31zM51 24h16v14H51zM71 24h16v14H71zM91 24h14l4 18H91z',
    wheels: { 28: 8, 92: 8 },
  },
  'Dump Truck': {
    color: '#e08a00',
    body: 'M6 50 2 24h70l-6 26h12V22h22l12 18v18H10v-8z',
    windows: 'M84 27h13l8 13H84z',
    wheels: { 22: 8, 41: 8, 96: 8 },
  },
  'Fire Engine': {
    color: '#c8102e',
    body: 'M5 60V30h2v-8h66v4h6v-4h8v-5h8v5h15l4 20v18z',
    windows: 'M10 36h18v12H10zM32 36h18v12H32zM54 36h14v12H54zM76 28h12v14H76zM92 28h14l3 14H92z',
    wheels: { 28: 9, 92: 9 },
  },
  Excavator: {
    color: '#e0a100',
    body: 'M14 56v-9h8V24h26v8l26-20 8 1 24 29-2 15H92l8-13-22-23-24 22v4h10v9z',
    windows: 'M28 29h15v13H28z',
    wheels: { 24: 9, 56: 9 },
  },
  'Wheel Loader': {
    color: '#e0a100',
    body: 'M8 54V34h24V16h24v18h14l24 14 4-8 14 20H94l-2-6-20-8v8z',
    windows: 'M37 21h14v13H37z',
    wheels: { 24: 12, 64: 12 },
  },
  Mower: {
    color: '#2e7d32',
    body: 'M26 56V40h-4V22h6l3 14h17l10 8 8-18h4l-5 12h17l8 6v14z',
    windows: '',
    wheels: { 36: 11, 84: 7 },
  },
}

const draw = ({ color, body, windows, wheels }: Shape) => {
  // Subtracting the radius lets wheels of any size stand on the same height of 68: a radius of 9
  // puts the middle at 59, one of 12 at 56.
  const circles = Object.entries(wheels).map(
    ([middle, size]) => `<circle cx="${middle}" cy="${68 - size}" r="${size}"/>`,
  )
  // Later shapes cover earlier ones, so the order matters: sky, ground, body, windows, and the
  // wheels last, in front of the body.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 80"><path fill="#dfe8f0" d="M0 0h120v80H0z"/>
<path fill="#9aa7b2" d="M0 66h120v14H0z"/><path fill="${color}" d="${body}"/><path fill="#eef6fc" d="${windows}"/>
<g fill="#26323d">${circles.join('')}</g></svg>`
}

/** Each type of asset from the side. */
export const drawings = Object.fromEntries(Object.entries(shapes).map(([type, shape]) => [type, draw(shape)]))
