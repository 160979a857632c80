import { createApp, h, nextTick, shallowRef, type Component } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import type { ImageRecord } from '@/domain/imageRecord'
import { toast } from '@/platform/feedback'
import type { LocalFile } from '@/platform/media'
import type { UploadProgress } from '@/use/upload'
import UploadImg from './UploadImg.vue'
import UploadImg4Display from './UploadImg4Display.vue'

const phone = vi.hoisted(() => ({ pickPhotos: vi.fn(), uploadAll: vi.fn(), offerSettings: vi.fn() }))
vi.mock('@/runtime/page')
vi.mock('@/use/permission', () => ({ offerSettings: phone.offerSettings }))
vi.mock('@/platform/feedback', () => ({ toast: vi.fn(), showLoading: () => () => {} }))
vi.mock('@/platform/media', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  pickPhotos: phone.pickPhotos,
  compressImage: async (file: LocalFile) => file,
  toDataUrl: async () => 'data:image/jpeg;base64,AA==',
}))
vi.mock('@/use/upload', () => ({ useUploads: () => ({ uploadAll: phone.uploadAll }) }))
vi.mock('@/use/watermark', () => ({
  getWatermarkV2: async (file: LocalFile) => ({ ...file, url: `marked ${file.url}` }),
}))

const photo = (url: string) => ({ name: url, blob: new Blob(), url }) as LocalFile

/** The uploads in their order, to be answered by the test. */
let uploads: { progress(percent: number): void; store(address: string): void; fail(): void }[]
beforeEach(() => {
  vi.clearAllMocks()
  uploads = []
  phone.pickPhotos.mockImplementation(async () => [photo('new')])
  phone.uploadAll.mockImplementation(
    (_files: LocalFile[], onProgress: (progress: UploadProgress) => void) =>
      new Promise((resolve, reject) =>
        uploads.push({
          progress: (progress) => onProgress({ progress, avaSpeed: 1 }),
          store: (address) => resolve([address]),
          fail: () => reject(new Error()),
        }),
      ),
  )
})

function mount(component: Component, props: () => object) {
  const root = document.createElement('div')
  createApp(() => h(component, props())).mount(root)
  const button = (name: string) =>
    [...root.querySelectorAll('button')].find((each) =>
      `${each.getAttribute('aria-label')} ${each.textContent}`.includes(name),
    )
  return {
    button,
    async tap(name: string) {
      button(name)!.click()
      await settle()
    },
    bar: () => root.querySelector('[role=progressbar]')?.getAttribute('aria-valuenow'),
    shown: () => [...root.querySelectorAll('img')].map((image) => image.getAttribute('src')),
  }
}
async function settle() {
  await new Promise((resolve) => setTimeout(resolve))
  await nextTick()
}

function mountField(first: (LocalFile | string)[], props: object) {
  const photos = shallowRef(first)
  const update = (next: typeof first) => (photos.value = next)
  const field = mount(UploadImg as Component, () => ({
    ...props,
    imgList: photos.value,
    'onUpdate:imgList': update,
  }))
  return { ...field, photos }
}

test('pictures are added until there are enough, and removed', async () => {
  const { photos, tap, button } = mountField(['a', 'b'], { length: 3 })
  await tap('添加图片')
  expect(phone.pickPhotos).toHaveBeenCalledWith(expect.objectContaining({ count: 1 }))
  expect(photos.value).toEqual(['a', 'b', expect.objectContaining({ url: 'new' })])
  expect(button('添加图片')).toBeUndefined()
  await tap('删除图片2')
  expect(photos.value).toEqual(['a', expect.objectContaining({ url: 'new' })])
})

test('a field for the camera waits for the kind of photo', async () => {
  const { tap } = mountField([], { isCamera: true })
  await tap('添加图片')
  expect(toast).toHaveBeenCalledWith('请先选择类型')
  expect(phone.pickPhotos).not.toHaveBeenCalled()
})

test.each([
  [
    'NotAllowedError',
    phone.offerSettings,
    '鹭航通需要在新增编辑图片时访问您的相机权限，是否允许获取您的相机权限？',
  ],
  ['NotFoundError', toast, '打开相机或相册失败，请稍后再试'],
])('after a %s the user is told and nothing is added', async (name, told, text) => {
  phone.pickPhotos.mockRejectedValue(new DOMException('', name))
  const { photos, tap } = mountField([], {})
  await tap('添加图片')
  expect(told).toHaveBeenCalledWith(text)
  expect(photos.value).toEqual([])
})

test('a photo that fails to upload can be sent again, and is listed once it is stored', async () => {
  const { photos, tap, bar, shown } = mountField(['a'], { watermark: '堆头', autoUpload: true })
  await tap('添加图片')
  uploads[0]!.progress(100)
  await settle()
  expect(bar()).toBe('90')
  uploads[0]!.fail()
  await settle()
  expect(photos.value).toEqual(['a'])
  expect(shown()).toEqual(['a', 'marked new'])

  await tap('重新上传')
  uploads[1]!.store('/new.jpg')
  await settle()
  expect(photos.value).toEqual(['a', '/new.jpg'])
  expect(shown()).toEqual(['a', '/new.jpg'])
})

test('a photo removed on its way is not listed', async () => {
  const { photos, tap } = mountField([], { autoUpload: true })
  await tap('添加图片')
  await tap('删除正在上传的图片')
  uploads[0]!.store('/new.jpg')
  await settle()
  expect(photos.value).toEqual([])
})

function mountSlot(image: Partial<ImageRecord>) {
  const reports: string[] = []
  const slot = mount(UploadImg4Display, () => ({
    image,
    onChoose: ({ localUrl, remoteUrl, progress }: ImageRecord) =>
      reports.push(`${localUrl.slice(0, 5)} ${remoteUrl} ${progress}`),
  }))
  return { ...slot, reports }
}

test.each([
  ['a slot of a kind', { picType: '堆头' }, ['data:  0', '/1.jp /1.jpg 100']],
  ['a slot for a prospect', { from: 'intention' }, ['/1.jp /1.jpg 100']],
])('%s reports its photo', async (_, image, expected) => {
  const { reports, tap, button } = mountSlot(image)
  await tap('添加图片')
  uploads[0]!.fail()
  await settle()
  await tap('重新上传')
  uploads[1]!.store('/1.jpg')
  await settle()
  expect(reports).toEqual(expected)
  expect(button('重新上传')).toBeUndefined()
})

test('a photo removed from its slot stays away when its upload ends', async () => {
  const { reports, tap } = mountSlot({ picType: '堆头' })
  await tap('添加图片')
  await tap('删除堆头')
  uploads[0]!.store('/1.jpg')
  await settle()
  expect(reports).toEqual(['data:  0', '  0'])
})
