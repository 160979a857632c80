import { existsSync, readdirSync } from 'node:fs'
import { parse } from 'node:path'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { demoCompany } from './demo/plugin.ts'
import manifest from './package.json' with { type: 'json' }

// The dev server reloads the page, and loses the page stack, when it meets a component it has not prepared.
const vant = fileURLToPath(new URL('./node_modules/vant/es', import.meta.url))
const vantStyles = readdirSync(vant)
  .filter((name) => existsSync(`${vant}/${name}/style/index.mjs`))
  .map((name) => `vant/es/${name}/style/index`)

/** Vant's icon font names a second address outside, for browsers older than ours. */
const ownFontsOnly: Plugin = {
  name: 'own-fonts-only',
  enforce: 'pre',
  transform: {
    filter: { id: /vant\/es\/icon\/index\.css/ },
    handler: (css) => css.replace(/,\s*url\(\/\/[^)]*\)\s*format\([^)]*\)/, ''),
  },
}

/**
 * The built app fetches all files of a page before it imports one of them; `fetchWhole` tells why. Each `import()` calls
 * a function of Vite's by this name, which gets its turn when they are there.
 */
function fetchBeforeImport(): Plugin {
  const name = 'export const __vitePreload ='
  let isFound = false
  return {
    name: 'fetch-before-import',
    apply: 'build',
    transform: {
      filter: { id: /vite\/preload-helper/, code: name },
      handler(code) {
        isFound = true
        return `import { fetchWhole } from '@/platform/fetchWhole'
          ${code.replace(name, 'const preload =')}
          ${name} (load, files = []) => fetchWhole(files).then(() => preload(load, files))`
      },
    },
    buildEnd(error) {
      if (!error && !isFound)
        this.error(`Vite has no "${name}" any more, which brings pages back after a failure`)
    },
  }
}

/** The name of a built file changes with its content. Browsers keep it, or what was fetched would come twice. */
const keptAssets: Plugin = {
  name: 'kept-assets',
  configurePreviewServer({ middlewares }) {
    middlewares.use('/assets', (_, response, next) => {
      response.setHeader('cache-control', 'max-age=31536000, immutable')
      next()
    })
  },
}

/** The bundler lists in a shared file's name who uses it. */
const withoutUsers = (name: string) => name.replace(/~.*/, '')

export default defineConfig(({ mode }) => ({
  plugins: [
    vue(),
    demoCompany(),
    ownFontsOnly,
    fetchBeforeImport(),
    keptAssets,
    icons({ compiler: 'vue3' }),
    components({
      dirs: [],
      dts: false,
      resolvers: [VantResolver({ importStyle: mode !== 'test' })],
    }),
  ],
  define: { __APP_VERSION__: JSON.stringify(manifest.version) },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  optimizeDeps: { include: ['vant/es', ...vantStyles] },
  // Open to the network, so that a phone can try it.
  server: { port: Number(process.env.PORT) || 5173, host: true },
  // Its "Vary: Origin" makes Safari fetch a kept file again to import it.
  preview: { cors: false },
  build: {
    // The oldest web views of the phones in use.
    target: ['chrome93', 'safari15.4'],
    rolldownOptions: {
      output: {
        // Files that import each other in a ring would else run before what they call.
        strictExecutionOrder: true,
        // Named after the page, so that an error report tells where it happened.
        chunkFileNames({ name, facadeModuleId }) {
          const route = /pages\/(.*)\/page\.vue/.exec(facadeModuleId ?? '')?.[1]
          return `assets/${route?.replaceAll('/', '-') ?? withoutUsers(name)}-[hash].js`
        },
        assetFileNames: ({ names }) => `assets/${withoutUsers(parse(names[0] ?? '').name)}-[hash][extname]`,
        // On a phone's network a request costs more than some kilobytes. So what the first pages need lies in one
        // file for each step of the start, the other tabs in one, and what several pages share in one. The rest goes by
        // who uses it, unmerged: larger files would draw in each other, until any page fetches nearly all.
        // The first match takes a module.
        codeSplitting: {
          groups: [
            { name: 'vue', test: /node_modules[\\/]@?vue[\\/]/ },
            // `main.ts` waits for the first page, which may therefore not lie in one file with it.
            { name: 'app', tags: ['$initial'], test: /^(?!.*(index\.html|main\.ts))/ },
            { name: 'login', test: /pages[\\/]login[\\/](ad|index)[\\/]/ },
            { name: 'home', test: /pages[\\/]index[\\/](index|saleIndex)[\\/]/ },
            { name: 'tabs', test: /pages[\\/]index[\\/]/ },
            { name: 'common', minShareCount: 4 },
            { name: 'shared', minShareCount: 2, entriesAware: true },
          ],
        },
      },
    },
  },
  test: {
    environment: 'happy-dom',
    include: ['{src,demo}/**/*.test.ts'],
    setupFiles: './tests/setup.ts',
  },
}))
