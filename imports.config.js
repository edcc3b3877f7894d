// From the ground up: a room may use the rooms before it, never those behind it. Feature rooms may use each other.
const floors = ['core', 'icons|widgets', 'inputs', 'screens', 'lists', 'shell']
const featureRooms = 'maintenance|assets|inventory|workboards|fuel|accounting|admin|offered'

const direction = floors.map((floor, level) => ({
  name: 'from-a-room-above',
  severity: 'error',
  from: { path: `^src/(${floor})/` },
  to: { path: `^src/(${[...floors.slice(level + 1), featureRooms].join('|')})/` },
}))

/** What dependency-cruiser holds the imports to, as a part of `npm test`. */
export default {
  forbidden: [
    ...direction,
    // Each status page works where the client is down, or not there at all.
    {
      name: 'from-outside-a-status-page',
      severity: 'error',
      from: { path: '^(health|health-check)/' },
      to: { path: '^(src|health|health-check)/', pathNot: '^$1/' },
    },
    {
      name: 'used-by-nobody',
      comment: 'What no screen of ours needs goes, or stands in offered/.',
      severity: 'error',
      from: { path: '^src/main\\.ts$' },
      to: { path: '^src/', pathNot: '^src/offered/|\\.(test|fixture|d)\\.ts$', reachable: false },
    },
    { name: 'circle-of-files', severity: 'error', from: {}, to: { circular: true } },
    {
      name: 'circle-of-folders',
      severity: 'error',
      scope: 'folder',
      from: { path: '^src/(widgets|inputs|screens|lists|shell)/' },
      to: { circular: true, path: '^src/$1/' },
    },
  ],
  options: {
    tsPreCompilationDeps: true,
    doNotFollow: { path: 'node_modules' },
    tsConfig: { fileName: 'tsconfig.json' },
  },
}
