/*
 * Takes the cart to a receipt on the print page. The check runs first, so a cart with a problem
 * ends in a toast and no request is sent; otherwise the body is built, sent for a preview, and the
 * answer passed on.
 */
import { previewComposite } from '@/api/printing'
import type { CompositeCart } from '@/domain/bill/compositeCart'
import type { BillPart } from '@/domain/bill/parts'
import { getNowFormatDate } from '@/domain/dates'
import { toast } from '@/platform/feedback'
import { bring } from '@/runtime/waiting'
import { readUser } from '@/store/session'
import { navigateToPrint } from '@/use/print/navigateToPrint'
import { checkoutProblem } from './checkout'
import { printBody } from './printBody'

/** Shows the bill in the cart as a receipt, which can be printed; nothing is saved. */
export async function printCart(cart: CompositeCart, shownParts: readonly BillPart[]) {
  const problem = checkoutProblem(cart, shownParts)
  if (problem) return toast(problem)
  const body = printBody(cart, { today: getNowFormatDate(new Date()), user: readUser() ?? {} })
  const answer = await bring(previewComposite(body))
  if (!answer) return
  // The first element is the head and the rest are details. An empty answer still opens the page,
  // with an empty head.
  const [templateHeadData = {}, ...templateDetailData] = answer
  await navigateToPrint({
    billType: 'ZHD',
    isHasData: true,
    isPrintBtn: true,
    templateHeadData,
    templateDetailData,
  })
}
