import { toast } from '@/platform/feedback'
import {
  mustChooseSource,
  pickPhotos,
  pickVideo,
  saveToAlbum,
  type LocalFile,
  type PickOptions,
} from '@/platform/media'
import { confirm } from '@/runtime/modal'
import { offerSettings } from './permission'
import { useUploads, type UploadProgress } from './upload'

/** Pictures from the camera or the album, as the user likes; none when he takes back. */
export const choosePhotos = async (options: PickOptions & { count: number }): Promise<LocalFile[]> =>
  (await choose('拍照', (isCameraOnly) => pickPhotos({ ...options, isCameraOnly }), options.isCameraOnly)) ??
  []

/** A video from the camera or the album. */
export const chooseVideo = () => choose('录像', (isCameraOnly) => pickVideo({ isCameraOnly }))

async function choose<T>(
  shoot: string,
  pick: (isCameraOnly: boolean) => Promise<T>,
  isCameraOnly = false,
): Promise<T | undefined> {
  const isCamera =
    isCameraOnly ||
    (mustChooseSource &&
      (await confirm({ text: '请选择来源', confirmText: shoot, cancelText: '从相册选择' })))
  if (isCamera === undefined) return
  try {
    return await pick(isCamera)
  } catch (error) {
    if ((error as Error).name !== 'NotAllowedError') toast('打开相机或相册失败，请稍后再试')
    else await offerSettings('鹭航通需要在新增编辑图片时访问您的相机权限，是否允许获取您的相机权限？')
  }
}

/** Whether the picture is in the album now; the user has been told either way. */
export async function savePicture(load: () => Promise<Blob>, success: string): Promise<boolean> {
  try {
    const picture = await load()
    const ending = picture.type.replace(/^image\/(\w+).*/, '$1')
    await saveToAlbum(picture, `${Date.now()}.${ending}`)
    toast(success)
    return true
  } catch (error) {
    if ((error as { code?: unknown }).code !== 'accessDenied') toast('图片保存失败')
    else void offerSettings('鹭航通需要在保存图片时访问您的存储权限，是否允许获取您的存储权限？')
    return false
  }
}

/** Stores one photo and gives its address. Throws after a failure, which the user has been told. */
export function usePhotoUpload({ attempts = 1 } = {}) {
  const { uploadAll } = useUploads()
  return async (photo: LocalFile, onProgress?: (progress: number) => void): Promise<string> => {
    const tell = ({ progress, avaSpeed }: UploadProgress) => {
      // What has arrived may still be refused.
      onProgress?.(progress === 100 ? 90 : progress)
      if (avaSpeed < 0.05) toast('上传速度过慢，请确认网络是否正常')
    }
    const [address] = await uploadAll([photo], tell, attempts)
    return address!
  }
}
