/** What lies over the page for a while; the key closes the topmost. Windows that leave the page in reach bear the class. */
const LAYERS = '.q-menu, .q-dialog--modal, .q-drawer__backdrop:not(.hidden), .closes-first'

export const hasLayers = () => document.querySelector(LAYERS) !== null

/** As if the person had pressed Escape. */
export function closeTopLayer() {
  const key = { key: 'Escape', keyCode: 27, bubbles: true }
  for (const type of ['keydown', 'keyup']) document.body.dispatchEvent(new KeyboardEvent(type, key))
}
