import type { SavedBill } from '@/api/bills'
import type { ByBillType } from '@/domain/bill/billType'
import type { BeforeCopy, Operation, Operations } from '@/use/bill'
import { copyComposite, copyPart } from './compositeBill/savedBill'
import { copyFee } from './fee/savedFee'
import { copyMeetingOrder } from './orderMeeting/savedOrder'
import { copyPurchase, reviewPurchase } from './purchase/savedPurchase'
import { changeDelivery, copySalesOrder } from './salesOrder/savedOrder'
import { copyTransfer, editTransfer } from './transfer/savedTransfer'
import { copySale } from './vehicleSale/savedSale'
import { copyOrder, editOrder } from './visitOrder/savedOrder'

/** The words of a bill's menu that lead into the entry page of its kind. */
type TemplateWord = '复制' | '编辑' | '转单' | '审核'

/**
 * Fills the entry page with a saved bill, and opens it. Each function says which record it reads. A copy does what has
 * to come `first` once the user has agreed to everything that it replaces.
 */
type Begin = (bill: any, first?: BeforeCopy) => Promise<unknown>

/** What wasn't written as a part of a composite bill is sold from a vehicle. */
const sale = {
  复制: (bill: SavedBill, first?: BeforeCopy) => (bill.synthesizeBillNo ? copyPart : copySale)(bill, first),
}
const order = { 复制: copySalesOrder, 转单: changeDelivery }
const purchase = { 复制: copyPurchase, 审核: reviewPurchase }

type Templates = Partial<Record<TemplateWord, Begin>>
/** No bill of this type begins another one. */
const NONE: Templates = {}

/** What each bill can begin. */
const TEMPLATES: ByBillType<Templates> = {
  ZHD: { 复制: copyComposite },
  XSD: sale,
  XST: sale,
  CHD: sale,
  HHD: sale,
  XSY: order,
  XTY: order,
  HDD: order,
  CHDD: order,
  FX: { 复制: copyOrder, 编辑: editOrder },
  DH: { 复制: copyOrder, 编辑: editOrder },
  FYD: { 复制: copyFee },
  DHD: { 复制: copyMeetingOrder },
  CGD: purchase,
  CGT: purchase,
  DBD: { 复制: copyTransfer, 编辑: editTransfer },
  PKD: NONE,
  TZD: NONE,
  SKD: NONE,
  SKJ: NONE,
  JHD: NONE,
  JRD: NONE,
  JOD: NONE,
  FHD: NONE,
  FOD: NONE,
  CXD: NONE,
  WLTF: NONE,
  WLHS: NONE,
}

const withoutMissing = (bill: object) =>
  Object.fromEntries(Object.entries(bill).filter(([, value]) => value !== undefined))

type GoOn = () => Promise<unknown>

/** Leads a copy to where nothing stands against it any more. Answers how it goes on; nothing when the user declined. */
const prepared = (copy: Begin, bill: unknown) =>
  new Promise<GoOn | undefined>((resolve, reject) => {
    const first = () =>
      new Promise<void>((done) =>
        resolve(() => {
          done()
          return copying
        }),
      )
    const copying = copy(bill, first)
    copying.then(() => resolve(undefined), reject)
  })

/** Undoes a bill whose copy can take its place, and only then goes on with the copy. */
function undoneAndCopied<B>(undo: Operation<B>, copy: Begin): Operation<B> {
  let goOn: GoOn | undefined
  return {
    ...undo,
    async run(bill) {
      goOn = await prepared(copy, bill)
      return goOn ? undo.run(bill) : false
    },
    then: () => goOn?.(),
  }
}

/**
 * What can be done with a bill, and what begins with it. "红冲并复制" undoes the bill and goes on with its copy.
 * `listed`: what only the row in the list told of the bill.
 */
export function withTemplates<B extends object>(
  billType: string,
  operations: Operations<B>,
  listed?: object,
): Operations<B> {
  const templates = TEMPLATES[billType] ?? {}
  const withRow =
    (begin: Begin): Begin =>
    (bill: B, first) =>
      begin({ ...listed, ...withoutMissing(bill) }, first)
  const begins = Object.entries(templates).map(([word, begin]) => [
    word,
    { run: (bill: B) => withRow(begin)(bill).then(() => false) },
  ])
  const copy = templates.复制 && withRow(templates.复制)
  const copies = Object.entries(copy ? operations : {}).map(([word, operation]) => [
    `${word}并复制`,
    undoneAndCopied(operation!, copy!),
  ])
  return { ...operations, ...Object.fromEntries([...begins, ...copies]) }
}
