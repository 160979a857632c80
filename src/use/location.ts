import { toGcj02 } from '@/domain/gcj02'
import { showLoading, toast } from '@/platform/feedback'
import { locate, type Point } from '@/platform/location'
import { offerSettings } from './permission'

let isRefusalTold = false

/**
 * Where the phone is, as Chinese maps and the server count (GCJ-02).
 * "定位中..." stays until `use` is done with the point. Without a fix `onFailure` runs, so that a page can go on
 * without a point; after a refused permission neither runs.
 * `isUnasked`: the page looks by itself while the user works. Then nothing stands in his way, and a refusal is told
 * once a run.
 */
export async function getLocationToGaode(
  use?: (point: Point) => unknown,
  onFailure?: () => unknown,
  { isUnasked = false } = {},
): Promise<Point | undefined> {
  const closeLoading = isUnasked ? () => {} : showLoading('定位中...', { isBlocking: false })
  let point: Point
  try {
    point = toGcj02(await locate())
  } catch (error) {
    closeLoading()
    if ((error as Error).name === 'NotAllowedError') {
      const isTold = isUnasked && isRefusalTold
      isRefusalTold = true
      if (!isTold) void offerSettings('鹭航通需要采集客户位置信息获取您的个人位置，是否允许获取您的定位？')
    } else {
      setTimeout(() => toast('获取定位失败，请打开GPS定位服务'), 1000)
      await onFailure?.()
    }
    return undefined
  }
  try {
    await use?.(point)
  } finally {
    closeLoading()
  }
  return point
}
