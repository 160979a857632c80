/*
 * Answers the calls for purchases and purchase returns: choosing goods, saving bills, looking at
 * past trade and keeping the list of suppliers. Both save and saveOlder turn a request into lines
 * and a payment, pass them to contentOf for the checks and amounts, and let enter post the bill.
 * postingsOf books the payment with the sign from KINDS, so one path serves both directions.
 * Changing a saved draft is left to saveOlder, which then uses moveOn and settle instead of enter.
 */
import { thisMinute } from '../clock.ts'
import type { Company } from '../company.ts'
import { statusText } from '../company/billKinds.ts'
import { LINE_TYPES, priceRatioOf } from '../company/billTexts.ts'
import {
  ACCOUNTS,
  advanced,
  CASH,
  owed,
  paid,
  smallestUnits,
  type BillLine,
  type Draft,
  type Posting,
} from '../company/book.ts'
import { PURCHASE_RETURN_CAUSES } from '../company/causes.ts'
import { classicLines, picturesIn } from '../company/classicBill.ts'
import { findGoods, type Pricing } from '../company/entryGoods.ts'
import { costPrices, qtyText } from '../company/goods.ts'
import { money, sum } from '../company/money.ts'
import { amountOf, postedLines } from '../company/postedLines.ts'
import { moveOn, postBills, reviewedBy } from '../company/posting.ts'
import { prizesOf, vouchersOf } from '../company/prizes.ts'
import { helpCodeOf } from '../company/suppliers.ts'
import { pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Purchases, and what goes back to suppliers: there goods and money take the other way. */
const KINDS = {
  CG: { billType: 'CGD', text: '采购', house: 'inWarehouseID', sign: 1 },
  TG: { billType: 'CGT', text: '采购退货', house: 'outWarehouseID', sign: -1 },
} as const
type Kind = keyof typeof KINDS

const BUYING_OLDER = '/Account/purchaseInStockMobile/'
const RETURNING_OLDER = '/Account/purchaseReturnStockMobile/'

/**
 * Prices to buy at depend on the goods alone, so the first two arguments of pricesFor are ignored.
 * Receiving and returning goods both search with this.
 */
const BUYING: Pricing = {
  pricesFor: (_, __, goods) => costPrices(goods),
  gradesOf: (goods) => ({ 标准进价: costPrices(goods), 整车价: costPrices(goods, 0.97) }),
  tradedBy: 'CGD',
}

const GIFT = { salUnitPrice: 0, midUnitPrice: 0, invUnitPrice: 0 }
/**
 * A way whose price ratio is 0 gets the zero prices of GIFT, the others the cost prices of the
 * goods. uniqueKey joins item and way, such as 12 and L to 12L.
 */
const waysToBuy = signedIn(({ company, body }) => {
  const prices = costPrices(company.goodsWith(body.itemID))
  return ['Z', 'L', 'T'].map((value) => {
    const [text, priceRatio] = [LINE_TYPES[value], priceRatioOf(value)]
    return {
      ...{ value, text, isLargess: value, isLargessFormat: text, priceRatio },
      uniqueKey: `${body.itemID}${value}`,
      ...(priceRatio ? prices : GIFT),
    }
  })
})

/**
 * An absent ID becomes the text "undefined" and is refused like an unknown one. The result is the
 * stored supplier itself, which updateSupplierInfo relies on to change it in place.
 */
const supplierWith = ({ suppliers }: Company, id: unknown) => {
  const supplier = suppliers.find(({ supplierID }) => supplierID === String(id))
  if (!supplier) throw new Refusal('请选择供应商')
  return supplier
}

interface Payment {
  /** By account. */
  money: readonly Record<string, unknown>[]
  arrearAmt?: unknown
  prePayAmt?: unknown
  /**
   * Counts towards the total but gets no posting; the bill carries it in its own prizeAmt field.
   */
  prizeAmt?: unknown
}
/**
 * Undefined, null and empty text count as 0, and numeric text is read as a number, so callers can
 * pass fields straight from the request.
 */
const amountIn = (value: unknown) => money(Number(value || 0))

/** What a payment does to accounts and balances. Unpaid bills go on the supplier's account. */
function postingsOf(payment: Payment | undefined, total: number, sign: 1 | -1): Posting[] {
  // A purchase of 100 books 100 as owed, a return of 100 books -100.
  if (!payment) return [owed(sign * total)]
  const [due, advance, prize] = [payment.arrearAmt, payment.prePayAmt, payment.prizeAmt].map(amountIn)
  // Money leaves the account on a purchase, so paying 60 gives a posting of -60; on a return the
  // supplier pays and it is +60.
  const cash = payment.money.map((row) => {
    if (!ACCOUNTS.some(({ value }) => value === row.accountID)) throw new Refusal('付款账户不存在')
    return paid(String(row.accountID), -sign * amountIn(row.payAmt))
  })
  // The factor -sign turns the cash postings back into what was paid, so the sum works in both
  // directions. A purchase of 100 with 60 in cash, 30 left owing and 10 from the advance gives 60
  // + 30 + 10 = 100 and passes.
  const settled = money(-sum(cash, (posting) => posting.amount) * sign + due! + advance! + prize!)
  // The parts must meet the total exactly, neither less nor more. Both sides have been through
  // money, which is why they can be compared directly.
  if (settled !== total) throw new Refusal(`付款合计￥${settled}与结算金额￥${total}不符，请重新结算`)
  // For the same purchase this gives -60 on the account, 30 owed and -10 of the advance.
  return [...cash, owed(sign * due!), advanced(-sign * advance!)]
}

/** What a posted bill with a supplier comes to, once it makes sense. */
function contentOf({ company, body }: UserCall, kind: Kind, lines: BillLine[], payment?: Payment) {
  const { house, sign } = KINDS[kind]
  const { supplierID } = supplierWith(company, body.customerID)
  if (!lines.length) throw new Refusal('请添加商品')
  const discountAmt = amountIn(body.discountAmt)
  const total = amountOf(lines)
  // Written as a negated range, so that an amount that isn't a number fails too. A discount equal
  // to the total is allowed and leaves 0 to settle.
  if (!(discountAmt >= 0 && discountAmt <= total)) throw new Refusal('优惠金额不能大于单据金额')
  // The payment is checked against this amount: lines of 100 with a discount of 5 need payments of
  // 95.
  const totalAmt = money(total - discountAmt)
  return {
    supplierID,
    [house]: String(body.warehouseID),
    ...{ lines, totalAmt, discountAmt },
    postings: postingsOf(payment, totalAmt, sign),
    prizeAmt: amountIn(payment?.prizeAmt),
    remark: String(body.remark ?? ''),
  }
}

/**
 * content is spread last, so its fields win over the ones set here. One draft goes in, hence the
 * first bill of the result is the one to report.
 */
function enter({ company, user }: UserCall, kind: Kind, billStatus: 'A' | 'B', content: Partial<Draft>) {
  const { billType } = KINDS[kind]
  const [bill] = postBills(company, [{ billType, billStatus, ...thisMinute(), userID: user.id, ...content }])
  return { billNo: bill!.billNo, billType }
}

const save = (kind: Kind) =>
  signedIn((call) => {
    const { company, body } = call
    const { billOrderStatus, isPayment, payAmt, arrearAmt, prePayAmt, cashDetailList, accessoryList } = body
    // The status comes from the request here and needs a check; saveOlder gets it from the path.
    if (billOrderStatus !== 'A' && billOrderStatus !== 'B') throw new Refusal('单据状态不正确')
    // Money without an account is cash.
    const accounts = cashDetailList?.length ? cashDetailList : [{ accountID: CASH, payAmt }]
    // Without isPayment there is no payment and postingsOf puts the whole total on the supplier's
    // account. With A the accounts count as paid; with another value no cash does, so arrearAmt
    // and prePayAmt have to make up the total.
    const payment = isPayment && { money: isPayment === 'A' ? accounts : [], arrearAmt, prePayAmt }
    const lines = postedLines(company, body.itemList, KINDS[kind].text)
    return enter(call, kind, billOrderStatus, {
      ...contentOf(call, kind, lines, payment || undefined),
      pictures: (accessoryList ?? []).map((photo: { picUrl: string }) => photo.picUrl),
    })
  })

/** Nobody uses vouchers or prizes that a supplier doesn't owe. */
function checkPrizes(company: Company, { supplierID, lines, prizeAmt }: ReturnType<typeof contentOf>) {
  if (prizeAmt > vouchersOf(company, supplierID)) throw new Refusal('兑奖券余额不足，请重新结算')
  for (const { goods } of lines.filter(({ isLargess }) => isLargess === 'D')) {
    // The demand is summed over all prize lines of the goods, since they draw on one balance: two
    // lines of 3 and 4 smallest units need 7, though each alone might pass.
    const won = lines.filter((line) => line.goods === goods && line.isLargess === 'D')
    if (sum(won, smallestUnits) > prizesOf(company, supplierID, goods))
      throw new Refusal(`可用兑奖数量不足：${goods.itemName}`)
  }
}

/** The older pages have a path for each way of saving. Drafts of who sees no prices say nothing of a payment. */
const saveOlder = (kind: Kind, billStatus: 'A' | 'B', isEdit = false) =>
  signedIn((call) => {
    const { company, user, body } = call
    const { cashsPayAmt, othersPayAmt, accountID, arrearAmt, prePayAmt, prizeAmt } = body
    // Cash has a row even when its amount is 0. The other account gets one only when its amount
    // isn't 0, so an accountID left empty next to no money never reaches the account check in
    // postingsOf.
    const received = [
      { accountID: CASH, payAmt: cashsPayAmt },
      ...(amountIn(othersPayAmt) ? [{ accountID, payAmt: othersPayAmt }] : []),
    ]
    // payAmt only tells whether there is a payment at all; the amounts come from the other fields.
    const payment =
      body.payAmt === undefined ? undefined : { money: received, arrearAmt, prePayAmt, prizeAmt }
    const content = {
      ...contentOf(call, kind, classicLines(company, body.itemList, KINDS[kind].text), payment),
      pictures: picturesIn(body),
    }
    // A draft skips the balances. Changing it to status B through this function checks them then.
    if (billStatus === 'B' && kind === 'CG') checkPrizes(company, content)
    if (!isEdit) return enter(call, kind, billStatus, content)

    const { billType } = KINDS[kind]
    const bill = company.book.billWith(body.billNo)
    // A number that finds no bill and a bill of the other kind get the same answer, so a return
    // can't be changed through a purchase path.
    if (bill?.billType !== billType) throw new Refusal('单据不存在')
    if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能修改`)
    // The checks above come first, so that their refusals leave the stored bill as it was. The
    // reviewer is added for status B alone; spreading false adds nothing.
    moveOn(company, [bill], billStatus, { ...content, ...(billStatus === 'B' && reviewedBy(user)) })
    company.book.settle(bill, content.postings)
    return { billNo: bill.billNo, billType }
  })

/** What was bought of a goods from a supplier, and what went back, the latest first. */
const tradedLines = ({ company, body }: UserCall) =>
  company.book
    .billsWith(String(body.customerID))
    .flatMap((bill) =>
      bill.lines
        .filter(({ goods }) => goods.itemID === String(body.itemID))
        .map((line) => ({ line, bill, type: bill.billType === 'CGT' ? 'TG' : 'CG' })),
    )

/**
 * Two levels: categories have type A, their children type B with firstId naming the category. The
 * first row, with an empty value, stands for all.
 */
const categories = signedIn(({ company }) => [
  { value: '', text: '全部', type: '' },
  ...company.categories.map(({ value, text, children }) => ({
    value,
    text,
    type: 'A',
    secondList: children.map((child) => ({ ...child, type: 'B', firstId: value })),
  })),
])

const typed = (value: unknown) => String(value ?? '')
/**
 * Every field gets a value, so an update overwrites all of them, and one that the request lacks
 * becomes empty text. isEnabled turns to Y for anything but N.
 */
const supplierFields = (body: UserCall['body']) => ({
  supplierName: typed(body.customerName),
  helpCode: typed(body.helpCode),
  boss: typed(body.boss),
  phoneNumber: typed(body.phoneNumber),
  address: typed(body.address),
  remark: typed(body.remark),
  isEnabled: body.isEnabled === 'N' ? 'N' : 'Y',
})

export default {
  [`${BUSINESS}mobilePurReceive/selectItemList`]: signedIn((call) => findGoods(call, BUYING)),
  [`${BUSINESS}mobilePurReturn/selectItemList`]: signedIn((call) => findGoods(call, BUYING)),
  [`${BUSINESS}mobilePurReceive/selectItemTypeList`]: categories,
  [`${BUSINESS}mobilePurReturn/selectItemTypeList`]: categories,
  [`${BUSINESS}mobilePurReceive/getPurReceiveTypeList`]: waysToBuy,
  [`${BUSINESS}genSalSynthesizeHead/selectReturnCaseList`]: signedIn(() => PURCHASE_RETURN_CAUSES),
  [`${BUSINESS}mobilePurReceive/savePurReceive`]: save('CG'),
  [`${BUSINESS}mobilePurReturn/savePurReturn`]: save('TG'),
  [`${BUYING_OLDER}addReceiveForMobile.html`]: saveOlder('CG', 'A'),
  [`${BUYING_OLDER}addRecordNewForMobile.html`]: saveOlder('CG', 'B'),
  [`${BUYING_OLDER}updateReceiveForMobile.html`]: saveOlder('CG', 'A', true),
  [`${BUYING_OLDER}updateRecordNewForMobile.html`]: saveOlder('CG', 'B', true),
  ['/Account/purchaseReturnMobile/addReceiveReturnMobile.html']: saveOlder('TG', 'A'),
  [`${RETURNING_OLDER}addRecordNewForMobile.html`]: saveOlder('TG', 'B'),
  [`${RETURNING_OLDER}updateReceiveForMobile.html`]: saveOlder('TG', 'A', true),
  [`${RETURNING_OLDER}updateRecordNewForMobile.html`]: saveOlder('TG', 'B', true),
  [`${BUSINESS}mobile/enterSearch/selectPurPayBalanceAmt.html`]: signedIn(({ company, body }) => {
    const { supplierID } = supplierWith(company, body.customerID)
    return { ...company.book.balanceOf(supplierID), prizeAmt: vouchersOf(company, supplierID) }
  }),

  [`${BUSINESS}mobilePurReceive/selectPurHistoryCount`]: signedIn((call) => {
    const traded = tradedLines(call)
    return Object.fromEntries(
      Object.keys(KINDS).flatMap((kind) => {
        const lines = traded.flatMap(({ line, type }) => (type === kind ? [line] : []))
        // A kind without lines is left out rather than shown as 0. The lines all concern the asked
        // item, so the goods of the first serve to word the sum.
        return lines[0] ? [[kind, qtyText(lines[0].goods, sum(lines, smallestUnits))]] : []
      }),
    )
  }),
  [`${BUSINESS}mobilePurReceive/selectItemHistoryPage`]: signedIn((call) => ({
    records: tradedLines(call).map(({ line, bill, type }) => {
      // A line without prices of its own shows the cost prices of its goods.
      const { goods, salUnitQty, midUnitQty, invUnitQty, prices = costPrices(goods) } = line
      const { salUnitName, midUnitName, invUnitName, salUnitConversion } = goods
      return {
        billDate: bill.date,
        billType: type,
        ...{ salUnitName, midUnitName, invUnitName, salUnitConversion },
        ...{ salUnitQty, midUnitQty, invUnitQty },
        ...prices,
      }
    }),
  })),

  [`${BUSINESS}PurCustomerController/selectCustomerArrearsAndBalance.html`]: signedIn(({ company, body }) => {
    const { supplierID } = supplierWith(company, body.customerID)
    const { arrearAmt, prePayAmt } = company.book.balanceOf(supplierID)
    return { arrearAmt, customerPrePayAmt: prePayAmt }
  }),

  [`${BUSINESS}Account/supplierDefineVue/selectSupplierList.html`]: signedIn(({ company, body }) => {
    const isFound = search(body.keyWords)
    const suppliers = company.suppliers.filter(
      ({ supplierName, helpCode, isEnabled }) =>
        isFound(supplierName, helpCode) && (!body.isEnabled || isEnabled === body.isEnabled),
    )
    // The page is cut before the rows are reshaped; supplierID and supplierName go out as id and
    // customerName.
    return pageOf(suppliers, body).map(({ supplierID, supplierName, ...supplier }) => ({
      ...supplier,
      id: supplierID,
      customerName: supplierName,
    }))
  }),
  [`${BUSINESS}Account/supplierDefineVue/addSupplier.html`]: signedIn(({ company, body }) => {
    const fields = supplierFields(body)
    if (company.suppliers.some(({ supplierName }) => supplierName === fields.supplierName))
      throw new Refusal('供应商名称已存在')
    // The ID follows from the length of the list: with 4 suppliers the next is 605. IDs stay
    // unique as long as suppliers are disabled and not taken out of the list.
    company.suppliers.push({ supplierID: String(601 + company.suppliers.length), ...fields })
  }),
  [`${BUSINESS}Account/supplierDefineVue/updateSupplierInfo.html`]: signedIn(({ company, body }) => {
    Object.assign(supplierWith(company, body.supplierId), supplierFields(body))
  }),
  [`${BUSINESS}common/getHelpCode.html`]: signedIn(({ body }) => helpCodeOf(typed(body.keyWords))),
} satisfies Area
