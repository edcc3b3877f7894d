// Components find here what main.ts installs for them. The tests of the sample service run without a page.
if (typeof window !== 'undefined') {
  const { config } = await import('@vue/test-utils')
  const { Quasar } = await import('quasar')
  config.global.plugins.push([Quasar, {}])
}

export {}
