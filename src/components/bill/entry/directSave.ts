import type { Ref } from 'vue'
import type { Envelope } from '@/common/request'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { toast } from '@/platform/feedback'
import { emitAppEvent } from '@/runtime/appEvents'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import type { PrintRequest } from '@/use/print/request'
import { getBtnPower } from '@/use/rights'
import { useSubmit } from '@/use/submit'
import type { CustomerBill } from './customerBill'

/** How a bill can be saved: as a draft that is reviewed later ("A"), or for good. */
export interface SaveWay {
  text: string
  status: 'A' | 'B'
  /** The button that the user needs. */
  right: string
}

/** The way that the user chooses among those he has a right to; the only one isn't asked for. */
export async function chooseWay(ways: readonly SaveWay[], rights: readonly string[]) {
  const allowed = ways.filter(({ right }) => rights.includes(right))
  if (allowed.length < 2) return allowed[0]
  const choices = allowed.map(({ text }) => text)
  const chosen = await openOverlay<string>(ChoiceSheet, { title: '操作', choices })
  return allowed.find(({ text }) => text === chosen)
}

interface DirectSave<A> {
  menuID: number
  rights: Ref<readonly string[]>
  ways: readonly SaveWay[]
  send(status: SaveWay['status']): Promise<Envelope<A>>
  /** How the saved bill is printed, and how many pages close then. */
  print(answer: A): PrintRequest
}

/** Saves a bill that carries no money from its entry page. */
export function useDirectSave<A>(bill: CustomerBill, { menuID, rights, ways, send, print }: DirectSave<A>) {
  let status: SaveWay['status'] = 'A'
  const mayPress = () => ways.filter(({ right }) => rights.value.includes(right)).length

  const submission = useSubmit<A>({
    check: () => undefined,
    describe: () => bill.cart.value.customerName ?? '',
    unanswered: bill.unanswered,
    async ask() {
      const way = await chooseWay(ways, rights.value)
      if (!way) return false
      status = way.status
      if (mayPress() > 1) return true
      return confirm({ title: '操作', text: '你确定要提交么？', confirmText: '提交', closeOnOverlay: false })
    },
    send: () => send(status),
    saved: bill.finish,
    async leave(answer) {
      const request = print(answer)
      emitAppEvent('updateSign', { msg: '页面更新' })
      await new Promise((resolve) => setTimeout(resolve, 1200))
      await navigateToPrint(request)
      submission.again()
    },
  })

  return async () => {
    // No right may also mean that the rights could not be read.
    if (!mayPress()) rights.value = await getBtnPower('', menuID)
    if (!mayPress()) return toast(`您没有${ways.map(({ text }) => text).join('或')}的权限，请联系管理员`)
    await submission.submit()
  }
}
