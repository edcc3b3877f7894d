import { quasar } from '@quasar/vite-plugin'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { sampleService } from './sample-service/plugin.ts'

/**
 * What a screen needs comes in one file: phones take longer over many small ones. Each part holds what its pages import,
 * without what the parts above it hold already. Questions come with the first page: whoever could not be asked in a dead
 * spot could go nowhere.
 */
const parts = [
  { name: 'start', tags: ['$initial' as const], priority: 4 },
  { name: 'startUp', test: /\bstartUp\.ts/, priority: 3 },
  { name: 'MainLayout', test: /\b(MainLayout|QuestionDialog|Card|ContentList)\.vue|\brooms\.ts/, priority: 2 },
  { name: 'ContentDetails', test: /\bContentDetails\.vue/, priority: 1 },
]

export default defineConfig({
  // The built client runs under any path of any web host, and from a phone's own files.
  base: './',
  plugins: [vue(), quasar({ autoImportComponentCase: 'kebab' }), sampleService()],
  server: { open: false },
  // No component here, nor in our libraries, is written in the old way.
  define: { __VUE_OPTIONS_API__: false },
  // What we deliver contains the work of others, whose licences want to come along.
  build: {
    license: { fileName: 'licenses.md' },
    // The library of the charts, which comes with the first of them.
    chunkSizeWarningLimit: 560,
    // What jsPDF would load to draw web pages by itself, which nobody asks of it.
    rolldownOptions: { external: ['canvg', 'dompurify', 'html2canvas'], output: { codeSplitting: { groups: parts } } },
  },
  test: {
    environment: 'happy-dom',
    // Each file has a page of its own, but no process of its own, which would read happy-dom anew.
    pool: 'vmForks',
    include: ['{src,health,sample-service}/**/*.test.ts'],
    // West of Greenwich and with summer time: a date read in the wrong zone shows.
    env: { TZ: 'America/Chicago' },
    restoreMocks: true,
    setupFiles: 'src/mounting.fixture.ts',
    testTimeout: 30_000,
  },
})
