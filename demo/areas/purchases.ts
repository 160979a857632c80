import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { ACCOUNTS, advanced, owed, paid, smallestUnits, type Posting } from '../company/book.ts'
import { findGoods, type Pricing } from '../company/entryGoods.ts'
import { qtyText, type Goods } from '../company/goods.ts'
import { money, sum } from '../company/money.ts'
import { amountOf, postedLines } from '../company/postedLines.ts'
import { postBills } from '../company/posting.ts'
import { helpCodeOf } from '../company/suppliers.ts'
import { pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Purchases, and what goes back to suppliers: there goods and money take the other way. */
const KINDS = {
  CG: { billType: 'CGD', text: '采购', house: 'inWarehouseID', sign: 1 },
  TG: { billType: 'CGT', text: '采购退货', house: 'outWarehouseID', sign: -1 },
} as const
type Kind = keyof typeof KINDS

const costPrices = ({ costPrice, salUnitConversion, midUnitConversion }: Goods) => ({
  salUnitPrice: money(costPrice * salUnitConversion),
  midUnitPrice: money(costPrice * midUnitConversion),
  invUnitPrice: money(costPrice),
})
const BUYING: Pricing = {
  pricesOf: costPrices,
  grades: { 标准进价: 1, 整车价: 0.97 },
  tradedBy: 'CGD',
}

const GIFT = { salUnitPrice: 0, midUnitPrice: 0, invUnitPrice: 0 }
const waysToBuy = signedIn(({ company, body }) => {
  const prices = costPrices(company.goodsWith(body.itemID))
  const way = (value: string, text: string, priceRatio: number) => ({
    value,
    text,
    isLargess: value,
    isLargessFormat: text,
    priceRatio,
    uniqueKey: `${body.itemID}${value}`,
    ...(priceRatio ? prices : GIFT),
  })
  return [way('Z', '正常', 1), way('L', '赠品', 0), way('T', '搭赠补货', 1)]
})

const CAUSES = '临期 破损 滞销 错发 多发 质量问题'.split(' ').map((text, at) => {
  const id = String(at + 1)
  return { value: id, text, causeID: id, causeDesc: text }
})

const supplierWith = ({ suppliers }: Company, id: unknown) => {
  const supplier = suppliers.find(({ supplierID }) => supplierID === String(id))
  if (!supplier) throw new Refusal('请选择供应商')
  return supplier
}

/** Unpaid bills go on the supplier's account. */
function postingsOf({ body }: UserCall, total: number, sign: 1 | -1): Posting[] {
  const amount = (value: unknown) => money(Number(value ?? 0))
  const { payAmt, arrearAmt, prePayAmt, isPayment, cashDetailList } = body
  if (!isPayment) return [owed(sign * total)]
  // Money without an account is cash.
  const accounts = cashDetailList?.length ? cashDetailList : [{ accountID: ACCOUNTS[0]!.value, payAmt }]
  const cash: Posting[] = (isPayment === 'A' ? accounts : []).map((row: Record<string, unknown>) => {
    if (!ACCOUNTS.some(({ value }) => value === row.accountID)) throw new Refusal('付款账户不存在')
    return paid(String(row.accountID), -sign * amount(row.payAmt))
  })
  const postings = [...cash, owed(sign * amount(arrearAmt)), advanced(-sign * amount(prePayAmt))]
  const settled = -sum(cash, (posting) => posting.amount) * sign + amount(arrearAmt) + amount(prePayAmt)
  if (money(settled) !== total)
    throw new Refusal(`付款合计￥${money(settled)}与结算金额￥${total}不符，请重新结算`)
  return postings
}

const save = (kind: Kind) =>
  signedIn((call) => {
    const { company, user, body } = call
    const { billType, text, house, sign } = KINDS[kind]
    const { supplierID } = supplierWith(company, body.customerID)
    if (body.billOrderStatus !== 'A' && body.billOrderStatus !== 'B') throw new Refusal('单据状态不正确')
    const lines = postedLines(company, body.itemList, text)
    if (!lines.length) throw new Refusal('请添加商品')
    const discountAmt = money(Number(body.discountAmt || 0))
    const total = amountOf(lines)
    if (!(discountAmt >= 0 && discountAmt <= total)) throw new Refusal('优惠金额不能大于单据金额')
    const totalAmt = money(total - discountAmt)
    const [bill] = postBills(company, [
      {
        billType,
        billStatus: body.billOrderStatus,
        date: company.today,
        time: dayjs().format('HH:mm'),
        userID: user.id,
        supplierID,
        [house]: String(body.warehouseID),
        lines,
        totalAmt,
        discountAmt,
        postings: postingsOf(call, totalAmt, sign),
        remark: String(body.remark ?? ''),
        pictures: (body.accessoryList ?? []).map((photo: { picUrl: string }) => photo.picUrl),
      },
    ])
    return { billNo: bill!.billNo, billType }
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
  [`${BUSINESS}genSalSynthesizeHead/selectReturnCaseList`]: signedIn(() => CAUSES),
  [`${BUSINESS}mobilePurReceive/savePurReceive`]: save('CG'),
  [`${BUSINESS}mobilePurReturn/savePurReturn`]: save('TG'),

  [`${BUSINESS}mobilePurReceive/selectPurHistoryCount`]: signedIn((call) => {
    const traded = tradedLines(call)
    return Object.fromEntries(
      Object.keys(KINDS).flatMap((kind) => {
        const lines = traded.flatMap(({ line, type }) => (type === kind ? [line] : []))
        return lines[0] ? [[kind, qtyText(lines[0].goods, sum(lines, smallestUnits))]] : []
      }),
    )
  }),
  [`${BUSINESS}mobilePurReceive/selectItemHistoryPage`]: signedIn((call) => ({
    records: tradedLines(call).map(({ line, bill, type }) => {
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
    company.suppliers.push({ supplierID: String(601 + company.suppliers.length), ...fields })
  }),
  [`${BUSINESS}Account/supplierDefineVue/updateSupplierInfo.html`]: signedIn(({ company, body }) => {
    Object.assign(supplierWith(company, body.supplierId), supplierFields(body))
  }),
  [`${BUSINESS}common/getHelpCode.html`]: signedIn(({ body }) => helpCodeOf(typed(body.keyWords))),
} satisfies Area
