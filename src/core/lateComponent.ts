import { QBtn } from 'quasar'
import { type Component, defineAsyncComponent, h } from 'vue'
import { LOADING_PATIENCE } from './loadInTime'

/** Opening the screen again would not help: browsers ask for a lost script only after a reload. */
const LoadFailure = () =>
  h('div', { class: 'q-pa-md text-center' }, [
    h('p', { role: 'alert' }, 'This part of the screen could not be loaded yet. Please check your connection.'),
    h(QBtn, { outline: true, noCaps: true, color: 'primary', label: 'Reload', onClick: () => location.reload() }),
  ])

/** Loads a component when it first shows. On a slow line it may still come after the words, and takes their place. */
export const lateComponent = <Shown extends Component>(load: () => Promise<{ default: Shown }>) =>
  defineAsyncComponent({
    loader: async () => (await load()).default,
    loadingComponent: LoadFailure,
    delay: LOADING_PATIENCE,
    errorComponent: LoadFailure,
  })
