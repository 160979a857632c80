/*
 * Mounts the share page with server, drawing and album mocked, and goes through two rounds of
 * drawing and saving. The first succeeds; in the second the drawing fails, and the save must end
 * in an error message.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { toast } from '@/platform/feedback'
import { saveToAlbum } from '@/platform/media'
import { makeChannel } from '@/runtime/channel'
import { pageKey } from '@/runtime/page'
import { OpenPage } from '@/runtime/stack'
import { drawPoster } from './drawPoster'
import MyShare from './page.vue'

vi.mock('@/api/referral', () => ({
  findPromoter: async () => ({}),
  findQrCode: async () => '',
  listPosterGrounds: async () => [],
}))
vi.mock('@/platform/feedback', () => ({ toast: vi.fn(), showLoading: () => () => {} }))
vi.mock('@/platform/media', async (original) => ({ ...(await original<object>()), saveToAlbum: vi.fn() }))
vi.mock('./drawPoster')

test('after a failed drawing the former poster is not saved in its place', async () => {
  const root = document.createElement('div')
  const page = new OpenPage({ route: 'pages/set/myShare' }, {}, MyShare, makeChannel().page)
  createApp(MyShare).provide(pageKey, page).mount(root)
  const tap = (text: string) =>
    [...root.querySelectorAll('button')].find((button) => button.textContent!.trim() === text)!.click()
  const lastToast = () => vi.mocked(toast).mock.lastCall?.[0]

  const blob = new Blob(['a poster'])
  // Holds for one call only, so each round sets its own outcome just before the tap.
  vi.mocked(drawPoster).mockResolvedValueOnce(blob)
  tap('分享')
  await vi.waitFor(() => expect(root.querySelector('.poster img')).toBeTruthy())
  tap('保存图片到相册')
  await vi.waitFor(() => expect(lastToast()).toBe('保存成功'))

  vi.mocked(drawPoster).mockRejectedValueOnce(new Error('no memory'))
  tap('分享')
  // Waiting for the message makes sure that the next save comes after the failure, not during the
  // drawing.
  await vi.waitFor(() => expect(root.textContent).toContain('海报生成失败'))
  tap('保存图片到相册')
  await vi.waitFor(() => expect(lastToast()).toBe('保存失败，请稍后再试'))
  // Still the one call of the first round: the toast alone would not prove that the old poster
  // stayed out of the album.
  expect(saveToAlbum).toHaveBeenCalledTimes(1)
})
