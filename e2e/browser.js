// Finds the browser of the tests, or installs one. Plain JavaScript: it runs before any tool is there.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const names = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome']

/** The browser on the path, or nothing: then Playwright uses its own. */
export const browserOnPath = () =>
  names
    .flatMap((name) => (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name)))
    .find((file) => existsSync(file))

const isDebianRoot = () => process.getuid?.() === 0 && existsSync('/etc/debian_version')

function install() {
  if (isDebianRoot()) {
    const apt = (...words) => execFileSync('apt-get', [words[0], '-qq', ...words.slice(1)], { stdio: 'inherit' })
    apt('update')
    apt('install', '-y', '--no-install-recommends', 'chromium-headless-shell')
  } else {
    const { status } = spawnSync('npx', ['playwright', 'install', 'chromium-headless-shell'], { stdio: 'inherit' })
    if (status) process.exit(status)
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url) && !browserOnPath()) install()
