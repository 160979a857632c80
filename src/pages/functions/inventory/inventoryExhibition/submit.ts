import { computed } from 'vue'
import type { BillId } from '@/api/bills'
import { saveCount } from '@/api/stocktaking'
import type { useOlderCount } from '@/business/stocktaking/olderCount'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { sentCount } from '@/domain/stocktaking'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { readPower } from '@/store/session'
import { leaveSaved } from '@/use/print/leaveSaved'
import { askRights, printTypeAfterSave } from '@/use/rights'
import { useSubmit } from '@/use/submit'

const PRINT = '9'
const DRAFT = '提交草稿'
const POST = '直接记账'

/** Saves what was counted, as a draft or for good. */
export function useOlderSubmit({ count, change, finish }: ReturnType<typeof useOlderCount>) {
  const rights = askRights()
  let isPosted = false

  return useSubmit<BillId>({
    check: () => (count.value.list.length ? undefined : '无数据，请先选择商品'),
    describe: () => `${count.value.warehouseName ?? ''}盘点${count.value.list.length}行`,
    unanswered: computed({
      get: () => count.value.unanswered,
      set: (unanswered) => change({ unanswered }),
    }),
    async ask() {
      if (readPower().isRecordInvCheck === 'Y') {
        const way = await openOverlay<string>(ChoiceSheet, { title: '操作', choices: [DRAFT, POST] })
        isPosted = way === POST
        return !!way
      }
      isPosted = false
      return confirm({
        title: '提交',
        text: '是否将已盘列表中的商品提交？',
        confirmText: '提交',
        closeOnOverlay: false,
      })
    },
    send() {
      const { list, unanswered: _, ...head } = count.value
      const isEdit = head.type === 2 && !!head.isEdit
      return saveCount({ ...head, ...sentCount(list) }, { isPosted, isEdit })
    },
    saved: finish,
    leave: async (saved) =>
      leaveSaved({
        ...saved,
        // The page of the saved count closes, too.
        delta: count.value.type === 2 ? 3 : 2,
        printType: await printTypeAfterSave(rights, PRINT),
      }),
  })
}
