import { createPinia } from 'pinia'
import { Quasar } from 'quasar'
import 'quasar/dist/quasar.css'
import { createApp } from 'vue'
import App from './App.vue'
import { ApiService } from './core/api/ApiService'
import { dataUriToBlob, downloadBlob, openBlob } from './core/browser/blobs'
import './core/browser/doubleTaps'
import { longpress } from './core/browser/longpress'
import { constants } from './core/constants'
import { filters } from './core/formats'
import { PATIENCE } from './core/inTime'
import { loadInTime } from './core/loadInTime'
import { messages } from './core/messages'
import { navigate } from './core/navigation'
import { createAppRouter } from './shell/router'
import './style.css'
import { printBarcode } from './widgets/barcode/printBarcode'

/** For templates of others, as all of `offered/`. Ours import what they use. */
const globals = {
  $api: ApiService,
  $messages: messages,
  $openBlob: openBlob,
  $dataUriToBlob: dataUriToBlob,
  $downloadBlob: downloadBlob,
  $printBarcode: printBarcode,
  $navigate: navigate,
  $const: constants,
  $filters: filters,
}

declare global {
  interface Window {
    /** Set by a host page that only wants the files, not the running client. */
    handleOnloadStop?: boolean
  }
}

declare module 'vue' {
  interface ComponentCustomProperties extends Readonly<typeof globals> {}
}

if (!window.handleOnloadStop) {
  const app = createApp(App)
  Object.assign(app.config.globalProperties, globals)
  app.use(createPinia())
  const router = createAppRouter()
  router.beforeEach(async (to, from) => {
    if (to.meta.requiresAuth && !from.meta.requiresAuth) await loadInTime(import('./rooms'), PATIENCE)
  })
  app
    .use(Quasar, { config: { capacitor: { backButton: false, androidStatusBarPadding: false } } })
    .use(router)
    .directive('longpress', longpress)
  // With the first page already in it, so that it is drawn once. Where that can't be loaded, the client says so.
  const mount = () => void app.mount('#app')
  void router.isReady().then(mount, mount)
}
