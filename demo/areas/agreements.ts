import dayjs from 'dayjs'
import { now, thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import {
  checkGoods,
  checkOpen,
  goodsInRange,
  goodsOf,
  openMoney,
  paidPeriods,
  periodText,
  redeem,
  stateOf,
  stateText,
  unitStateOf,
  type Agreement,
  type Terms,
} from '../company/agreements.ts'
import { isUndone, statusText } from '../company/billKinds.ts'
import { headOf, houseOf, nameOf } from '../company/billTexts.ts'
import {
  ACCOUNTS,
  advanced,
  CASH,
  owed,
  paid,
  type Bill,
  type BillLine,
  type Draft,
} from '../company/book.ts'
import { feeTypesOf } from '../company/fees.ts'
import { qtyText } from '../company/goods.ts'
import { checkRight } from '../company/menus.ts'
import { money, sum } from '../company/money.ts'
import { postedLines } from '../company/postedLines.ts'
import { reviewedBy, strike } from '../company/posting.ts'
import { amountText, printedHead, printedLines } from '../company/printing.ts'
import { struckWith } from '../company/signing.ts'
import { idsIn, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { lineOf } from './billDetail.ts'

const MOBILE = `${BUSINESS}mobile/`
/** The menu "陈列协议", and "历史单据", where bills are struck. */
const [MENU, HISTORY] = [76, 29]
/**
 * The order matters: sizesOf names its sums by their position here.
 */
const SIZES = ['salUnitQty', 'midUnitQty', 'invUnitQty'] as const

/**
 * An absent field becomes an empty text, so that it can be compared and trimmed; 0 stays "0".
 */
const text = (value: unknown) => String(value ?? '')
const lastPart = ({ path }: UserCall) => decodeURIComponent(path.split('/').at(-1)!)
const agreementOf = ({ company, body }: UserCall) => company.agreements.with(body.id)
const agreementIn = (call: UserCall) => call.company.agreements.with(lastPart(call))
/**
 * Outside the states 1 and 6 nothing is open, however few periods are paid. In them, 3 periods
 * with 2 paid leave 1.
 */
const openPeriods = (agreement: Agreement) =>
  [1, 6].includes(stateOf(agreement)) ? agreement.cashPeriod - paidPeriods(agreement) : 0

function recordOf(company: Company, agreement: Agreement) {
  // What is named before `...terms` stays out of the answer: bills, revisits, copies and the raw
  // decision are dropped, while lines and userID return below in another form.
  const { lines, bills: _, revisits: __, copies: ___, decision: ____, userID, ...terms } = agreement
  // An unknown id gives an empty name instead of being left out, so names and ids stay in step.
  const nameIn = (rows: readonly { value: string; text: string }[], ids: readonly string[]) =>
    ids.map((id) => rows.find(({ value }) => value === id)?.text ?? '')
  const count = paidPeriods(agreement)
  // The first payment is itself a period, so the last falls cashPeriod - 1 months later: three
  // periods that begin in January end in March.
  return {
    ...terms,
    customerName: company.customerWith(agreement.customerID).customerName,
    companyName: company.enterpriseName,
    signedName: nameOf(company, userID),
    signedTime: terms.createTime,
    checkState: stateOf(agreement),
    ...{ everyIssue: count, haveNot: terms.cashPeriod - count },
    startAgreementTimeStr: terms.startAgreementTime,
    endAgreementTimeStr: terms.endAgreementTime,
    startCashTimeStr: terms.startCashTime,
    endCashTimeStr: dayjs(terms.startCashTime)
      .add(terms.cashPeriod - 1, 'month')
      .format('YYYY-MM-DD'),
    itemBrandNameList: nameIn(company.financialBrands, terms.itemBrandIDList),
    brandNameList: nameIn(company.categories, terms.brandIDList),
    itemTypeNameList: nameIn(
      company.categories.flatMap(({ children }) => children),
      terms.itemTypeIDList,
    ),
    totalAmt: sum(lines, ({ totalAmt }) => totalAmt),
    detailList: lines.map(lineIn),
  }
}

/**
 * Clients read the quantities of an agreement by names that begin with "cash", so they are given
 * under these as well.
 */
const lineIn = (line: BillLine) => ({
  ...lineOf(line),
  picUrl: '',
  ...{ cashSalQty: line.salUnitQty, cashMidQty: line.midUnitQty, cashInvQty: line.invUnitQty },
})

function list(call: UserCall) {
  const { company, body } = call
  const states = idsIn(body.checkStateS)
  // Two booleans are compared for the state: 1 asks for agreements in state 4, anything else for
  // those in other states. Filters that are left empty let everything through.
  const found = company.agreements.where(
    (agreement) =>
      agreement.customerID === text(body.customerID) &&
      (stateOf(agreement) === 4) === (Number(body.state) === 1) &&
      (!states.length || states.includes(String(stateOf(agreement)))) &&
      (!body.typeID || agreement.typeID === body.typeID) &&
      agreement.agreementNumber.includes(text(body.agreementNumber).trim().toUpperCase()) &&
      agreement.remark.includes(text(body.remark).trim()),
  )
  // Paging goes by `current` and `size`; a `page` that came along is kept from pageOf.
  return { records: pageOf(found, { ...body, page: undefined }).map((each) => recordOf(company, each)) }
}

/** An agreement goes by another id where it is a template. */
const TEMPLATE = 'M'
/**
 * The prefix alone tells the two apart: "M17" is agreement 17 as a template. It has to be cut off
 * before the agreement can be looked up.
 */
const isTemplate = ({ body }: UserCall) => text(body.id).startsWith(TEMPLATE)
const templateOf = ({ company, body }: UserCall) =>
  company.agreements.with(text(body.id).slice(TEMPLATE.length))

/** Who uses a template begins today. */
function templateRecord(company: Company, agreement: Agreement) {
  const { id, agreementDateSum } = agreement
  const later = (months: number) => now().add(months, 'month').format('YYYY-MM-DD')
  // The dates are changed in a copy, so the signed agreement keeps its own. A template over 3
  // months ends three months from today and pays for the first time in one.
  return recordOf(company, {
    ...{ ...agreement, id: TEMPLATE + id, startAgreementTime: company.today },
    ...{ endAgreementTime: later(agreementDateSum), startCashTime: later(1) },
  })
}

const templates = ({ company, body }: UserCall) => {
  const isFound = search(body.keyWords)
  // An agreement is a template as long as it has a template name; emptying the name takes it off
  // this list.
  const found = company.agreements.where(({ templateName }) => !!templateName && isFound(templateName))
  return { records: pageOf(found, { ...body, page: undefined }).map((each) => templateRecord(company, each)) }
}

const positive = (value: unknown, what: string) => {
  const number = Number(value)
  // Written as a negated comparison so that NaN is refused along with zero and negative numbers;
  // Infinity needs its own check.
  if (!(number > 0 && Number.isFinite(number))) throw new Refusal(`${what}不正确`)
  return number
}
/**
 * Anything not written like YYYY-MM-DD gives an empty text, so that a caller can fall back on
 * today with ||.
 */
const day = (value: unknown) => (/^\d{4}-\d\d-\d\d$/.test(text(value)) ? text(value) : '')

/** What a client writes of an agreement. A copy brings the number of the old one along, and is a new one. */
function add({ company, user, body }: UserCall) {
  const { customerID } = company.customerWith(body.customerID)
  // The type must be one of the known fee types, and its name is later taken from there, not from
  // the client.
  const type = feeTypesOf(6003).find(({ value }) => value === text(body.typeID))
  if (!body.headline || !type) throw new Refusal('请填写标题和陈列形式')
  // 1 stands for goods; whatever else comes in means money.
  const cashWay = Number(body.cashWay) === 1 ? 1 : 0
  // Money agreements get 0. With goods, 1 names them with quantities, 2 names a pool, and 3 gives
  // a range of brands and categories.
  const assignWay = (cashWay && Number(body.assignWay)) as Terms['assignWay']
  if (cashWay && ![1, 2, 3].includes(assignWay)) throw new Refusal('请设置兑付内容')
  const cashPeriod = positive(body.cashPeriod, '兑付周期')
  const cashMoney = cashWay ? 0 : positive(body.cashMoney, '每期兑付金额')
  const isNamed = assignWay === 1 || assignWay === 2
  // Lines are stored for ways 1 and 2. A range is worked out from the goods when it is asked for,
  // so it has none.
  const lines = isNamed ? goodsIn(company, body.detailList, assignWay === 1) : []
  if (isNamed && !lines.length) throw new Refusal('请选择兑付商品')
  const range = {
    itemBrandIDList: idsIn(body.itemBrandIDList),
    brandIDList: idsIn(body.brandIDList),
    itemTypeIDList: idsIn(body.itemTypeIDList),
  }
  // A range that holds no goods today is refused, since nothing could be handed over under it.
  if (assignWay === 3 && !goodsInRange(company, range).length) throw new Refusal('指定范围内没有商品')
  // Money agreements store no quantities, even if the client sends some; what can't be read as a
  // number counts as 0.
  const count = (field: string) => (cashWay ? Number(body[field]) || 0 : 0)
  const counts = {
    cashCountSalQty: count('cashCountSalQty'),
    cashCountMidQty: count('cashCountMidQty'),
    cashCountInvQty: count('cashCountInvQty'),
  }
  // In a pool or a range the lines tell no quantities, so the agreement itself must say how much a
  // period holds.
  if (assignWay > 1) positive(counts.cashCountSalQty || counts.cashCountInvQty, '每期兑付数量')
  // Decision 0 waits for approval. The total of a money agreement is worked out, 100 over 3
  // periods giving 300, while for goods it is what the client states. A range is emptied unless
  // way 3 uses it. The remaining checks run while this object is built, so a refusal adds nothing.
  company.agreements.add({
    ...{ customerID, userID: user.id, decision: 0, lines, cashWay, assignWay, cashPeriod, cashMoney },
    ...{ headline: text(body.headline), typeID: type.value, typeName: type.text },
    agreementDateSum: positive(body.agreementDateSum, '协议周期'),
    startAgreementTime: day(body.startAgreementTime) || company.today,
    endAgreementTime: day(body.endAgreementTime),
    startCashTime: day(body.startCashTime) || company.today,
    toloMoney: cashWay ? Number(body.toloMoney) || 0 : money(cashMoney * cashPeriod),
    ...{ display: text(body.display), remark: text(body.remark), accessory: text(body.accessory) },
    huiFangInterval: Number(body.huiFangInterval) || 0,
    huiFangIsMust: Number(body.huiFangIsMust) === 1 ? 1 : 0,
    ...counts,
    ...(assignWay === 3 ? range : { itemBrandIDList: [], brandIDList: [], itemTypeIDList: [] }),
    templateName: Number(body.isTemplate) === 1 ? text(body.templateName) : '',
    createTime: now().format('YYYY-MM-DD HH:mm'),
  })
}

/** The goods that are named; a pool tells no quantities. */
function goodsIn(company: Company, list: unknown, isCounted: boolean): BillLine[] {
  // Anything but a list counts as empty, which add then refuses.
  const rows = (Array.isArray(list) ? list : []) as Record<string, unknown>[]
  if (!isCounted)
    return rows.map(({ itemID }) => ({
      ...{ goods: company.goodsWith(itemID), isLargess: 'Z', totalAmt: 0 },
      ...{ salUnitQty: 0, midUnitQty: 0, invUnitQty: 0 },
    }))
  // Clients write these quantities as cashSalQty and so on, but postedLines is given the names of
  // a bill line: cashSalQty 2 becomes salUnitQty 2.
  const counted = rows.map((row) => ({
    ...row,
    ...{ salUnitQty: row.cashSalQty, midUnitQty: row.cashMidQty, invUnitQty: row.cashInvQty },
  }))
  return postedLines(company, counted, '兑付商品')
}

const operation = (button: string, operate: (call: UserCall, agreement: Agreement) => void) =>
  signedIn((call) => {
    // The right goes by the name of the button, and is checked before the agreement is even looked
    // up.
    checkRight(call, [MENU], button)
    operate(call, agreementOf(call))
  })

const decide = (decision: 1 | 5, button: string) =>
  operation(button, (_, agreement) => {
    // A decision is made once: anything but 0 blocks both approving and voiding, so an approved
    // agreement can be ended by 终止 but no longer voided.
    if (agreement.decision) throw new Refusal(`协议${stateText(agreement)}，不能${button}`)
    Object.assign(agreement, { decision, checkTime: now().format('YYYY-MM-DD HH:mm') })
  })

/** The next period, as a bill of today. */
const draftOf = ({ user, body }: UserCall): Omit<Draft, 'billType'> => ({
  ...thisMinute(),
  userID: user.id,
  visitNo: body.shopSalesBillNo || undefined,
  remark: text(body.remark),
})

/** Paid out, taken off the shop's debts, or kept for it. */
const PAYMENTS: Record<string, (call: UserCall, amount: number, customerID: string) => Partial<Draft>> = {
  1({ body }, amount) {
    const rows = (Array.isArray(body.billPayDetailList) ? body.billPayDetailList : []) as Draft[]
    // Amounts arrive positive and are posted negative, as the money leaves the account. An unknown
    // account or a sum of 0 stops the whole payment.
    const others = (rows as unknown as { accountID: string; payAmt: number }[]).map((row) => {
      if (!ACCOUNTS.some(({ value }) => value === row.accountID)) throw new Refusal('支付账户不存在')
      return paid(row.accountID, -positive(row.payAmt, '支付金额'))
    })
    const cash = money(Number(body.cash))
    // The others are negative, so subtracting them adds: cash 60 and -40 give 60 + 40 = 100.
    // Anything but exactly the amount of the bill is refused.
    if (!(cash >= 0) || money(cash - sum(others, (other) => other.amount)) !== amount)
      throw new Refusal('支付金额与本期兑付金额不符')
    // Cash has a posting of its own ahead of the other accounts.
    return { payType: 'A', postings: [paid(CASH, -cash), ...others] }
  },
  2({ company, body }, amount, customerID) {
    const brandID = brandIn(company, body.financialBrandID)
    // The clearings tell which bills of the brand are paid by the amount; the posting lowers the
    // debt by the same sum. The two must agree.
    const clearings = company.book.debtsPaidBy(customerID, amount, brandID)
    return { payType: 'C', clearings, postings: [owed(-amount, brandID)] }
  },
  3: ({ company, body }, amount) => ({
    ...{ payType: 'A', postings: [advanced(amount, brandIn(company, body.financialBrandID))] },
  }),
}
function brandIn({ financialBrands }: Company, id: unknown) {
  const brand = financialBrands.find(({ value }) => value === text(id))
  // An unknown brand is refused here, before any posting can carry it.
  if (!brand) throw new Refusal('财务品牌不存在')
  return brand.value
}

function payMoney(call: UserCall) {
  const agreement = agreementOf(call)
  // The order of checks decides the message: a closed agreement is refused as such before its
  // amounts are looked at.
  checkOpen(agreement)
  if (agreement.cashWay) throw new Refusal('该协议以商品兑付')
  const totalAmt = money(positive(call.body.payAmt, '本期兑付金额'))
  // With 100 still open, 100 is accepted and 100.01 refused.
  if (totalAmt > openMoney(agreement)) throw new Refusal(`兑付金额大于待兑金额${openMoney(agreement)}元`)
  const pay = PAYMENTS[text(call.body.payState)]
  if (!pay) throw new Refusal('兑付方式不正确')
  // The way of payment adds its payType, postings and clearings to the common part. It is worked
  // out before redeem is called, so a refusal there leaves no bill behind. The bill counts as
  // approved by the user at once.
  redeem(call.company, agreement, {
    ...{ ...draftOf(call), billType: 'FHD', totalAmt, ...reviewedBy(call.user) },
    ...pay(call, totalAmt, agreement.customerID),
  })
}

/** Goods without a quantity may be among them: they are left out of the bill. */
const chosenGoods = ({ company, body }: UserCall): BillLine[] =>
  postedLines(
    company,
    (Array.isArray(body.itemList) ? body.itemList : []).filter((row: Record<string, unknown>) =>
      SIZES.some((size) => Number(row?.[size])),
    ),
    '兑货',
  )

/**
 * FHD hands the goods over now, FOD orders them for later; the checks are the same for both.
 */
const payGoods = (billType: 'FHD' | 'FOD') =>
  signedIn((call) => {
    const { company, user, body } = call
    const agreement = agreementOf(call)
    checkOpen(agreement)
    const lines = chosenGoods(call)
    if (!agreement.cashWay || !lines.length) throw new Refusal('请选择商品')
    if (!houseOf(company, text(body.warehouseID))) throw new Refusal('请选择还货仓库')
    // Has to run before redeem: it refuses goods or quantities that the agreement doesn't allow,
    // such as 3 + 3 units from a pool of 5.
    checkGoods(company, agreement, lines)
    // An order starts in status A and still has to be delivered, while goods handed over are
    // approved by the user at once.
    redeem(company, agreement, {
      ...{ ...draftOf(call), lines, payType: 'B', outWarehouseID: text(body.warehouseID) },
      ...(billType === 'FOD' ? { billType, billStatus: 'A' } : { billType, ...reviewedBy(user) }),
    })
  })

/** What may be handed over in a period, as it lies in a warehouse. */
function goodsToChoose(call: UserCall) {
  const { company, body } = call
  const agreement = agreementOf(call)
  // Looked up by the goods object itself, not by its id, so goodsOf has to give the same objects
  // as the lines hold.
  const own = new Map(agreement.lines.map((line) => [line.goods, line]))
  const all = goodsOf(company, agreement)
  // Without a size the whole choice is sent as one page.
  const page = Number(body.size) > 0 ? pageOf(all, { ...body, page: undefined }) : all
  return {
    records: page.map((goods) => {
      // Goods from a range have no line in the agreement, so they are shown with quantities of 0.
      const none = { goods, isLargess: 'Z', salUnitQty: 0, midUnitQty: 0, invUnitQty: 0, totalAmt: 0 }
      const qty = company.stock.qtyOf(text(body.warehouseID), goods)
      return {
        ...lineIn(own.get(goods) ?? none),
        ...{ id: goods.itemID, isExpire: 'N', isBigDate: 'N', unitState: unitStateOf(agreement) },
        ...{ availableQty: qty, availableQtyFormat: qtyText(goods, qty) },
      }
    }),
  }
}

/**
 * B reads "REVIEW" for an order; for an FHD bill billStateOf answers "DONE" before it looks here.
 */
const STILL = { A: 'DRAFT', B: 'REVIEW', C: 'RED', D: 'CANCEL' } as const
/** An order that has been delivered reads "RED" here; a bill is done once somebody has approved it. */
const billStateOf = ({ billType, billStatus }: Bill) =>
  billType === 'FHD' && billStatus === 'B' ? 'DONE' : STILL[billStatus as 'A']
/**
 * Orders carry a second status with letters of its own: a B on the bill is a D here.
 */
const ORDER_STATES = { A: 'B', B: 'D', C: 'E', D: 'F' } as const

const sizesOf = (lines: readonly BillLine[]) => {
  // Each size is summed by itself; nothing is converted from one into another.
  const [billSalQty, billMidQty, billInvQty] = SIZES.map((size) => sum(lines, (line) => line[size]))
  return { billSalQty, billMidQty, billInvQty }
}

function redemptions(call: UserCall) {
  const agreement = agreementIn(call)
  const [count, left] = [paidPeriods(agreement), openPeriods(agreement)]
  // Undone bills are left out, so their periods show as open again. Reversing the filtered copy
  // leaves the agreement's own order alone. Of 3 periods with 1 done the schedule is 33%, and with
  // 5 units a period 2 × 5 = 10 wait.
  return {
    salDockHeadResponsesList: agreement.bills
      .filter((bill) => !isUndone(bill))
      .reverse()
      .map((bill) => ({
        ...{ billNo: bill.billNo, billType: bill.billType, billStatus: billStateOf(bill) },
        createTime: `${bill.date} ${bill.time}:00`,
        payAmt: bill.totalAmt,
        ...sizesOf(bill.lines),
      })),
    countDone: count,
    doneSchedule: `${Math.round((100 * count) / agreement.cashPeriod)}%`,
    waitingMoney: openMoney(agreement),
    salAwaitQty: money(left * agreement.cashCountSalQty),
    midAwaitQty: money(left * agreement.cashCountMidQty),
    invAwaitQty: money(left * agreement.cashCountInvQty),
  }
}

function billIn({ company, path }: UserCall) {
  const bill = company.book.billWith(decodeURIComponent(path.split('/').at(-1)!))
  // An unknown number and a bill that belongs to no agreement end in the same refusal.
  const agreement = bill && company.agreements.behind(bill)
  if (!agreement) throw new Refusal('兑付单不存在')
  return { bill, agreement }
}

function redemption(call: UserCall) {
  const { company } = call
  const { bill, agreement } = billIn(call)
  // The head's own payAmt is dropped, because it is given below with its sign turned.
  const { payAmt: _, ...head } = headOf(company, bill)
  // In the bill, money paid out and debts taken off are negative; clients want both positive. An
  // advance is positive already.
  const amounts = { payAmt: -bill.payAmt, arrearAmt: -bill.arrearAmt, prePayAmt: bill.prePayAmt }
  // A payment from accounts has no posting of another field, and so no brand; its name is then
  // empty.
  const brand = bill.postings.find(({ field }) => field !== 'payAmt')?.id
  const { agreementNumber, headline, typeName, cashWay, assignWay } = agreement
  const isOrder = bill.billType === 'FOD'
  // The way of payment is read back from the amounts: 2 if debts changed, 3 if an advance did,
  // otherwise 1, which goods get as well. An order adds its own status; for other bills, spreading
  // `false` adds no field.
  return {
    ...{ ...head, agreementNumber, headline, typeName, cashWay, assignWay, ...amounts },
    payState: bill.arrearAmt ? 2 : bill.prePayAmt ? 3 : 1,
    financialBrandName: company.financialBrands.find(({ value }) => value === brand)?.text ?? '',
    pubBillPayDetailModelList: bill.postings
      .filter(({ field }) => field === 'payAmt')
      .map(({ id: accountID, amount }) => ({
        ...{ accountID, accountName: ACCOUNTS.find(({ value }) => value === accountID)?.text ?? '' },
        payAmt: -amount,
      })),
    salDockDetailResponseList: bill.lines.map(lineIn),
    stillType: isOrder ? 'ORDER' : 'IMMEDIATELY',
    billStatus: billStateOf(bill),
    ...(isOrder && {
      billOrderStatus: ORDER_STATES[bill.billStatus as 'A'],
      billOrderStatusStr: statusText(bill),
    }),
  }
}

/** An agreement on paper; its periods are bills, and printed like others. */
const printedAgreement = ({ company, body }: UserCall) => {
  const agreement = company.agreements.with(body.billNo)
  const record = recordOf(company, agreement)
  // The printing clients read the fields of a bill, so number, time and remark are given under
  // those names, too.
  const { agreementNumber: billNo, createTime: billDate, remark: billRemark } = record
  const { brandNameList, itemBrandNameList } = record
  return {
    ...record,
    ...{ billNo, billDate, billRemark, title: '陈列协议', salesmanName: record.signedName },
    appPrintCount: `第${agreement.copies + 1}次打印`,
    rangeFormat: [...brandNameList, ...itemBrandNameList].join('、'),
    periodFormat: periodText(agreement),
  }
}
const printedPeriod = ({ company, body }: UserCall) => {
  const bill = company.book.billWith(body.billNo)
  // The agreement is found through the bill, whose number is all that the request needs to bring.
  const agreement = bill && company.agreements.behind(bill)
  if (!agreement) throw new Refusal('兑付单不存在')
  const { agreementNumber, headline, typeName } = agreement
  // What is taken off the debts or kept as an advance has been paid, too.
  const totalAmt = amountText(bill.totalAmt)
  // The total stands after the spread, so that it replaces the one from printedHead.
  return { bill, head: { ...printedHead(company, bill), totalAmt, agreementNumber, headline, typeName } }
}
const PRINT = `${BUSINESS}print/`
/**
 * The answer is one flat list: the head first, then a row for each of the goods.
 */
const agreementWithGoods = signedIn((call) => [
  printedAgreement(call),
  ...printedLines(call.company.agreements.with(call.body.billNo).lines),
])
const periodWithGoods = signedIn((call) => {
  const { bill, head } = printedPeriod(call)
  return [head, ...printedLines(bill.lines)]
})

export default {
  [`${MOBILE}selectAgreement`]: signedIn(list),
  [`${MOBILE}selectTemplateList`]: signedIn(templates),
  [`${MOBILE}selectDetailAgreement`]: signedIn((call) =>
    isTemplate(call)
      ? templateRecord(call.company, templateOf(call))
      : recordOf(call.company, agreementOf(call)),
  ),
  [`${MOBILE}insertAgreement`]: signedIn(add),
  [`${MOBILE}updateTemplate`]: signedIn((call) => void (templateOf(call).templateName = '')),
  [`${MOBILE}updateCheckState`]: decide(1, '审核'),
  [`${MOBILE}updateCancellation`]: decide(5, '作废'),
  [`${MOBILE}updateTermination`]: operation('终止', (_, agreement) => {
    // Undecided, voided and completed agreements have no open periods, so none of them can be
    // ended.
    if (!openPeriods(agreement)) throw new Refusal(`协议${stateText(agreement)}，不能终止`)
    agreement.decision = 3
  }),

  [`${MOBILE}selectHeadById/*`]: signedIn((call) => {
    const agreement = agreementIn(call)
    const { agreementNumber: billNo } = agreement
    // The number of the period to pay next: 3 once 2 of 3 are paid. It stays at 3 when all are.
    const expect = Math.min(paidPeriods(agreement) + 1, agreement.cashPeriod)
    return { ...recordOf(call.company, agreement), billNo, billType: 'XY', expect }
  }),
  [`${MOBILE}selectAgreementList/*`]: signedIn(redemptions),
  [`${MOBILE}selectAgreementDetailList/*`]: signedIn(redemption),
  [`${MOBILE}selectAnswerVisit/*`]: signedIn((call) => [...agreementIn(call).revisits].reverse()),
  [`${MOBILE}selectAnswerVisitByID/*`]: signedIn((call) => {
    const id = lastPart(call)
    // The path names the revisit alone, so the agreement that holds it has to be searched for.
    const [agreement] = call.company.agreements.where(({ revisits }) =>
      revisits.some((each) => each.id === id),
    )
    if (!agreement) throw new Refusal('回访记录不存在')
    return agreement.revisits.find((each) => each.id === id)
  }),
  [`${MOBILE}saveAnswerVisit`]: signedIn((call) => {
    const { user, body } = call
    const agreement = agreementOf(call)
    const { id, revisits, huiFangIsMust } = agreement
    if (huiFangIsMust && !body.picture) throw new Refusal('请至少拍一张照片')
    // The id is that of the agreement with a running number after it: the third revisit of 17 is
    // "173". It goes by the length of the list, so removing a revisit would make a later id come
    // twice.
    revisits.push({
      ...{ id: `${id}${revisits.length + 1}`, createTime: now().format('YYYY-MM-DD HH:mm:ss') },
      ...{ userID: user.id, remark: text(body.remark), picture: text(body.picture) },
    })
  }),

  [`${MOBILE}selectItemCount`]: signedIn(({ company, body }) => {
    // The request names its lists differently from an agreement, so they are matched by position.
    const [itemBrandIDList, brandIDList, itemTypeIDList] = [
      body.itemBrandID,
      body.brandID,
      body.itemTypeID,
    ].map(idsIn) as [string[], string[], string[]]
    // Nothing chosen counts as 0 here, without asking goodsInRange.
    const isEmpty = !itemBrandIDList.length && !brandIDList.length && !itemTypeIDList.length
    return isEmpty ? 0 : goodsInRange(company, { itemBrandIDList, brandIDList, itemTypeIDList }).length
  }),
  [`${BUSINESS}common/selectItemTypeTreeComboNewList.html`]: signedIn(({ company, body }) => {
    const isFound = search(body.keyWords)
    // A category is found by its own name or by that of a child, and comes with all its children
    // either way.
    return company.categories
      .filter((each) => isFound(each.text, ...each.children.map((small) => small.text)))
      .map(({ value, text: name, children: subList }) => ({ value, text: name, subList }))
  }),

  [`${MOBILE}selectItem`]: signedIn(goodsToChoose),
  [`${MOBILE}isSaveCommoditySalDocketUp`]: signedIn((call) => checkOpen(agreementOf(call))),
  [`${MOBILE}selectIfCommodityCount`]: signedIn((call) =>
    checkGoods(call.company, agreementOf(call), chosenGoods(call)),
  ),
  [`${MOBILE}saveSalDocketHead`]: signedIn(payMoney),
  [`${MOBILE}saveCommoditySalDocketHead`]: payGoods('FHD'),
  [`${MOBILE}saveOrderCommoditySalDocketHead`]: payGoods('FOD'),
  [`${MOBILE}updateRedPunch/*`]: signedIn((call) => {
    const { company } = call
    checkRight(call, [MENU, HISTORY], '红冲')
    const { bill } = billIn(call)
    // An order can't be struck here, only the goods or money that were handed over, and those
    // once.
    if (bill.billType !== 'FHD' || isUndone(bill)) throw new Refusal(`单据${statusText(bill)}，不能红冲`)
    // What struckWith gives for the bill is struck, not the bare bill.
    strike(company, struckWith(company, bill))
  }),

  [`${PRINT}selectFXYQObj.html`]: signedIn(printedAgreement),
  [`${PRINT}selectFXYSAObj.html`]: agreementWithGoods,
  [`${PRINT}selectFXYSBObj.html`]: agreementWithGoods,
  [`${PRINT}selectFXYSCObj.html`]: signedIn(printedAgreement),
  [`${PRINT}selectFHDQObj.html`]: signedIn((call) => printedPeriod(call).head),
  [`${PRINT}selectFHYSAObj.html`]: periodWithGoods,
  [`${PRINT}selectFHYSBObj.html`]: periodWithGoods,
} satisfies Area
