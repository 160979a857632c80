/*
 * Supplies the rows that filters choose from, some out of fixed tables and some out of the
 * company's own areas, categories, staff, suppliers and goods. Handlers made by `listed` or
 * `recorded` fetch their rows at the time of the call and send them through `page`, which applies
 * the search text and cuts out one page. Those that stand directly on `signedIn` without `page`
 * answer with everything and ignore both. Nothing here changes the company.
 */
import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { ACCOUNTS } from '../company/book.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

interface Row {
  value: string
  text: string
  [extra: string]: unknown
}

/**
 * Whole-number keys come out in ascending order however they are written, and as text: `1` in a
 * table below turns into the value '1'.
 */
const rows = (texts: Record<string, string>): Row[] =>
  Object.entries(texts).map(([value, text]) => ({ value, text }))

const BILL_TYPES = rows({ XSD: '销售单', XST: '销售退货单', XSY: '销售订单', SKD: '收款单', FYD: '费用单' })
const FEES = rows({
  701: '车辆油费',
  702: '过路停车费',
  703: '工作餐',
  704: '仓库租金',
  705: '水电费',
  706: '员工工资',
  707: '陈列费',
})
const PURCHASES = rows({ A: '正常采购', B: '采购赠品', C: '采购换货' })
const BUSINESS_TYPES = rows({ 1: '销售收款', 2: '收欠款', 3: '收预收款', 4: '费用支出', 5: '采购付款' })
const ORDER_MEETS = rows({
  31: '春季饮料订货会',
  32: '中秋礼盒订货会',
  33: '年货节订货会（全渠道·预付返利）',
})

/**
 * Names of departments with the `userTypeCode`s that belong to them. Staff with a code that isn't
 * here show up in no department. The position makes the id, D1 for the first and D4 for the last,
 * so a new entry in the middle would shift the ids after it.
 */
const DEPARTMENTS = { 业务部: ['004'], 仓储部: ['005'], 配送部: ['003'], 办公室: ['001', '006'] }

/** The page of the rows that hold the search text. */
function page<T>(list: readonly T[], { body }: Pick<UserCall, 'body'>, textOf: (row: T) => string): T[] {
  // The default of 20 holds only when `size` is missing; a null is refused by the check below.
  const { keyWords, current, size = 20 } = body
  // Negated comparisons also refuse a missing or unreadable page number, which a plain `current <
  // 1` would let pass.
  if (!(current >= 1) || !(size >= 1)) throw new Refusal('页码不正确')
  const word = String(keyWords ?? '').trim()
  // Pages count from 1: page 2 of size 20 is `slice(20, 40)`. The search comes first, so pages are
  // cut from the matches, and a page past the end is empty. An empty word is part of every text
  // and filters nothing.
  return list.filter((row) => textOf(row).includes(word)).slice((current - 1) * size, current * size)
}

/**
 * Answers with the bare array, while `recorded` puts the same page under `records`; a caller that
 * expects one shape can't read the other.
 */
const listed = (listOf: (company: Company) => readonly Row[]) =>
  signedIn((call) => page(listOf(call.company), call, ({ text }) => text))
const recorded = (listOf: (company: Company) => readonly Row[]) =>
  signedIn((call) => ({ records: page(listOf(call.company), call, ({ text }) => text) }))

const activeStaff = ({ staff }: Company) => staff.filter(({ isEnabled }) => isEnabled === 'Y')

/** Some goods have none, some more than one page. */
function batchesOf(today: string, itemID: string): { batchName: string }[] {
  const number = Number(itemID)
  // Computed from the id and the day alone, so that page after page fits together without anything
  // being stored. Id 10 gives 130 % 61 = 8 batches, the first dated one day back and ending in
  // A10, the next ten days back and ending in B10. Ids that divide by 7 have none.
  return Array.from({ length: number % 7 ? (number * 13) % 61 : 0 }, (_, at) => ({
    batchName: `${dayjs(today)
      .subtract(at * 9 + (number % 9), 'day')
      .format('YYYYMMDD')}${'ABC'[at % 3]}${String(number % 97).padStart(2, '0')}`,
  }))
}

/** What the filters of lists and reports offer, as far as no chooser page asks for it too. */
export const filterSources: Area = {
  [`${BUSINESS}customer/selectDomainTreeList`]: signedIn(({ company: { areas } }) =>
    areas
      .filter(({ parentId }) => !parentId)
      .map(({ id, domainDesc }) => ({
        id,
        domainDesc,
        secondList: areas.filter(({ parentId }) => parentId === id),
      })),
  ),
  [`${BUSINESS}item/selectItemTypeList`]: signedIn(({ company }) => [
    { value: '', text: '全部' },
    ...company.categories.map(({ value, text, children }) => ({ value, text, secondList: children })),
  ]),
  [`${BUSINESS}dropDown/selectDomainList`]: recorded(({ areas }) =>
    areas.filter(({ parentId }) => !parentId).map(({ id, domainDesc }) => ({ value: id, text: domainDesc })),
  ),
  [`${BUSINESS}dropDown/selectUserListForVue`]: recorded((company) =>
    activeStaff(company).map(({ id, userName }) => ({ value: id, text: userName })),
  ),
  [`${BUSINESS}common/getSalesmanGroupDepartmentList`]: signedIn(({ company }) =>
    Object.entries(DEPARTMENTS).map(([text, types], at) => ({
      value: `D${at + 1}`,
      text,
      childrenList: activeStaff(company)
        .filter(({ userTypeCode }) => types.includes(userTypeCode))
        .map(({ id, userName }) => ({ value: id, text: userName })),
    })),
  ),
  [`${BUSINESS}dropDown/selectCustomerBillTypeList`]: recorded(() => BILL_TYPES),
  [`${BUSINESS}settlementCustomer/selectBillTypeList.html`]: signedIn(() => BILL_TYPES),
  [`${BUSINESS}Account/supplierDefineVue/selectSupplierList.html`]: signedIn((call) =>
    page(
      call.company.suppliers.map(({ supplierID, supplierName }) => ({
        id: supplierID,
        customerName: supplierName,
      })),
      call,
      ({ customerName }) => customerName,
    ),
  ),
  [`${BUSINESS}dropDown/selectPurReturnCauseForVue`]: recorded(() => PURCHASES),
  [`${BUSINESS}common/selectCashAndBankAccountList.html`]: signedIn(() =>
    ACCOUNTS.map(({ accountID, accountName }) => ({ value: accountID, text: accountName })),
  ),
  [`${BUSINESS}dropDown/getCustomFeeTypeList`]: recorded(() => FEES),
  [`${BUSINESS}common/selectBillTyeComboList.html`]: listed(() => BUSINESS_TYPES),
  [`${BUSINESS}Account/salOrderMeetMange/selectOrderMeet.html`]: listed(() => ORDER_MEETS),

  [`${BUSINESS}batch/selectBatchListAPP`]: signedIn((call) => {
    const { company, body } = call
    const item = company.goods.find(({ itemID }) => itemID === String(body.itemID))
    if (!item) throw new Refusal('该商品已不存在')
    const word = String(body.keyWords ?? '')
    // Filtered before paging because `count` must tell all matches, not just those on the page.
    // `page` searches again with the trimmed word, which drops nothing more: a name that holds the
    // word holds its trimmed form too.
    const found = batchesOf(company.today, item.itemID).filter(({ batchName }) => batchName.includes(word))
    return {
      batchList: page(found, call, ({ batchName }) => batchName),
      count: found.length,
      itemMasterModel: { itemName: item.itemName },
    }
  }),
}
