import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Refusal, type UserCall } from '../route.ts'
import { smallestUnits, type Bill, type CompositeBill, type Draft } from './book.ts'
import { money } from './money.ts'
import type { OwedGoods } from './orderMeets.ts'
import { paymentOf } from './payment.ts'
import { amountOf, postedLines } from './postedLines.ts'
import type { Move } from './stock.ts'

/** The parts of a composite bill: where their lines stand in it, and the warehouses that goods leave and enter. */
const PARTS = [
  { billType: 'XSD', text: '销售', list: 'saleItemList', out: 'saleWarehouseID', into: '' },
  { billType: 'XST', text: '退货', list: 'returnItemList', out: '', into: 'returnWarehouseID' },
  {
    billType: 'CHD',
    text: '换货',
    list: 'exchangeItemList',
    out: 'exchangeWarehouseID',
    into: 'exchangeInWarehouseID',
  },
  { billType: 'HHD', text: '还货', list: 'orderMeetBackItemList', out: 'orderMeetBackWarehouseID', into: '' },
] as const

type PartDraft = Draft & Pick<Bill, 'lines' | 'totalAmt'> & { customerID: string }

/** Writes the bills of a posted composite bill: all of them or, where something is wrong, none. */
export function saveComposite({ company, user, body }: UserCall): CompositeBill {
  const customer = company.customers.find(({ customerID }) => customerID === body.customerID)
  if (!customer) throw new Refusal('请选择客户')
  if (body.billStatus !== 'A' && body.billStatus !== 'B') throw new Refusal('单据状态不正确')
  const { customerID } = customer
  const { billStatus } = body
  const common = {
    date: company.today,
    time: dayjs().format('HH:mm'),
    userID: user.id,
    customerID,
    billStatus,
  }

  const houseID = (field: string, part: string) => {
    if (!field) return undefined
    const house = company.warehouses.find(({ warehouseID }) => warehouseID === String(body[field]))
    if (!house) throw new Refusal(`请选择${part}仓库`)
    return house.warehouseID
  }
  const drafts = PARTS.flatMap(({ billType, text, list, out, into }): PartDraft[] => {
    const lines = postedLines(company, body[list], text)
    if (!lines.length) return []
    // Exchanged and owed goods carry no money.
    const totalAmt = billType === 'XSD' || billType === 'XST' ? amountOf(lines) : 0
    const houses = { outWarehouseID: houseID(out, text), inWarehouseID: houseID(into, text) }
    return [{ ...common, ...houses, billType, lines, totalAmt }]
  })
  if (!drafts.length) throw new Refusal('请添加商品')

  const { draft, total, open } = toSettle(drafts, body)
  if (draft) {
    const payment = paymentOf(company, customerID, body, total)
    Object.assign(draft, payment, { totalAmt: money(draft.totalAmt - payment.discountAmt) })
  }
  moveGoods(company, drafts)

  const bills = drafts.map((each) => company.book.add(each))
  const head = { billStatus, customerID, userID: user.id, remark: String(body.remark ?? ''), bills }
  return company.book.combine(
    {
      ...head,
      pictures: picturesOf(body),
      openBillNo: open && bills[drafts.indexOf(open)]!.billNo,
    },
    company.today,
  )
}

const picturesOf = ({ accessoryList }: UserCall['body']): string[] =>
  (accessoryList ?? []).map(({ picUrl }: { picUrl: unknown }) => String(picUrl))

/**
 * Sales and returns are settled together, on the bill that outweighs the other; or apart, and then one of them
 * stays open.
 */
function toSettle(drafts: readonly PartDraft[], body: UserCall['body']) {
  const [sale, back] = (['XSD', 'XST'] as const).map((type) => drafts.find((each) => each.billType === type))
  if (sale && back && body.isSynthesizePaymentType === 'A')
    return body.paymentBillType === 'B'
      ? { draft: back, total: -back.totalAmt, open: sale }
      : { draft: sale, total: sale.totalAmt, open: back }
  const total = money((sale?.totalAmt ?? 0) - (back?.totalAmt ?? 0))
  return { draft: total < 0 || !sale ? back : sale, total }
}

/** The second part of a bill whose sales and returns are settled apart. */
export function settleOpenPart({ company, body }: UserCall): CompositeBill {
  const composite = company.book.composites.find(({ openBillNo }) => openBillNo && openBillNo === body.billNo)
  const bill = composite?.bills.find(({ billNo }) => billNo === body.billNo)
  if (!composite || !bill) throw new Refusal('单据不存在或已结算')
  const total = bill.billType === 'XST' ? -bill.totalAmt : bill.totalAmt
  const { discountAmt, postings } = paymentOf(company, composite.customerID, body, total)
  Object.assign(bill, { discountAmt, totalAmt: money(bill.totalAmt - discountAmt) })
  company.book.settle(bill, postings)
  composite.openBillNo = undefined
  composite.remark = [composite.remark, body.remark].filter(Boolean).join('；')
  composite.pictures.push(...picturesOf(body))
  return composite
}

/** Undoes some or all bills of a composite bill: goods, owed goods and balances are as before. */
export function strike(company: Company, composite: CompositeBill, bills: readonly Bill[]) {
  moveGoods(company, bills, -1)
  for (const bill of bills) company.book.remove(bill)
  composite.bills = composite.bills.filter((bill) => !bills.includes(bill))
  if (!composite.bills.length) composite.billStatus = 'D'
}

function moveGoods(company: Company, bills: readonly (PartDraft | Bill)[], sign: 1 | -1 = 1) {
  const owed = owedAfter(company, bills, sign)
  company.stock.move(bills.flatMap((bill) => movesOf(company, bill, sign)))
  for (const [item, qty] of owed) item.qty = qty
}

function movesOf({ warehouses }: Company, bill: PartDraft | Bill, sign: 1 | -1): Move[] {
  const houseOf = (id?: string) => warehouses.find(({ warehouseID }) => warehouseID === id)
  const [out, into] = [houseOf(bill.outWarehouseID), houseOf(bill.inWarehouseID)]
  return bill.lines.flatMap((line): Move[] => {
    const { goods, productionDate } = line
    const qty = sign * money(smallestUnits(line))
    const backDate = out ? line.returnProductionDate : productionDate
    return [
      ...(out ? [{ warehouse: out, goods, qty: -qty, productionDate }] : []),
      ...(into ? [{ warehouse: into, goods, qty, productionDate: backDate }] : []),
    ]
  })
}

/** What is still owed of the goods that these bills hand over. */
function owedAfter({ orderMeets }: Company, bills: readonly (PartDraft | Bill)[], sign: 1 | -1) {
  const left = new Map<OwedGoods, number>()
  for (const { billType, customerID, lines } of bills) {
    if (billType !== 'HHD') continue
    for (const line of lines) {
      const { goods, isLargess, salOrderMeetID } = line
      const item = orderMeets
        .get(customerID!)
        ?.find((meet) => meet.salOrderMeetID === salOrderMeetID)
        ?.items.find((each) => each.goods === goods && each.isLargess === isLargess)
      const qty = item && money((left.get(item) ?? item.qty) - sign * smallestUnits(line))
      if (!item || qty! < 0) throw new Refusal(`余货不足：${goods.itemName}`)
      left.set(item, qty!)
    }
  }
  return left
}
