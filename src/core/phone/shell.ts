import { closeTopLayer, hasLayers } from '../browser/layers'

declare global {
  interface Window {
    /** Set up by the phone shell before any script of the page runs. */
    Capacitor?: { isNativePlatform?: () => boolean }
  }
}

export const isPhoneShell = () => window.Capacitor?.isNativePlatform?.() ?? false

/** The status bar lies over the page: dark signs suit a white one, light ones the bar of the signed-in pages. */
export async function styleStatusBar(look: 'default' | 'light') {
  const [{ StatusBar, Style }, { SystemBars, SystemBarsStyle, SystemBarType }] = await Promise.all([
    import('@capacitor/status-bar'),
    import('@capacitor/core'),
  ])
  // Older web views end below the status bar, which then has the phone's own ground.
  const isApart = document.documentElement.style.getPropertyValue('--safe-area-inset-top') === '0px'
  const style = isApart ? 'Default' : look === 'light' ? 'Dark' : 'Light'
  // When the device turns, Android has both plugins set the signs anew: the last one wins.
  await Promise.all([
    StatusBar.setStyle({ style: Style[style] }),
    SystemBars.setStyle({ style: SystemBarsStyle[style], bar: SystemBarType.StatusBar }),
  ])
}

async function prepareOrientation(isPhone: boolean) {
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  if (isPhone) await ScreenOrientation.lock({ orientation: 'portrait-primary' })
  else await ScreenOrientation.unlock()
}

async function prepareKeyboard() {
  const { Keyboard, KeyboardResize } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: true })
  await Keyboard.setResizeMode({ mode: KeyboardResize.Native })
}

/** Fits the device to the client. A setting that the device refuses is no reason to keep the person waiting. */
export async function prepareDevice({ isPhone, isAndroid }: { isPhone: boolean; isAndroid: boolean }) {
  document.body.classList.add('vantrel', isAndroid ? 'android' : 'ios')
  const settings = [prepareOrientation(isPhone), styleStatusBar(isPhone ? 'default' : 'light')]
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
