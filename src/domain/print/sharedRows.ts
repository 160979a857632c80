/*
 * Rows that paper and screen have in the same words, see `BillLayout`.
 */

export const DATE_AND_REMARK = ['[productionDate]生产日期：{productionDate?}', '[remark]备注：{remark?}']
const RETAIL =
  '[salRetailPrice,midRetailPrice,invRetailPrice]建议零售价：{salRetailPrice!}{midRetailPrice!}{invRetailPrice!}'
export const FACTS = [
  `${RETAIL} | [itemWeight]重量：{itemWeight}`,
  '[productFactoryName]生产厂家：{productFactoryName?} | [itemValid]保质期：{itemValid}',
]

/** Amounts are followed by their unit on the screen, where paper has no room for it. */
export const inYuan = (row: string) => row.replace(/\{\w+(Amt|Pay)\}/g, '$&元')

export const totalOf = (label: string) => `${label}：{totalAmt} | 折扣金额：{discountAmt}`
export const OWED = '冲抵预收：{prePayAmt} | 新增欠款：{arrearAmt}'
export const GIVEN_BACK = '新增预收：{prePayAmt} | 冲抵欠款：{arrearAmt}'
export const OFFSET_RETURN = '抵扣退货金额：{returnOffsetAmt}'
export const ACCOUNT = '交易账户：{accountName}'
export const WAREHOUSE = '仓库：{warehouseName?}'
export const FROM_WAREHOUSE = '出货仓库：{warehouseName}'
export const RETURNED_BILL = '[returnOrderBillNo]退货单号：{returnOrderBillNo?}'
export const STILL_OWED = '[surplusQtyFormat]余货数量：{surplusQtyFormat}'

/** Stocktaking. */
export const COUNTED_GOODS = [
  '数量：{qty} | [invCheckAmtFormat]{invCheckAmtFormat}',
  '库存数量：{onhandQtyFormat}',
]
export const COUNT_FOOT = [
  '盘点仓库：{warehouseName}',
  '业务员：{salesmanName}',
  '录入日期：{billDate}',
  '[billRemark]整单备注：{billRemark}',
]

const SIGNED = ['XSD', 'XSY', 'XST', 'XTY', 'HHD', 'HDD', 'CXD', 'CHD', 'CHDD', 'DHD']
const SUMS = [
  '[billQtySumFormat]总数量：{billQtySumFormat}',
  '[itemWeightSumFormat]总重量：{itemWeightSumFormat} | [itemWeightAveragePrice]重量均价：{itemWeightAveragePrice}',
]
export const SUPERVISOR = '[boss]监督人：{boss} | [bossPhone]监督电话：{bossPhone}'

/** What a customer's bill ends with: its sums, whom to call, and where to sign. */
export const signedFoot = (billType: string, signature: string) =>
  SIGNED.includes(billType)
    ? [...(billType === 'CXD' ? [] : SUMS), SUPERVISOR, signature, '单据时间：{billDate}']
    : []
