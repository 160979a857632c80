import type { ShallowRef } from 'vue'
import type { Envelope } from '@/common/request'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { markPlace } from '@/runtime/stack'
import { hold } from '@/runtime/waiting'
import type { Photo } from '@/use/previewPhotos'
import { leaveSaved } from '@/use/print/leaveSaved'
import type { PrintRequest } from '@/use/print/request'
import { printTypeAfterSave, useRights, type Rights } from '@/use/rights'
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
async function chooseWay(ways: readonly SaveWay[], rights: readonly string[]) {
  const allowed = ways.filter(({ right }) => rights.includes(right))
  if (allowed.length < 2) return allowed[0]
  const choices = allowed.map(({ text }) => text)
  const chosen = await openOverlay<string>(ChoiceSheet, { title: '操作', choices })
  return allowed.find(({ text }) => text === chosen)
}

interface DirectSave<A> {
  menuID: number
  /** The user's buttons in this menu, where the page has asked for them. */
  rights?: Rights
  ways: readonly SaveWay[]
  /** What becomes of the bill of a user who has none of the buttons; without it he can't save. */
  otherwise?: SaveWay['status']
  /** The last question, where there is more to ask than whether the bill may go. */
  confirm?(photos: ShallowRef<Photo[]>): Promise<boolean>
  /** `isEdit`: the server has the bill already. */
  send(status: SaveWay['status'], isEdit: boolean, photoUrls: string[]): Promise<Envelope<A>>
  /** The button that lets the user print. */
  printRight?: string
  /** What is printed, and how many pages close then. */
  print(answer: A, isEdit: boolean): PrintRequest
}

/** Saves a bill from its entry page: it carries no money that would have to be settled. */
export function useDirectSave<A>(bill: CustomerBill, page: DirectSave<A>) {
  const { menuID, ways, otherwise, printRight } = page
  const rights = page.rights ?? useRights(menuID)
  const mayPress = () => ways.filter(({ right }) => rights.value.includes(right)).length
  let status: SaveWay['status'] = 'A'
  let isEdit = false

  const submission = useSubmit<A>({
    check: () => undefined,
    describe: () => bill.cart.value.customerName ?? '',
    unanswered: bill.unanswered,
    async ask(): Promise<boolean | undefined> {
      const chosen = mayPress() ? (await chooseWay(ways, rights.value))?.status : otherwise
      if (!chosen) return false
      status = chosen
      if (page.confirm) return page.confirm(submission.photos)
      if (mayPress() > 1) return true
      return confirm({ title: '操作', text: '你确定要提交么？', confirmText: '提交', closeOnOverlay: false })
    },
    send(photoUrls) {
      isEdit = !!bill.cart.value.billNo
      return page.send(status, isEdit, photoUrls)
    },
    saved: bill.finish,
    async leave(answer) {
      const printType = await printTypeAfterSave(rights, printRight)
      await leaveSaved({ ...page.print(answer, isEdit), printType })
      submission.photos.value = []
      submission.again()
    },
  })

  return async () => {
    const isStillHere = markPlace()
    if (!(await rights.known()) || !isStillHere()) return
    const mayNotSave = () => !mayPress() && !otherwise
    // He may have been given the right since the page opened.
    if (mayNotSave() && (!(await hold(rights.reload())) || !isStillHere())) return
    if (mayNotSave()) return toast(`您没有${ways.map(({ text }) => text).join('或')}的权限，请联系管理员`)
    await submission.submit()
  }
}
