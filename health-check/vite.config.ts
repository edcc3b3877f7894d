import { defineConfig } from 'vite'

export default defineConfig({
  // The folder holds all that the page needs, and works wherever it is put.
  base: './',
  build: { outDir: '../dist/health-check', emptyOutDir: true, assetsDir: '.', modulePreload: false },
})
