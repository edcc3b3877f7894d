import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

// From the ground up: a room may use the rooms before it, never those behind it.
const floors = ['core', 'icons widgets', 'inputs', 'screens', 'lists', 'shell']
const featureRooms = ['maintenance', 'assets', 'inventory', 'workboards', 'fuel', 'accounting', 'admin']

const importDirection = floors.flatMap((floor, level) => {
  const above = [...floors.slice(level + 1).flatMap((rooms) => rooms.split(' ')), ...featureRooms]
  return floor.split(' ').map((room) => ({
    files: [`src/${room}/**`],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: [{ regex: `^(\\.\\./)+(${above.join('|')})/`, message: `${room} stands below that room.` }] },
      ],
    },
  }))
})

export default ts.config(
  { ignores: ['dist', 'android', 'ios', 'test-results', 'playwright-report'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  prettier,
  {
    files: ['**/*.ts', '**/*.vue'],
    languageOptions: {
      parserOptions: { parser: ts.parser, projectService: true, extraFileExtensions: ['.vue'] },
    },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'with-single-extends' }],
      'vue/no-v-html': 'error',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
    },
  },
  ...importDirection,
)
