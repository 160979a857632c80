import { expect, test as base, type Page } from '@playwright/test'
import { preview, type Plugin, type PreviewServer } from 'vite'
import type { Fault } from '../demo/control.ts'
import type { DemoApi } from '../demo/plugin.ts'
import type { DemoServer } from '../demo/server.ts'
import { ahead, setClock } from './clock.ts'

export { expect }

/** What tests can ask of the demo company; demo/control.ts tells what each does. */
type Order =
  | Fault
  | { mended: true }
  | { isUntidy: true }
  | { lastCode: string }
  | { endSession: string }
  | { signInElsewhere: string }
  | { settings: object }
  | { savedBills: true | string }
  | {
      orders: number
      state: 'A' | 'B' | 'D'
      discount?: number
      billType?: string
      boxes?: number
      itemName?: string
      customerName?: string
    }
  | { advance: number; customerName: string }
  | { placed: number; materialName: string; customerName: string }
  | { held: string; customerName: string }
  | { sold: number; itemName: string; warehouseName: string }
  | { debt: number; customerName: string }
  | { collected: number[]; customerName: string }

export class Company {
  constructor(
    readonly url: string,
    private readonly server: DemoServer,
  ) {}

  async control<T = unknown>(order: Order): Promise<T> {
    const request = { method: 'POST', path: '/demo/control', body: JSON.stringify(order) }
    const { code, message, data } = JSON.parse(String((await this.server.answer(request)).body))
    if (code !== 0) throw new Error(message)
    return data
  }

  /** Opens the app as after a start, past the adverts of the day. */
  async open(page: Page) {
    await page.goto(this.url)
    const skip = page.getByRole('button', { name: /^跳过/ })
    const next = page.getByPlaceholder('请输入用户名').or(page.getByRole('navigation')).first()
    await skip.or(next).first().waitFor()
    // It goes by itself after some seconds.
    if (await skip.isVisible()) await skip.tap({ timeout: 6000 }).catch(() => {})
    await next.waitFor()
  }

  /** Signs in by hand, as "boss", "sales", "keeper" or "driver", and ends on the home tab. */
  async signIn(page: Page, userName: string, { isRemembered = false, password = 'demo123' } = {}) {
    await this.open(page)
    await page.getByPlaceholder('请输入用户名').fill(userName)
    await page.getByPlaceholder('请输入密码').fill(password)
    if (isRemembered) await page.getByRole('checkbox', { name: '自动登录' }).check()
    await page.getByRole('checkbox', { name: '登录即代表同意' }).check()
    await page.getByRole('button', { name: '登录' }).tap()
    await page.getByRole('navigation').first().waitFor()
  }
}

/** Opens any page over the others, and waits until they are out of the way. */
export async function openPage(page: Page, target: string) {
  await page.evaluate(`navigateTo('${target}').then(() => {})`)
  await expect(page.locator('[data-route]:visible')).toHaveCount(1)
}

interface Options {
  /** More plugins for the server of the client. */
  plugins: Plugin[]
}

/** Each walk has a new demo company, so that none sees what another one sold. */
export const test = base.extend<{ company: Company }, Options & { server: PreviewServer }>({
  plugins: [[], { scope: 'worker', option: true }],
  server: [
    async ({ plugins }, use) => {
      setClock(ahead)
      Object.assign(process.env, { DEMO_CONTROL: '1', DEMO_PASSWORD: '', SERVER_ORIGIN: '' })
      const server = await preview({
        logLevel: 'warn',
        plugins,
        build: { outDir: process.env.TEST_BUILD },
        preview: { host: 'localhost', port: 0 },
      })
      await use(server)
      await server.close()
    },
    { scope: 'worker' },
  ],
  async company({ server }, use) {
    const demo: DemoApi = server.config.plugins.find(({ name }) => name === 'demo-company')!.api
    await use(new Company(server.resolvedUrls!.local[0]!, await demo.startAnew()))
  },
  baseURL: ({ company }, use) => use(company.url),
})
