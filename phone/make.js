// `npm run phone android` (or `ios`): makes the native project when there is none, and puts the built client into it.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const { version } = JSON.parse(readFileSync('package.json', 'utf8'))

const permission = (name, limit = '') => `<uses-permission android:name="android.permission.${name}"${limit} />`
const reason = (key, text) => `<key>${key}</key><string>${text}</string>`

/**
 * `target` stands in each project that is new enough for the stores and for the built client. `changes` are what the
 * generated projects lack: `text` goes in front of the first `before`, or takes the place of `instead`.
 */
const projects = {
  android: {
    target: { file: 'android/variables.gradle', text: 'targetSdkVersion = 36' },
    changes: [
      ...[
        permission('CAMERA'),
        permission('ACCESS_COARSE_LOCATION'),
        permission('ACCESS_FINE_LOCATION'),
        // Up to Android 9 the camera refuses to work without them, as it keeps the photos that people take.
        permission('READ_EXTERNAL_STORAGE', ' android:maxSdkVersion="28"'),
        permission('WRITE_EXTERNAL_STORAGE', ' android:maxSdkVersion="28"'),
      ].map((text) => ({ file: 'android/app/src/main/AndroidManifest.xml', before: '</manifest>', text })),
      // As the barcode scanner asks for.
      { file: 'android/variables.gradle', instead: /minSdkVersion = \d+/, text: 'minSdkVersion = 26' },
      { file: 'android/app/build.gradle', instead: /versionName ".*"/, text: `versionName "${version}"` },
    ],
    next: 'To build and install it, open the folder "android" in Android Studio.',
  },
  ios: {
    target: { file: 'ios/App/App.xcodeproj/project.pbxproj', text: 'IPHONEOS_DEPLOYMENT_TARGET = 16.4' },
    changes: [
      ...[
        reason('NSCameraUsageDescription', 'To scan barcodes and to add photos to your records.'),
        reason('NSPhotoLibraryUsageDescription', 'To add photos from your library to your records.'),
        reason('NSPhotoLibraryAddUsageDescription', 'To keep the photos that you take.'),
        reason('NSLocationWhenInUseUsageDescription', 'To record where work is done and where assets are.'),
      ].map((text) => ({ file: 'ios/App/App/Info.plist', before: /<\/dict>\s*<\/plist>/, text })),
      {
        file: 'ios/App/App.xcodeproj/project.pbxproj',
        instead: /MARKETING_VERSION = .*;/g,
        text: `MARKETING_VERSION = ${version};`,
      },
      // Older phones can't read what Vite builds.
      {
        file: 'ios/App/App.xcodeproj/project.pbxproj',
        instead: /IPHONEOS_DEPLOYMENT_TARGET = .*;/g,
        text: 'IPHONEOS_DEPLOYMENT_TARGET = 16.4;',
      },
    ],
    next: 'To build and install it, open "ios/App/App.xcodeproj" in Xcode 26 on a Mac. It needs this whole folder.',
  },
}

function run(...words) {
  const { status } = spawnSync('npx', words, { stdio: 'inherit', shell: process.platform === 'win32' })
  if (status !== 0) process.exit(status ?? 1)
}

/** Capacitor's command line wants a newer Node.js than all else: npx brings one where there is none. */
function capacitor(...words) {
  const isNewEnough = Number.parseInt(process.versions.node) >= 22
  run(...(isNewEnough ? [] : ['-y', '-p', 'node@22']), 'cap', ...words)
}

function write({ file, before, instead, text }) {
  const old = readFileSync(file, 'utf8')
  if (old.includes(text)) return
  const changed = instead ? old.replace(instead, text) : old.replace(before, (found) => `${text}\n${found}`)
  if (changed === old) throw new Error(`${file} is not as expected: ${text} has to be written in by hand.`)
  writeFileSync(file, changed)
}

const [platform] = process.argv.slice(2)
const project = projects[platform]
if (!project) {
  console.error('Say for which phones: npm run phone android, or npm run phone ios.')
  process.exit(1)
}

const isThere = existsSync(platform)
const { file, text } = project.target
if (isThere && !(existsSync(file) && readFileSync(file, 'utf8').includes(text))) {
  console.error(`The project in "${platform}" is too old. Move it away, and run this again for a new one.`)
  process.exit(1)
}

run('vite', 'build')
capacitor(isThere ? 'sync' : 'add', platform)
project.changes.forEach(write)

console.log(`\nThe project is made. ${project.next}`)
