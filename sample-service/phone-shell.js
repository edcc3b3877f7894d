// Stands in for the phone shell, so that the client runs in a browser as it does on a phone. Served to phones' user
// agents before the client's own scripts; the shell's plugins then find here what they find natively on a phone.
{
  const isIos = /iPhone|iPad/.test(navigator.userAgent)

  const listeners = new Map()
  let lastId = 0
  const tell = (eventName, data = {}) => {
    for (const listener of [...listeners.values()]) if (listener.eventName === eventName) listener.callback(data)
  }

  /** The one open window of the in-app browser. */
  let browser
  let credentials = 'include'

  const closeBrowser = () => {
    if (!browser) return
    const { element, address } = browser
    element.remove()
    browser = undefined
    tell('closeEvent', { url: address })
  }

  const show = (text) => {
    const page = new DOMParser().parseFromString(text, 'text/html')
    browser.screen.replaceChildren(browser.bar, ...page.querySelectorAll('style'), page.body)
    document.body.append(browser.element)
  }

  // The page's security policy rules out a frame, and without a tap no window opens: the pages are fetched and drawn
  // here. They may hold text, links and styles.
  const load = async (address) => {
    const current = browser
    current.address = address
    if (current.blockedHosts.includes(new URL(address).hostname)) return tell('urlChangeEvent', { url: address })

    const isCurrent = () => browser === current && current.address === address
    try {
      // The service answers so with the address of a redirect, which is otherwise followed unseen.
      const headers = { accept: 'application/json, text/html' }
      const answer = await fetch(address, { headers, credentials })
      credentials = 'include'
      const text = await answer.text()
      if (!isCurrent()) return
      tell('urlChangeEvent', { url: address })
      if (!isCurrent()) return
      const { location } = answer.headers.get('content-type')?.includes('json') ? JSON.parse(text) : {}
      if (location) return await load(new URL(location, address).href)
      show(text)
      current.resolve?.()
      tell('browserPageLoaded')
    } catch (error) {
      console.warn(error)
      if (!isCurrent()) return
      tell('pageLoadError')
      show('The page could not be loaded.')
      current.reject?.(error)
    }
  }

  const openBrowser = ({ url, blockedHosts = [], isPresentAfterPageLoad, toolbarTextColor = '#000' }) => {
    closeBrowser()
    const element = document.createElement('div')
    element.style =
      'position: fixed; inset: 0; z-index: 10000; padding: var(--safe-area-inset-top) 0 var(--safe-area-inset-bottom); overflow: auto; background: #fff'
    const bar = document.createElement('button')
    bar.textContent = '✕'
    bar.ariaLabel = 'Close'
    bar.style = `display: block; padding: 12px 20px; border: 0; background: none; font-size: 22px; color: ${toolbarTextColor}`
    bar.onclick = closeBrowser
    const screen = element.attachShadow({ mode: 'open' })
    screen.append(bar)
    screen.addEventListener('click', (event) => {
      const link = event.target.closest('a[href]')
      if (!link) return
      event.preventDefault()
      void load(new URL(link.getAttribute('href'), browser.address).href)
    })
    browser = { element, screen, bar, blockedHosts }
    if (!isPresentAfterPageLoad) document.body.append(element)
    void load(url)
    // Android answers for a hidden window when it shows: with its page, or with the news that there is none.
    if (isPresentAfterPageLoad && !isIos)
      return new Promise((resolve, reject) => Object.assign(browser, { resolve, reject }))
  }

  let nextScan
  const scanFailures = {
    cancelled: { code: 'OS-PLUG-BARC-0006', message: 'The scan was cancelled.' },
    refused: { code: 'OS-PLUG-BARC-0007', message: 'The app may not use the camera.' },
  }
  const CODE_128 = 5
  const scanBarcode = () => {
    const { text, format = CODE_128, failure } = nextScan ?? { text: prompt('Barcode:') }
    nextScan = undefined
    if (failure || text === null) throw Object.assign(new Error(), scanFailures[failure ?? 'cancelled'])
    return { ScanResult: text, format }
  }

  let nextPicture
  const pictureFailures = { cancelled: 'User cancelled photos app', refused: 'User denied access to camera' }
  const drawPicture = () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 720, height: 540 })
    const context = canvas.getContext('2d')
    context.fillStyle = `hsl(${Date.now() % 360} 40% 40%)`
    context.fillRect(0, 0, 720, 540)
    context.fillStyle = '#fff'
    context.font = '64px sans-serif'
    context.fillText(new Date().toLocaleTimeString(), 40, 500)
    return canvas.toDataURL('image/jpeg', 0.5)
  }
  const getPhoto = () => {
    const { dataUrl, failure } = nextPicture ?? {}
    nextPicture = undefined
    if (failure) throw new Error(pictureFailures[failure])
    return { dataUrl: dataUrl ?? drawPicture(), format: 'jpeg', saved: false }
  }

  /** The app's cache. */
  const files = new Map()
  const writeFile = ({ path, data, directory }) => {
    const uri = `file:///${directory}/${path}`
    files.set(uri, data)
    return { uri }
  }
  /** A browser has no app for a file: it saves it. */
  const openFile = ({ filePath, contentType }) => {
    const link = document.createElement('a')
    link.href = `data:${contentType};base64,${files.get(filePath)}`
    link.download = filePath.split('/').at(-1)
    link.click()
  }

  const nothing = () => {}
  const plugins = {
    App: {
      getInfo: () => ({ name: document.title, id: 'stand-in', build: '1', version: '7.0.0' }),
      exitApp: () => document.body.replaceChildren('The app has closed. Reload the page to open it again.'),
    },
    Camera: { getPhoto },
    CapacitorBarcodeScanner: { scanBarcode },
    FileOpener: { open: openFile },
    Filesystem: { writeFile },
    InAppBrowser: {
      openWebView: openBrowser,
      close: closeBrowser,
      // A page can't delete another host's cookies: the next page is asked for without them.
      clearAllCookies: () => void (credentials = 'omit'),
      clearCache: nothing,
    },
    Keyboard: { setAccessoryBarVisible: nothing, setResizeMode: nothing },
    ScreenOrientation: { lock: nothing, unlock: nothing },
    SecureStorage: {
      internalGetItem: ({ prefixedKey }) => ({ data: localStorage.getItem(prefixedKey) }),
      internalSetItem: ({ prefixedKey, data }) => localStorage.setItem(prefixedKey, data),
      internalRemoveItem({ prefixedKey }) {
        const success = localStorage.getItem(prefixedKey) !== null
        localStorage.removeItem(prefixedKey)
        return { success }
      },
    },
    StatusBar: { setStyle: nothing },
    SystemBars: { setStyle: nothing },
  }

  const nativeCallback = (_plugin, method, { eventName, callbackId }, callback) => {
    if (method === 'removeListener') return void listeners.delete(callbackId)
    const id = String(++lastId)
    listeners.set(id, { eventName, callback })
    return id
  }

  if (isIos) window.webkit = { messageHandlers: { bridge: {} } }
  else window.androidBridge = {}
  window.Capacitor = {
    isNativePlatform: () => true,
    PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
      name,
      methods: [
        ...Object.keys(methods).map((method) => ({ name: method, rtype: 'promise' })),
        { name: 'addListener' },
        { name: 'removeListener' },
      ],
    })),
    Plugins: {
      App: { addListener: (eventName, callback) => nativeCallback('App', 'addListener', { eventName }, callback) },
    },
    nativePromise: async (plugin, method, options) => plugins[plugin][method](options),
    nativeCallback,
  }

  /** For the console and for tests. */
  window.phoneShell = {
    /** The device's own button. */
    back: () => (browser ? closeBrowser() : tell('backButton', { canGoBack: true })),
    /** A page of the in-app browser opens a window of its own, and the person closes it. */
    visitPopup: () => {
      tell('popupWindowOpened', { id: 'popup' })
      tell('closeEvent', { id: 'popup' })
    },
    /**
     * What the next scan gives: `{ text, format }` (the scanner's number of the kind of barcode), or
     * `{ failure: 'cancelled' }` or `'refused'`. Otherwise the scanner asks for a text.
     */
    scans: (result) => (nextScan = result),
    /**
     * What the camera or the library gives next: `{ dataUrl }`, or `{ failure: 'cancelled' }` or `'refused'`. Otherwise a
     * picture of the current time.
     */
    photographs: (result) => (nextPicture = result),
  }
}
