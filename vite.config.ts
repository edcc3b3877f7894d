import { quasar } from '@quasar/vite-plugin'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { sampleService } from './sample-service/plugin.ts'

export default defineConfig({
  // The built client runs under any path of any web host, and from a phone's own files.
  base: './',
  plugins: [vue(), quasar({ autoImportComponentCase: 'kebab' }), sampleService()],
  server: { open: false },
  // What we deliver contains the work of others, whose licences want to come along.
  build: { license: { fileName: 'licenses.md' } },
  test: {
    environment: 'happy-dom',
    include: ['{src,health,sample-service}/**/*.test.ts'],
    // West of Greenwich and with summer time: a date read in the wrong zone shows.
    env: { TZ: 'America/Chicago' },
    restoreMocks: true,
    setupFiles: 'src/mounting.fixture.ts',
    testTimeout: 30_000,
  },
})
