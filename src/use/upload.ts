import { baseUrl } from '@/common/request'
import { showLoading, toast } from '@/platform/feedback'
import { openHostedPage, type HostedPage } from '@/platform/hostedPage'
import { compressImage, toDataUrl, type LocalFile } from '@/platform/media'
import { networkType } from '@/platform/network'
import { sendFile } from '@/platform/sendFile'
import { onUnload } from '@/runtime/page'
import type { Photo } from './previewPhotos'

/** A failure in words for the user. */
class UploadFailure extends Error {}

const NO_ANSWER = '当前网络异常，请检查网络确认正常后再重新上传'
const inWords = (error: unknown) => (error instanceof UploadFailure ? error.message : NO_ANSWER)

const LARGEST_VIDEO = 102_500 * 1024
const isVideo = ({ blob }: LocalFile) => blob.type.startsWith('video/')

/** Pictures leave the phone compressed; videos can't be made smaller here. */
async function prepare(file: LocalFile): Promise<LocalFile> {
  if (isVideo(file)) {
    if (file.blob.size > LARGEST_VIDEO) throw new UploadFailure('视频过大， 请压缩后上传')
    return file
  }
  return compressImage(file).catch(() => {
    throw new UploadFailure('图片压缩失败')
  })
}

/** Stores a picture or video and gives its address. Throws after a failure, which the user has been told. */
export async function uploadImg(file: LocalFile): Promise<string> {
  try {
    return await send(await prepare(file), isVideo(file) ? '视频' : '图片')
  } catch (error) {
    toast(inWords(error))
    throw error
  }
}

/** The address of a record's photo, which may have been stored before. The user waits meanwhile. */
export const storeImg = async (photo: Photo): Promise<string> =>
  typeof photo === 'string' ? photo : uploadImg(photo).finally(showLoading('提交中...'))

async function send(file: LocalFile, kind: string): Promise<string> {
  if ((await networkType()) === 'none') throw new UploadFailure('暂无网络，请稍后再试')
  const { status, text } = await sendFile(`${baseUrl()}/android/AcceptPictureServlet2`, file, 120_000)
  if (status === 404) throw new UploadFailure('系统出现404，请联系管理员')
  if (status !== 200) throw new UploadFailure(`${kind}格式错误，请稍后再试`)
  const { code, result } = JSON.parse(text) as { code?: string; result?: string }
  if (code === 'ERROR') throw new UploadFailure(`${kind}过大，请压缩后上传`)
  if (!result) throw new Error('The answer holds no address')
  return result
}

export interface UploadProgress {
  /** Per cent. */
  progress: number
  avaSpeed: number
}
type OnProgress = (progress: UploadProgress, file: LocalFile) => void

/** What the hosted upload page says about one upload: 100 under way, 200 done, anything else failed. */
interface Answer {
  type: 'upload'
  apiKey: string
  status: number
  data?: UploadProgress & { url?: string }
  message?: string
}

/** For one upload, however it goes on; in milliseconds. */
const TIMEOUT = 60_000
/** Before the next attempt. */
const PAUSE = 800

/** A page of the server that stores what it is handed. Nobody sees it. */
function openUploadPage() {
  const listeners = new Map<string, (answer: Answer) => void>()
  const timers: ReturnType<typeof setTimeout>[] = []
  let page!: HostedPage
  const loaded = new Promise<void>((resolve, reject) => {
    page = openHostedPage({
      url: `${baseUrl()}/erpReport/#/upload`,
      onLoad: resolve,
      onError: () => reject(new UploadFailure(NO_ANSWER)),
      onMessage(record) {
        const answer = record as Answer | undefined
        if (answer?.type === 'upload') listeners.get(answer.apiKey)?.(answer)
      },
    })
  })
  loaded.catch(() => {})

  async function upload(file: LocalFile, onProgress?: OnProgress): Promise<string> {
    const { name, blob } = await prepare(file)
    const apiKey = `${Math.random()}-${name}`
    return new Promise((resolve, reject) => {
      timers.push(setTimeout(() => reject(new UploadFailure(NO_ANSWER)), TIMEOUT))
      listeners.set(apiKey, ({ status, data, message }) => {
        if (status === 100) onProgress?.(data!, file)
        else if (status === 200 && data?.url) resolve(data.url)
        else reject(new UploadFailure(message || NO_ANSWER))
      })
      Promise.all([toDataUrl(blob), loaded]).then(([base64Data]) => {
        const record = { base64Data, fileName: name, filePath: name, apiKey }
        page.call('uploadFileByBase64', JSON.stringify(record))
      }, reject)
    })
  }
  function close() {
    // They would hold the photos for a minute.
    timers.forEach(clearTimeout)
    page.close()
  }
  return { upload, close }
}

/**
 * The way of forms and bills. `uploadAll` gives the addresses in the order in which the uploads finish. When one
 * fails, the others are given up; after the last attempt the user is told once, and it throws. It also throws when
 * the page is closed.
 */
export function useUploads() {
  const pageClosed = new Error('The page was closed')
  const closing = new Promise<never>((_, reject) => onUnload(() => reject(pageClosed)))
  closing.catch(() => {})

  async function uploadAll(files: LocalFile[], onProgress?: OnProgress, attempts = 1): Promise<string[]> {
    // On a phone the upload page takes the keyboard: it is there only while files are on their way.
    const page = openUploadPage()
    const addresses: string[] = []
    const uploads = files.map(async (file) => addresses.push(await page.upload(file, onProgress)))
    try {
      await Promise.race([Promise.all(uploads), closing])
      return addresses
    } catch (error) {
      if (error === pageClosed) throw error
      if (attempts <= 1) {
        toast(inWords(error))
        throw error
      }
    } finally {
      page.close()
    }
    await Promise.race([new Promise((resolve) => setTimeout(resolve, PAUSE)), closing])
    return uploadAll(files, onProgress, attempts - 1)
  }

  /** The addresses of a record's photos, of which some may have been stored before. The user waits meanwhile. */
  async function storePhotos(photos: readonly Photo[]): Promise<string[]> {
    const stored = photos.filter((photo) => typeof photo === 'string')
    const taken = photos.filter((photo) => typeof photo !== 'string')
    if (!taken.length) return stored
    const closeLoading = showLoading('图片上传中...')
    return [...stored, ...(await uploadAll(taken).finally(closeLoading))]
  }
  return { uploadAll, storePhotos }
}
