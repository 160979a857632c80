/*
 * Mounts the real category page with a mocked server and adds a small category while the supplier
 * list is still pending. The test plays the page that opened it by sending the chosen brand over
 * the channel, then fills in the dialog and inspects what would be sent.
 */
import { createApp, type Component } from 'vue'
import { expect, test, vi } from 'vitest'
import { addCategories, listCategoryTree, listFactories } from '@/api/olderGoodsFile'
import { makeChannel } from '@/runtime/channel'
import { openOverlay } from '@/runtime/overlay'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import BrandDetail from './page.vue'

// Vitest hoists these mocks above the imports, so the page also gets the mocked modules.
vi.mock('@/api/olderGoodsFile')
vi.mock('@/runtime/overlay')

test('a category keeps its supplier when another is added to it before the suppliers have come', async () => {
  // This promise never settles, which keeps the suppliers missing for the whole test.
  vi.mocked(listFactories).mockReturnValue(new Promise(() => {}))
  vi.mocked(listCategoryTree).mockResolvedValue([
    { value: '8', text: '饮料', productFactoryID: '501', subList: [] },
  ])
  vi.mocked(addCategories).mockResolvedValue({ code: 0 })
  const { opener, page: channel } = makeChannel()
  const page = new OpenPage({ route: 'pages/common/brandDetail' }, { isShowAdd: '1' }, BrandDetail, channel)
  const mount = (component: Component, props?: object) => {
    const root = document.createElement('div')
    createApp(component, props as never)
      .provide(pageKey, page)
      .mount(root)
    return root
  }
  // The page draws what lies over it; here it is drawn beside.
  let dialog: HTMLElement
  // Returns a promise of undefined, as if the dialog closed without an answer, and keeps its root
  // for the steps below.
  vi.mocked(openOverlay).mockImplementation(
    async (component, props) => void (dialog = mount(component, props)),
  )

  const root = mount(BrandDetail)
  opener.emit('selectedBrand', { list: [{ value: '8', text: '饮料' }] })
  await vi.waitFor(() => expect(root.textContent).toContain('饮料'))
  root.querySelector<HTMLElement>('[aria-label="添加小类别"]')!.click()
  const name = await vi.waitFor(() => dialog.querySelector<HTMLInputElement>('[placeholder="请输入小类别"]')!)
  name.value = '果汁'
  // Setting the value from code fires no event, so Vue would not notice the text without this one.
  name.dispatchEvent(new Event('input'))
  dialog!.querySelector('form')!.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(addCategories).toHaveBeenCalled())
  const { parent } = vi.mocked(addCategories).mock.lastCall![0] as { parent: object }
  expect(parent).toMatchObject({ id: '8', productFactoryID: '501' })
  // An empty name would take away the one that the server knows.
  expect(parent).not.toHaveProperty('productFactoryName')
})
