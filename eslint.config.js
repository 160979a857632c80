import { readdirSync } from 'node:fs'
import { defineConfig, globalIgnores } from 'eslint/config'
import vue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'

/** What each folder of src/ may import from, besides itself. Types may come from anywhere but a page. */
const ARROWS = {
  domain: [],
  platform: [],
  runtime: [],
  common: ['platform', 'runtime'],
  api: ['common', 'domain'],
  store: ['api', 'common', 'domain', 'platform', 'runtime'],
  use: ['components', 'store', 'api', 'common', 'domain', 'platform', 'runtime'],
  components: ['use', 'store', 'api', 'common', 'domain', 'platform', 'runtime'],
  business: ['use', 'components', 'store', 'api', 'common', 'domain', 'platform', 'runtime'],
  pages: ['business', 'use', 'components', 'store', 'api', 'common', 'domain', 'platform', 'runtime'],
}
const FOLDERS = Object.keys(ARROWS).join('|')
const BUSINESSES = readdirSync(new URL('src/business', import.meta.url)).join('|')

const NO_CLOCK = [
  'NewExpression[callee.name="Date"][arguments.length=0]',
  'CallExpression[callee.object.name="Date"][callee.property.name="now"]',
  'CallExpression[callee.name="dayjs"][arguments.length=0]',
]
const noClock = (/** @type {string} */ message) => NO_CLOCK.map((selector) => ({ selector, message }))

const arrows = Object.entries(ARROWS).map(([folder, others]) => {
  const isPage = folder === 'pages'
  const isBusiness = folder === 'business'
  const allowed = [...others, ...(isPage || isBusiness ? [] : [folder])].join('|')
  const message = `src/${folder} doesn't import from there: what both need moves down a floor.`
  const patterns = [
    { regex: `^@/(?!(${allowed}|pages)/)`, message, allowTypeImports: true },
    { regex: '^@/pages/', message: 'The files of a page are its own: what others need moves down a floor.' },
    isPage
      ? { regex: '^\\.\\.', message: 'The files of a page lie side by side; all others begin with "@/".' }
      : { regex: `^(\\.\\./)+(${FOLDERS})/`, message: 'Other folders begin with "@/".' },
    { regex: '^(\\.\\./)+demo/', message: 'The demo company is no part of the app.' },
  ]
  if (isBusiness)
    patterns.push({
      regex: `^(\\.\\./)+(${BUSINESSES})/`,
      message: 'A business knows no other one: what both need moves down a floor.',
    })
  if (folder === 'domain' || folder === 'api')
    patterns.push({
      regex: '^(vue|vant|@capacitor)(/|$)',
      message: `src/${folder} knows no Vue and no phone.`,
    })
  return {
    files: [`src/${folder}/**`],
    rules: {
      '@typescript-eslint/no-restricted-imports': ['error', { patterns }],
      'no-restricted-syntax': [
        'error',
        // A selector can't hold a slash.
        { selector: `ImportExpression[source.value=/^@\\W(?!(${allowed})\\W)/]`, message },
        ...(folder === 'domain' ? noClock('A rule gets the date as an argument.') : []),
      ],
    },
  }
})

export default defineConfig(
  globalIgnores(['dist', 'android', 'ios', 'test-results']),
  tseslint.configs.recommended,
  vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: tseslint.parser } } },
  {
    rules: {
      // Every page is called page.vue.
      'vue/multi-word-component-names': 'off',
      // The condition comes first; one that asks for the row fails the type check.
      'vue/no-use-v-if-with-v-for': 'off',
      // A record that a component gets is there to be filled in; the prop itself stays.
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      // Who listens to an event says what it carries.
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      // The type check knows them better.
      'no-undef': 'off',
    },
  },
  arrows,
  {
    files: ['demo/**/*.ts'],
    ignores: ['demo/clock.ts'],
    rules: { 'no-restricted-syntax': ['error', ...noClock('The demo company has a clock of its own.')] },
  },
)
