import { showLoading, toast } from '@/platform/feedback'
import { copyText } from '@/platform/clipboard'
import { fetchFile } from '@/platform/fetchFile'
import { turnScreen } from '@/platform/orientation'
import { share } from '@/platform/share'
import { navigateTo } from '@/runtime/navigation'
import { readUser } from '@/store/session'
import { choosePhotos, chooseVideo, savePicture } from './photos'
import { noteMenu } from './rights'
import { scanCode } from './scan'
import { uploadImg } from './upload'

/** The page that shows the hosted page. */
export interface Host {
  close(): unknown
  answer(record: object): void
  /** The view that the hosted page says it shows. */
  view: string
  isLandscape?: boolean
  /** Until the user comes back from the app that he shares with. */
  endSharing?: () => void
}

interface Request {
  /** The field of a posted record that asks for it. */
  field: string
  isMeant?(value: any): boolean
  run(value: any, host: Host): unknown
  /** The records behind it are looked at as well. */
  goesOn?: true
}

/** All that hosted pages can ask for; each page accepts some of it. */
const REQUESTS = {
  close: { field: 'close', run: (_, { close }) => close() },
  closeByAction: { field: 'action', isMeant: (value) => value === 'close', run: (_, { close }) => close() },

  save: {
    field: 'save',
    async run(data: string, { answer }) {
      const closeLoading = showLoading('保存图片中...')
      const isSaved = await savePicture(() => toPicture(data), '图片保存成功').finally(closeLoading)
      if (isSaved) answer({ save: true })
    },
  },
  saveQuietly: { field: 'save', run: (data: string) => savePicture(() => toPicture(data), '图片保存成功') },
  saveImage: {
    field: 'saveImage',
    run: ({ imageUrl }: { imageUrl: string }) => savePicture(() => fetchFile(imageUrl), '保存成功'),
    goesOn: true,
  },

  image: { field: 'image', run: (_, host) => uploadPictures(9, host) },
  surImage: { field: 'surImage', run: (count, host) => uploadPictures(Number(count), host) },
  video: { field: 'video', run: (_, host) => uploadVideo(host) },

  share: {
    field: 'share',
    run(options: ShareOptions, host) {
      host.endSharing = showLoading('分享中，请稍后...')
      return shareOut(options).finally(host.endSharing)
    },
  },
  shareQuietly: { field: 'share', run: (options: ShareOptions) => shareOut(options) },

  scan: { field: 'scanType', isMeant: hasItems, run: scan, goesOn: true },
  scanAlone: { field: 'scanType', isMeant: hasItems, run: scan },

  copy: {
    field: 'setClipboardData',
    run: ({ data, success = '', fail = '' }: { data: string; success?: string; fail?: string }) =>
      copyText(data).then(
        () => toast(success),
        () => toast(fail),
      ),
  },

  fullscreen: {
    field: 'fullscreen',
    run(_, host) {
      host.isLandscape = true
      return turnScreen('landscape')
    },
  },
  unFullscreen: {
    field: 'unFullscreen',
    run(_, host) {
      host.isLandscape = false
      return turnScreen('portrait')
    },
  },
  noticePageName: { field: 'noticePageName', run: (name: string, host) => void (host.view = name) },

  customerBills: { field: 'toVisitBillDetail', run: openCustomerBills },
  bill: {
    field: 'navto',
    async run({ billNo }: { billNo: string }) {
      const page = await navigateTo('pages/report/visitBillDetail')
      page.emit('billDetail', { billNo })
    },
    goesOn: true,
  },
  /** The training site leads into the app's own pages around it, and nowhere else. */
  lesson: {
    field: 'navigateTo',
    isMeant: (target) => /^\/?pages\/message\//.test(target),
    run: (target: string) => navigateTo(target),
  },
} satisfies Record<string, Request>

export type RequestName = keyof typeof REQUESTS

/**
 * Does what a hosted page asks for: one record or a list of them. The first accepted request that a record holds
 * decides what the record means.
 */
export function handleMessage(message: unknown, accepted: readonly RequestName[], host: Host) {
  const requests = accepted.map((name): Request => REQUESTS[name])
  for (const record of [message].flat() as (Record<string, unknown> | null | undefined)[]) {
    const request = requests.find(({ field, isMeant = Boolean }) => isMeant(record?.[field]))
    if (!request) continue
    void request.run(record![request.field], host)
    if (!request.goesOn) return
  }
}

function hasItems(value: unknown) {
  return Array.isArray(value) && value.length > 0
}

/** Base64 image data, with or without its "data:" head. */
async function toPicture(data: string): Promise<Blob> {
  const image = new Image()
  image.src = data.startsWith('data:image/') ? data : `data:image/png;base64,${data}`
  await image.decode()
  return (await fetch(image.src)).blob()
}

/** The uploads run side by side; the addresses stand in the order in which they finish. */
async function uploadPictures(count: number, { answer }: Host) {
  const pictures = await choosePhotos({ count })
  if (!pictures.length) return
  const closeLoading = showLoading('图片上传中...')
  const addresses: string[] = []
  try {
    await Promise.all(pictures.map(async (picture) => addresses.push(await uploadImg(picture))))
    answer({ url: addresses.join(','), image: true })
  } catch {
    // The upload has told the user. The hosted page waits for all pictures or none.
  } finally {
    closeLoading()
  }
}

async function uploadVideo({ answer }: Host) {
  const video = await chooseVideo()
  if (!video) return
  const closeLoading = showLoading('视频上传中...')
  try {
    answer({ url: await uploadImg(video), video: true })
  } catch {
    // The upload has told the user.
  } finally {
    closeLoading()
  }
}

/** What the hosted pages hand over to share, as far as a phone's share sheet knows it. */
interface ShareOptions {
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
}

const shareOut = ({ title, summary, href, imageUrl }: ShareOptions) =>
  share({ title, text: summary, url: href || imageUrl }).catch(() => toast('微信分享失败'))

/** The kinds of codes by the names that hosted pages use, and those of the scanner. */
const CODE_FORMATS: Record<string, string> = {
  barCode: 'linear_codes',
  qrCode: 'qr_code',
  datamatrix: 'data_matrix',
  pdf417: 'pdf417',
}

async function scan(kinds: string[], { answer }: Host) {
  const formats = kinds.flatMap((kind) => CODE_FORMATS[kind] ?? [])
  const text = await scanCode({ formats: formats.length ? formats : undefined })
  if (text) answer({ url: text, code: true })
}

const CUSTOMER_BILLS_MENU = 79

async function openCustomerBills({ text, value }: { text: string; value: string }) {
  noteMenu(CUSTOMER_BILLS_MENU)
  const page = await navigateTo('pages/report/visitBillDetail?type=2')
  page.emit('billDetail', {
    billNo: '',
    title: '历史单据',
    salesmanID: readUser()?.id,
    customerID: value,
    customerName: text,
    current: 0,
    billType: 'CXD',
  })
}
