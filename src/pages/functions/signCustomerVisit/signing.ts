import { ref, type Ref } from 'vue'
import {
  findOpenVisit,
  signIn,
  signOut,
  type OpenVisit,
  type SigningIn,
  type VisitedShop,
} from '@/api/visits'
import { countPhotos, countRated } from '@/business/visit/drafts'
import { isSameId } from '@/domain/values'
import { showLoading, toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { redirectTo } from '@/runtime/navigation'
import { onBackPress, usePage } from '@/runtime/page'
import { markPlace } from '@/runtime/stack'
import { hold } from '@/runtime/waiting'
import { readPower } from '@/store/session'
import { readVisitNumber, visitBegun, visitEnded, visitFound } from '@/store/visit'
import { choosePhotos, usePhotoUpload } from '@/use/photos'
import { usePlace } from '@/use/place'
import { getWatermarkV2 } from '@/use/watermark'
import { hasUnsentLines } from './bills'

interface Signing {
  shop: Ref<VisitedShop | undefined>
  openVisit: Ref<OpenVisit | undefined>
  /** What the shop's card is asked with; the place of the last attempt stays in it. */
  params: Omit<SigningIn, 'customerID' | 'customerName'>
  takePhotos(): unknown
  rate(): unknown
}

/** Signing in at a shop and out again. A second tap does nothing until the first one has come to its end. */
export function useSigning({ shop, openVisit, params, takePhotos, rate }: Signing) {
  const page = usePage()
  const place = usePlace()
  const uploadPhoto = usePhotoUpload()
  const isBusy = ref(false)

  /** Until the answer nobody may go on to another shop. */
  let isSending = false
  onBackPress(() => isSending)
  async function send<T>(call: () => Promise<T>) {
    isSending = true
    return call().finally(() => (isSending = false))
  }

  async function sign() {
    const visited = shop.value
    if (!visited || isBusy.value) return
    if (openVisit.value && !isSameId(openVisit.value.customerID, visited.id)) return toast('已有签到客户')
    isBusy.value = true
    await (visited.isSigned === 'N' ? begin(visited) : leave(visited)).catch(() => {})
    isBusy.value = false
  }

  async function begin(visited: VisitedShop) {
    const question = { text: '今天已经拜访过，是否继续拜访？', confirmText: '继续' }
    if (visited.isTodayVisited === 'Y' && !(await confirm(question))) return
    const distance = await hold(place.distanceTo(visited))
    if (distance === undefined) return
    Object.assign(params, place.point, { offsetDistance: distance, image: undefined })

    const { isPhotoSignIn, isAllowOffsetDistance, offsetDistance } = readPower()
    if (isPhotoSignIn === 'Y') {
      const isStillHere = markPlace()
      params.image = await takeEntryPhoto(visited)
      if (!params.image || !isStillHere()) return
    }
    const limit = Number(offsetDistance)
    if (limit > 0 && isAllowOffsetDistance === 'Y' && distance > limit) return toast('超出签到偏差距离')

    const { id, customerName } = visited
    const visit = await send(() => signIn({ ...params, customerID: id, customerName }).catch(findBegun(id)))
    visitBegun(visit, id)
    openVisit.value = { ...visit, billNo: visit.vehicleNo, customerID: id, customerName }
    shop.value = { ...shop.value!, isSigned: 'Y' }
    page.channel.emit('signonSuccess', { id })
  }

  /** The visit may have begun though its answer was lost: then it is open on the server. */
  const findBegun = (customerID: string) => async (error: unknown) => {
    const visit = await findOpenVisit({})
    if (!visit || !isSameId(visit.customerID, customerID)) throw error
    toast('')
    return { ...visit, vehicleNo: visit.billNo }
  }

  /** The address of a photo that shows the shop; none when the user took back, or has been told why. */
  async function takeEntryPhoto({ customerName }: VisitedShop) {
    const [original] = await choosePhotos({ count: 1, isCameraOnly: true })
    if (!original) return
    const closeLoading = showLoading('照片上传中...')
    try {
      const facts = { picType: '进店照', customerName, locationInfo: place.info }
      const photo = await getWatermarkV2(original, facts, { isSilent: true }).catch((error: unknown) => {
        toast('照片无法读取，请重新拍照')
        throw error
      })
      const address = await uploadPhoto(photo)
      toast('照片上传成功')
      return address
    } catch {
      return undefined
    } finally {
      closeLoading()
    }
  }

  async function leave(visited: VisitedShop) {
    const ask = (text: string) => confirm({ title: '提示', text })
    const photos = countPhotos(visited.id)
    if (photos) {
      if (await ask(`你有${photos}张未上传的图片，请先上传后再签退。`)) await takePhotos()
      return
    }
    if (countRated(visited.id)) {
      if (await ask('拜访评分未提交，请先提交再签退~')) await rate()
      return
    }
    if (!(await ask(hasUnsentLines(visited) ? '你有未提交的单据，确定要签退吗？' : '确定要签退吗？'))) return
    await end(visited)
  }

  async function end(visited: VisitedShop) {
    const closeLoading = showLoading('签退中...')
    try {
      await send(() => signOut(readVisitNumber(visited.id) ?? '').catch(checkEnded(visited.id)))
      shop.value = { ...visited, isSigned: 'N' }
      openVisit.value = undefined
      visitEnded()
      // The work-bench has opened this page in place of the list of shops.
      await (Number(page.query.isSignedIn) === 1
        ? redirectTo(page, '/pages/functions/signList')
        : page.close())
    } finally {
      closeLoading()
    }
  }

  /** The visit may have ended though the answer was lost, and can't be ended twice. */
  const checkEnded = (customerID: string) => async (error: unknown) => {
    const visit = await findOpenVisit({})
    if (visit && isSameId(visit.customerID, customerID)) {
      // The next try has the right number.
      visitFound(visit)
      throw error
    }
    toast('')
  }

  return { isBusy, sign }
}
