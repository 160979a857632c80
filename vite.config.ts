import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { demoCompany } from './demo/plugin.ts'
import { version } from './package.json'

// The dev server reloads the page, and loses the page stack, when it meets a component it has not prepared.
const vantStyles = readdirSync(new URL('./node_modules/vant/es', import.meta.url), { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map((entry) => `vant/es/${entry.name}/style/index`)

export default defineConfig(({ mode }) => ({
  plugins: [
    vue(),
    demoCompany(),
    icons({ compiler: 'vue3' }),
    components({
      dirs: [],
      dts: false,
      resolvers: [VantResolver({ importStyle: mode !== 'test' })],
    }),
  ],
  define: { __APP_VERSION__: JSON.stringify(version) },
  test: { environment: 'happy-dom' },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  optimizeDeps: { include: ['vant/es', ...vantStyles] },
  server: { port: Number(process.env.PORT ?? 5173), host: true },
}))
