import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import type { DataRecord } from '../types'
import { deepCopy } from '../values'

export interface SidebarPanel {
  name: string
  parameters?: DataRecord
}

export const useLayout = defineStore('layout', () => {
  const page = ref<unknown>(null)
  const sidebarComponent = ref<SidebarPanel | null>(null)
  const pageLayout = computed(() => page.value)
  const layout = computed(() => ({ page: page.value, sidebarComponent: sidebarComponent.value }))

  function setPage(shown: unknown) {
    page.value = shown
  }

  // The panel changes after the current turn, so that the tap which opened it doesn't close it again.
  function openSidebar(panel: SidebarPanel) {
    setTimeout(() => (sidebarComponent.value = deepCopy(panel)))
  }

  function closeSidebar() {
    if (sidebarComponent.value) setTimeout(() => (sidebarComponent.value = null))
  }

  function openConfigurationPanel(parameters: DataRecord) {
    openSidebar({ name: 'ConfigurationPanel', parameters })
  }

  return {
    sidebarComponent,
    layout,
    openSidebar,
    closeSidebar,
    openConfigurationPanel,
    // For others, as all of `offered/`.
    page,
    pageLayout,
    setPage,
  }
})
