import type { SavedBill } from '@/api/bills'
import type { Operations } from '@/use/bill'
import { copyComposite, copyPart } from './compositeBill/savedBill'
import { copyFee } from './fee/savedFee'
import { copyMeetingOrder } from './orderMeeting/savedOrder'
import { changeDelivery, copySalesOrder } from './salesOrder/savedOrder'
import { copySale } from './vehicleSale/savedSale'
import { copyOrder, editOrder } from './visitOrder/savedOrder'

/** The words of a bill's menu that lead into the entry page of its kind. */
type TemplateWord = '复制' | '编辑' | '转单' | '审核'

/** Fills the entry page with a saved bill, and opens it. Each function says which record it reads. */
type Begin = (bill: any) => Promise<unknown>

/** What wasn't written as a part of a composite bill is sold from a vehicle. */
const sale = { 复制: (bill: SavedBill) => (bill.synthesizeBillNo ? copyPart : copySale)(bill) }
const order = { 复制: copySalesOrder, 转单: changeDelivery }

/** The bills that can begin another one, by type. A word without a function says that it isn't ready. */
const TEMPLATES: Partial<Record<string, Partial<Record<TemplateWord, Begin>>>> = {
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
}

/**
 * What can be done with a bill, and what begins with it. "红冲并复制" undoes the bill and goes on with its copy;
 * where there is no copy yet, it undoes nothing either. `listed`: what only the row in the list told of the bill.
 */
export function withTemplates<B>(
  billType: string,
  operations: Operations<B>,
  listed?: object,
): Operations<B> {
  const templates = TEMPLATES[billType] ?? {}
  const withRow = (begin: Begin) => (bill: B) => begin({ ...listed, ...bill })
  const begins = Object.entries(templates).map(([word, begin]) => [
    word,
    { run: (bill: B) => withRow(begin)(bill).then(() => false) },
  ])
  const copy = templates.复制 && withRow(templates.复制)
  const copies = Object.entries(copy ? operations : {}).map(([word, operation]) => [
    `${word}并复制`,
    { ...operation, then: copy },
  ])
  return { ...operations, ...Object.fromEntries([...begins, ...copies]) }
}
