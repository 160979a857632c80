/*
 * Runs the form for a revisit to an agreement, with a remark and photos. The agreement arrives
 * over the page's channel, and with it a kept draft, unless the revisit is only shown. On
 * submitting, the photos are stored first, then the entries are checked, and only then is the
 * record saved; each step that fails ends the sending.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { saveRevisit, type AgreementRef } from '@/api/agreements'
import { useChain } from '@/business/agreement/operations'
import { headlineOf } from '@/business/agreement/terms'
import { num, type Figure } from '@/domain/bill/units'
import { showLoading, toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'
import { usePage } from '@/runtime/page'
import { useNewRecord } from '@/use/newRecord'
import { usePlace } from '@/use/place'
import { useSend } from '@/use/send'

type Agreement = Partial<AgreementRef> & { huiFangIsMust?: Figure }

/** The field that stores photos as they are taken. */
interface PhotoField {
  isUploading: boolean
  hasFailed: boolean
}

/** What somebody finds who looks whether a display still stands; one that `isSaved` is only read. */
export function useRevisit(isSaved: boolean, field: () => PhotoField | null) {
  const { channel } = usePage()
  const { back, tell } = useChain()
  const agreement = shallowRef<Agreement>({})
  const remark = ref('')
  const photos = ref<string[]>([])

  const record = useNewRecord({
    key: 'agreementRevisitDraft',
    name: '回访',
    about: () => agreement.value.id,
    typed: () => ({ remark: remark.value, photos: photos.value }),
    look() {
      const { id, agreementNumber } = agreement.value
      return navigateTo('/pages/functions/contract/cashDetail', { id, agreementNumber, state: 1 })
    },
    tell,
  })

  channel.on('defaultParams', (given?: Agreement) => {
    if (!given) return
    // The agreement is set before the draft begins, because `record` reads its id through `about`.
    agreement.value = given
    // A saved revisit takes up no draft, which would otherwise overwrite what is shown.
    const kept = isSaved ? undefined : record.begin(given.id)
    if (kept) [remark.value, photos.value] = [kept.remark, kept.photos]
  })

  const place = usePlace()
  if (!isSaved) void place.locate()
  /** Written into each photo. */
  const locationInfo = computed(() => {
    const agreementTheme = headlineOf(agreement.value)
    // The theme is left out altogether when the agreement yields no headline.
    return { ...place.info, ...(agreementTheme && { agreementTheme }) }
  })

  /** Whether all photos are stored; one that has failed is for the user to send again or to remove. */
  async function storePhotos() {
    // A failure ends the wait even while other photos are uploading, since the user has to act on
    // it anyway. Without a field there is nothing to wait for.
    const isSettled = () => !field()?.isUploading || field()!.hasFailed
    if (!isSettled()) {
      const closeLoading = showLoading('图片上传中...')
      // The watcher reacts to changes only; the test before it is needed, or photos already
      // settled would keep this waiting.
      await new Promise<void>((resolve) => watch(isSettled, () => resolve(), { once: true }))
      closeLoading()
    }
    if (field()?.hasFailed) toast('有图片上传失败，请重新上传或删除')
    return !field()?.hasFailed
  }
  function complaint() {
    if (!photos.value.length && !remark.value) return '请输入回访情况'
    // A remark alone is enough unless the agreement demands a photo.
    if (num(agreement.value.huiFangIsMust) === 1 && !photos.value.length) return '请至少拍一张照片'
  }

  const { isBusy, send } = useSend({ success: '提交成功', back, done: () => tell() })
  return {
    agreement,
    remark,
    photos,
    locationInfo,
    isBusy,
    submit: () =>
      send(async () => {
        if (!(await storePhotos())) return false
        const problem = complaint()
        if (problem) {
          toast(problem)
          return false
        }
        // Joined only after `storePhotos`, so that photos finished during the wait are included.
        const picture = photos.value.join(',')
        const found = { id: agreement.value.id!, remark: remark.value, ...(picture && { picture }) }
        return record.save(() => saveRevisit(found))
      }),
  }
}
