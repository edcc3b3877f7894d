import { defineConfig, devices } from '@playwright/test'
import { browserOnPath } from './e2e/browser.js'

// A phone's own density has seven pixels to draw for each one here, and shows no more.
const phone = { ...devices['Pixel 7'], viewport: { width: 390, height: 844 }, deviceScaleFactor: 1 }
const desktop = { ...devices['Desktop Chrome'], viewport: { width: 1280, height: 800 } }

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '100%',
  forbidOnly: Boolean(process.env.CI),
  // Nobody's work should wait because of one unlucky moment. What needed it is listed as "flaky" at the end: mend it.
  retries: 1,
  reporter: 'line',
  // A busy machine is no fault of the client.
  timeout: 120_000,
  expect: { timeout: 20_000 },
  use: {
    baseURL: `http://localhost:${process.env.PREVIEW_PORT}`,
    launchOptions: { executablePath: browserOnPath() },
    // Tracing every test would add a quarter to its work: `npx playwright test --trace on` does it for the one at hand.
    screenshot: 'only-on-failure',
    // What moves can't be pressed yet, and must be drawn again and again.
    contextOptions: { reducedMotion: 'reduce' },
  },
  projects: [
    { name: 'phone', use: phone },
    { name: 'desktop', use: desktop },
  ],
  webServer: {
    command: 'npx vite preview --port 0 --bypass-lock',
    wait: { stdout: /localhost:(?<preview_port>\d+)/ },
  },
})
