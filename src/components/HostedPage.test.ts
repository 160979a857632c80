import { createApp, type Component } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { HostedPageOptions } from '@/platform/hostedPage'
import { navigateTo, pageStack, pressBack, reLaunch, setUpNavigation } from '@/runtime/navigation'
import PageStack from '@/runtime/PageStack.vue'

// The phone, as far as hosted pages reach it.
const phone = vi.hoisted(() => ({
  page: undefined as HostedPageOptions | undefined,
  call: vi.fn(() => true),
  scanCode: vi.fn(async () => undefined),
  share: vi.fn(async () => {}),
  choosePhotos: vi.fn(),
  uploadImg: vi.fn(),
}))
vi.mock('@/platform/hostedPage', () => ({
  openHostedPage(options: HostedPageOptions) {
    phone.page = options
    return { call: phone.call, setShown() {}, close() {} }
  },
}))
vi.mock('@/platform/share', () => ({ share: phone.share }))
vi.mock('@/use/scan', () => ({ scanCode: phone.scanCode }))
vi.mock('@/use/photos', async (original) => ({ ...(await original()), choosePhotos: phone.choosePhotos }))
vi.mock('@/use/upload', () => ({ uploadImg: phone.uploadImg }))

const pages = import.meta.glob<{ default: Component }>([
  '../pages/web/*/page.vue',
  '../pages/set/superButler/page.vue',
])
const loaders = {
  home: async () => ({ default: { render: () => null } }),
  ...Object.fromEntries(
    Object.entries(pages).map(([file, load]) => [file.replace(/^\.\.\/|\/page\.vue$/g, ''), load]),
  ),
}

let app: ReturnType<typeof createApp>
beforeEach(async () => {
  vi.clearAllMocks()
  setUpNavigation({
    routes: Object.keys(loaders).map((route) => ({ route })),
    loaders,
    onMissing() {},
    onFailure: (_, error) => expect.fail(String(error)),
  })
  document.body.innerHTML = '<div id="app"></div>'
  app = createApp(PageStack, { tabs: [] })
  app.mount('#app')
  await reLaunch('home')
})
afterEach(() => app.unmount())

/** Asked once the stack has done what it still had to do. */
async function isOpen() {
  await new Promise((resolve) => setTimeout(resolve))
  return pageStack().length === 2
}

const SCAN = { scanType: ['qrCode'] }
test.each([
  { route: 'web/korvi', message: [SCAN, { close: true }], asks: 'scanCode', closes: true },
  { route: 'set/superButler', message: [SCAN, { action: 'close' }], asks: 'scanCode', closes: false },
  { route: 'set/superButler', message: { action: 'other', share: {} }, asks: 'share', closes: false },
  { route: 'web/korvi', message: { share: {}, close: true }, asks: '', closes: true },
  {
    route: 'web/korvi',
    message: [{ close: 0, share: {} }, { close: true }],
    asks: 'share',
    closes: false,
  },
  { route: 'web/korvireport', message: [null, SCAN, { close: true }], asks: '', closes: true },
])('$route hears $message', async ({ route, message, asks, closes }) => {
  await navigateTo(`pages/${route}`)
  phone.page!.onMessage!(message)
  expect(await isOpen()).toBe(!closes)
  expect(phone.scanCode).toHaveBeenCalledTimes(asks === 'scanCode' ? 1 : 0)
  expect(phone.share).toHaveBeenCalledTimes(asks === 'share' ? 1 : 0)
})

test.each([
  { route: 'web/korvi', isTold: true, closes: true },
  { route: 'set/superButler', isTold: false, closes: true },
  { route: 'web/korvivisit', isTold: false, closes: true },
  { route: 'web/korvireport', isTold: true, closes: true },
  { route: 'web/korvireport', views: ['detail'], isTold: true, closes: false },
  { route: 'web/korvireport', views: ['detail', 'home'], isTold: true, closes: true },
  { route: 'web/customerProfileForMap', isTold: true, closes: false },
  { route: 'web/customerProfileForMap', views: ['profileForMap'], isTold: true, closes: true },
])('the back key on $route at $views', async ({ route, views = [], isTold, closes }) => {
  await navigateTo(`pages/${route}`)
  for (const noticePageName of views) phone.page!.onMessage!({ noticePageName })
  pressBack()
  expect(await isOpen()).toBe(!closes)
  expect(phone.call.mock.calls).toEqual(isTold ? [['msgFromUniapp', { off: '关闭' }]] : [])
})

test('the back key closes a page that has broken down and hears nothing', async () => {
  phone.call.mockReturnValueOnce(false)
  await navigateTo('pages/web/customerProfileForMap')
  pressBack()
  expect(await isOpen()).toBe(false)
})

test('pictures are answered once, in the order in which their uploads finish, and not at all after a failure', async () => {
  const delays = [20, 5, 10]
  phone.choosePhotos.mockResolvedValue(delays.map((url) => ({ url })))
  phone.uploadImg.mockImplementation(
    ({ url }) => new Promise((resolve) => setTimeout(() => resolve(`${url}.jpg`), url)),
  )
  await navigateTo('pages/web/korvimallsingle')
  phone.page!.onMessage!({ surImage: 3 })
  await vi.waitFor(() => expect(phone.call).toHaveBeenCalled())
  expect(phone.choosePhotos).toHaveBeenCalledWith({ count: 3 })

  phone.uploadImg.mockRejectedValueOnce(new Error('refused'))
  phone.page!.onMessage!({ surImage: 3 })
  await new Promise((resolve) => setTimeout(resolve, 40))
  expect(phone.call.mock.calls).toEqual([['msgFromUniapp', { url: '5.jpg,10.jpg,20.jpg', image: true }]])
})
