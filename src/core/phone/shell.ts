import { closeTopLayer, hasLayers } from '../browser/layers'

declare global {
  interface Window {
    /** Set up by the phone shell before any script of the page runs. */
    Capacitor?: { isNativePlatform?: () => boolean }
  }
}

export const isPhoneShell = () => window.Capacitor?.isNativePlatform?.() ?? false

const statusBarLooks = {
  /** Dark signs, over a white page. */
  default: { style: 'Light', color: '#ffffff' },
  /** Light signs, over the bar of the signed-in pages. */
  light: { style: 'Dark', color: '#00346c' },
} as const

export async function styleStatusBar(look: keyof typeof statusBarLooks) {
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  const { style, color } = statusBarLooks[look]
  await StatusBar.setStyle({ style: Style[style] })
  await StatusBar.setBackgroundColor({ color })
}

async function prepareOrientation(isPhone: boolean) {
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  if (isPhone) await ScreenOrientation.lock({ orientation: 'portrait-primary' })
  else await ScreenOrientation.unlock()
}

async function prepareStatusBar(isPhone: boolean) {
  const { StatusBar } = await import('@capacitor/status-bar')
  await StatusBar.setOverlaysWebView({ overlay: false })
  await styleStatusBar(isPhone ? 'default' : 'light')
}

async function prepareKeyboard() {
  const { Keyboard, KeyboardResize } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: true })
  await Keyboard.setResizeMode({ mode: KeyboardResize.Native })
}

/** Fits the device to the client. A setting that the device refuses is no reason to keep the person waiting. */
export async function prepareDevice({ isPhone, isAndroid }: { isPhone: boolean; isAndroid: boolean }) {
  document.body.classList.add('vantrel', isAndroid ? 'android' : 'ios')
  const settings = [prepareOrientation(isPhone), prepareStatusBar(isPhone)]
  // Android does both by itself, and knows no such settings.
  if (!isAndroid) settings.push(prepareKeyboard())
  await Promise.all(settings.map((setting) => setting.catch(console.error)))
}

/**
 * Android's back button closes what lies on top; `handler` says what it does on the page itself. Quasar's own handling
 * of it is off: that closes windows without asking them, and knows no menus.
 */
export async function onBackButton(handler: () => void) {
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () => (hasLayers() ? closeTopLayer() : handler()))
}

export async function exitApp() {
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}

export async function appVersion() {
  const { App } = await import('@capacitor/app')
  const { version: number, build: code } = await App.getInfo()
  return { number, code }
}
