import { defineConfig } from 'vite'

export default defineConfig({
  // The folder holds all that the page needs, and works wherever it is put.
  base: './',
  build: {
    outDir: '../dist/health',
    emptyOutDir: true,
    assetsDir: '.',
    modulePreload: false,
    license: { fileName: 'licenses.md' },
  },
})
