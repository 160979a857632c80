import type { BillId } from '@/api/bills'
import type { Envelope } from '@/common/request'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import { hasMenuRights } from '@/domain/edition'
import { confirm } from '@/runtime/modal'
import { openOverlay } from '@/runtime/overlay'
import { readPower, readUserType } from '@/store/session'
import type { Rights } from '@/use/rights'

/** The buttons of a transfer by which rights are given. */
export const PRINT_SAVED = '9'
const POST = '6'
const DRAFT_WAY = '提交草稿'
const POST_WAY = '直接记账'

/** Whoever may post is asked each time; the others save drafts, which the office approves. */
async function mayPost(rights: Rights) {
  if (hasMenuRights(readPower())) return (await rights.known())?.includes(POST)
  return !['003', '004'].includes(readUserType() ?? '')
}

/** How a transfer is saved: "A" as a draft, "B" posted. Nothing when the user thinks again, or his rights can't be read. */
export async function chooseWay(rights: Rights): Promise<'A' | 'B' | undefined> {
  const isAsked = await mayPost(rights)
  if (!isAsked) return isAsked === false ? 'A' : undefined
  const chosen = await openOverlay<string>(ChoiceSheet, { title: '操作', choices: [DRAFT_WAY, POST_WAY] })
  if (!chosen) return undefined
  return chosen === POST_WAY ? 'B' : 'A'
}

/** The server wants to hear once more that the transfer is meant so. */
const EARLY_WARNING = '100'

/** Sends a transfer, and once more when the user goes on in spite of a warning. */
export async function sendWarned(
  send: (isEarlyWarn: '0' | '1') => Promise<Envelope<BillId>>,
): Promise<Envelope<BillId>> {
  const answer = await send('0')
  if (String(answer.code) !== EARLY_WARNING) return answer
  const question = { title: '提示', text: answer.message ?? '', confirmText: '继续' }
  return (await confirm(question)) ? send('1') : answer
}
