import { toast } from '@/platform/feedback'
import { mustChooseSource, pickPhotos, pickVideo, type LocalFile, type PickOptions } from '@/platform/media'
import { confirm } from '@/runtime/modal'
import { offerSettings } from './permission'

/** Pictures from the camera or the album, as the user likes; none when he takes back. */
export const choosePhotos = (options: PickOptions & { count: number }): Promise<LocalFile[]> =>
  choose('拍照', options.isCameraOnly, [], (isCameraOnly) => pickPhotos({ ...options, isCameraOnly }))

/** A video from the camera or the album. */
export const chooseVideo = (): Promise<LocalFile | undefined> =>
  choose('录像', false, undefined, (isCameraOnly) => pickVideo({ isCameraOnly }))

async function choose<T>(
  shoot: string,
  isCameraOnly = false,
  nothing: T,
  pick: (isCameraOnly: boolean) => Promise<T>,
): Promise<T> {
  const isCamera =
    isCameraOnly ||
    (mustChooseSource &&
      (await confirm({ text: '请选择来源', confirmText: shoot, cancelText: '从相册选择' })))
  if (isCamera === undefined) return nothing
  try {
    return await pick(isCamera)
  } catch (error) {
    if ((error as Error).name !== 'NotAllowedError') toast('打开相机或相册失败，请稍后再试')
    else await offerSettings('鹭航通需要在新增编辑图片时访问您的相机权限，是否允许获取您的相机权限？')
    return nothing
  }
}
