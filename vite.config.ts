import { quasar } from '@quasar/vite-plugin'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  // The built client runs under any path of any web host, and from a phone's own files.
  base: './',
  plugins: [vue(), quasar({ autoImportComponentCase: 'kebab' })],
  server: { open: false },
  test: {
    environment: 'happy-dom',
    // West of Greenwich and with summer time: a date read in the wrong zone shows.
    env: { TZ: 'America/Chicago' },
    restoreMocks: true,
  },
})
