import { computed, shallowRef } from 'vue'
import { readStored, writeStored } from '@/platform/storage'
import { emitAppEvent } from '@/runtime/appEvents'
import { onUnload } from '@/runtime/page'

const KEY = 'unansweredReceipts'
type Receipts = Record<string, string>

/**
 * What was sent for an order without an answer. Nobody may deliver it or sign for it again before the list has been
 * read anew.
 */
export function useUnansweredOrder(billNo: string) {
  const receipts = shallowRef(readStored<Receipts>(KEY) ?? {})
  onUnload(() => {
    if (receipts.value[billNo]) emitAppEvent('updateSign', { msg: '页面更新' })
  })
  return computed<string | undefined>({
    get: () => receipts.value[billNo],
    set(text) {
      const { [billNo]: _, ...others } = readStored<Receipts>(KEY) ?? {}
      receipts.value = text ? { ...others, [billNo]: text } : others
      writeStored(KEY, receipts.value)
    },
  })
}
