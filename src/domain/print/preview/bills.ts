import type { BillLayout } from '../layout'
import { DATE_AND_REMARK } from '../sharedRows'
import { BAR_CODES, CAUSE, GOODS, HEADING, MEETING, PRICE_TYPE } from './goods'

const NUMBER = '^单号: {billNo}'
const bill = (title: string, tags: string, card: string[], foot: string[]): BillLayout => ({
  head: [
    '^{publicEnterpriseName}',
    '^{appPrintCount}',
    '-',
    NUMBER,
    '^{customerName}',
    `*${title}{(billStatus)}`,
  ],
  card: [HEADING + tags, ...GOODS, ...card],
  foot,
})

const total = (label: string) => `${label}：{totalAmt}元 | 折扣金额：{discountAmt}元`
const OWED = '冲抵预收：{prePayAmt}元 | 新增欠款：{arrearAmt}元'
const GIVEN_BACK = '新增预收：{prePayAmt}元 | 冲抵欠款：{arrearAmt}元'
const ACCOUNT = '交易账户：{accountName}'
const SOURCE = '[orderBillNo]来源单号：{orderBillNo?}'
const RETURNED = '[returnOrderBillNo]退货单号：{returnOrderBillNo?}'
const STILL_OWED = '[surplusQtyFormat]余货数量：{surplusQtyFormat}'
const WAREHOUSE = '仓库：{warehouseName?}'
const FROM_WAREHOUSE = '出货仓库：{warehouseName}'

const purchase = (warehouse: string, sums: string[], source: string[] = []) => [
  '-',
  '供应商：{customerName}',
  `${warehouse}：{warehouseName} | 业务员：{salesmanName}`,
  ...sums,
  `${ACCOUNT} | 收款方式：{payMethod}`,
  '备注：{billRemark}',
  ...source,
  '单据时间：{billDate}',
]
const PAID = '采购金额：{totalAmt}元 | 实付金额：{payAmt}元'
const PRIZE = '兑奖券金额：{prizeAmt}元 | 折扣金额：{discountAmt}元'

const COUNTED = '数量：{qty}'

export const BILLS: Record<string, BillLayout> = {
  XSD: bill(
    '销售单',
    PRICE_TYPE,
    ['-'],
    [
      total('销售总价'),
      OWED,
      WAREHOUSE,
      '抵扣退货金额：{returnOffsetAmt}元',
      ACCOUNT,
      '实收金额：{payAmt}',
      SOURCE,
    ],
  ),
  XST: bill(
    '销售退货单',
    PRICE_TYPE + CAUSE,
    ['-'],
    [
      total('退货总价'),
      GIVEN_BACK,
      WAREHOUSE,
      '冲抵销售金额：{offsetSalAmt}元',
      '实付金额：{payAmt}',
      RETURNED,
    ],
  ),
  HHD: bill(
    '还货单',
    PRICE_TYPE + MEETING,
    [STILL_OWED],
    ['-', total('还货总价'), OWED, '抵扣退货金额：{returnOffsetAmt}元', ACCOUNT, SOURCE],
  ),
  XSY: bill(
    '销售订单',
    PRICE_TYPE,
    [],
    ['-', total('销售总价'), OWED, `付款类型：{payType} | ${ACCOUNT}`, FROM_WAREHOUSE],
  ),
  HDD: bill('还货订单', PRICE_TYPE + MEETING, [STILL_OWED], ['-', total('还货总价'), OWED, FROM_WAREHOUSE]),
  XTY: bill('退货订单', PRICE_TYPE + CAUSE, ['-'], [total('退货总价'), GIVEN_BACK]),
  CHD: bill('换货单', CAUSE, [], ['-', '合计：{billQtyFormat}']),
  CHDD: bill('换货订单', CAUSE, [], ['-', FROM_WAREHOUSE]),
  DHD: bill(
    '订货单',
    PRICE_TYPE + MEETING,
    [],
    ['-', '实收金额：{payAmt}', total('订货总价'), OWED, ACCOUNT],
  ),
  CGD: bill('采购进货单', PRICE_TYPE, [], purchase('入货仓库', [PAID, PRIZE, OWED])),
  CGT: bill('采购退货单', PRICE_TYPE + CAUSE, [], purchase('出货仓库', [PAID, PRIZE, OWED], [RETURNED])),
  CGDD: bill('采购订单', PRICE_TYPE, [], purchase('入货仓库', [PAID, '折扣金额：{discountAmt}元', OWED])),
  CGTD: bill(
    '采购退货订单',
    PRICE_TYPE + CAUSE,
    [],
    purchase(
      '出货仓库',
      [
        '采购金额：{totalAmt}元 | 实收金额：{payAmt}元',
        '折扣金额：{discountAmt}元',
        '预收金额：{prePayAmt}元 | 欠款金额：{arrearAmt}元',
      ],
      [RETURNED],
    ),
  ),
  DBD: {
    head: ['^{appPrintCount}', '^单号: {billNo?}', '*{title}{(billStatus)}'],
    card: [
      HEADING,
      `${COUNTED} | [invPriceFormat]单价：{invPriceFormat?}`,
      ...BAR_CODES,
      ...DATE_AND_REMARK,
      '-',
    ],
    foot: [
      '业务员：{salesmanName}',
      '录入日期：{billDate}',
      '出：{outWarehouseName} | 入：{inWarehouseName}',
      '[totalAmt]合计金额：{totalAmt}元',
      '备注：{remark}',
      '[billQtySumFormat]总数量：{billQtySumFormat} | [itemWeightSumFormat]总重量：{itemWeightSumFormat}',
    ],
  },
  PKD: {
    head: ['^{publicEnterpriseName}', '^{appPrintCount}', '-', NUMBER, '*{title}{(billStatus)}'],
    card: [
      HEADING,
      `${COUNTED} | [invCheckAmtFormat]{invCheckAmtFormat}`,
      '库存数量：{onhandQtyFormat}',
      ...BAR_CODES,
      ...DATE_AND_REMARK,
      '-',
    ],
    foot: [
      '盘点仓库：{warehouseName}',
      '业务员：{salesmanName}',
      '录入日期：{billDate}',
      '[billRemark]整单备注：{billRemark}',
      '[totalAmt]调整总金额：{totalAmt}元',
    ],
  },
  // The stock under a filter.
  CINV: {
    head: ['*{title}'],
    card: [
      `${HEADING} | {onhandQtyFormat}`,
      '生产日期：{productionDate?}',
      ...BAR_CODES,
      '[availableQty]可用数量：{availableQtyFormat} | [invPrice]单价：{invPriceFormat}',
      '-',
    ],
    foot: ['合计：{onhandQtySumFormat} | [itemTotalAmt]总金额：{itemTotalAmt}元'],
  },
  // What was sold of each goods.
  XSIHZ: {
    head: ['^{publicEnterpriseName}', '*销售汇总'],
    card: ['{number}.{itemName}', '{salType}', '{returnType}', '{returnMeetType}', '-'],
    foot: ['{itemKind} | {saleSum}', '{returnSum} | {saleBackSum}', '汇总时间：{startDate} - {endDate}'],
  },
}
