/*
 * Holds the rows of each bill type as plain data in the notation of `BillLayout`; values and print
 * flags are applied later, by whoever reads the rows. Most types go through `bill`, which frames
 * the goods with a common head, and the purchase types also share a foot from `purchase`. The
 * others spell out their head, card and foot. The constants are computed when the module loads, so
 * they have to stand above `BILLS`.
 */
import type { BillLayout } from '../layout'
import {
  ACCOUNT,
  COUNT_FOOT,
  COUNTED_GOODS,
  DATE_AND_REMARK,
  FROM_WAREHOUSE,
  GIVEN_BACK,
  inYuan,
  OFFSET_RETURN,
  OWED,
  RETURNED_BILL,
  STILL_OWED,
  totalOf,
  WAREHOUSE,
} from '../sharedRows'
import { BAR_CODES, CAUSE, GOODS, HEADING, MEETING, PRICE_TYPE } from './goods'

const NUMBER = '^单号: {billNo}'
/**
 * `tags` is glued to the heading and so shares its row, while `card` adds rows below the goods.
 * Only `${title}` is filled in here: 换货单 gives `*换货单{(billStatus)}`, which `textOf` turns into
 * `*换货单(X)` for a status X, or `*换货单` without one.
 */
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

/**
 * Needs both the flag `orderBillNoIsShow` and a number in the field; otherwise the whole row goes.
 */
const SOURCE = '[orderBillNo]来源单号：{orderBillNo?}'
const total = (label: string) => inYuan(totalOf(label))
/**
 * Both lists must keep the same order, as names and rows are matched by place only. `map` also
 * hands `inYuan` an index and the list, so an optional second parameter there would receive them.
 */
const [DEBT, CREDIT, OFFSET] = [OWED, GIVEN_BACK, OFFSET_RETURN].map(inYuan) as [string, string, string]

/**
 * `source` lands between remark and date, and adds no row when left out.
 */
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
/**
 * Without a `?` the labels stay when an amount is empty: a `totalAmt` of 120 and no `payAmt` give
 * `采购金额：120元 | 实付金额：元`.
 */
const PAID = '采购金额：{totalAmt}元 | 实付金额：{payAmt}元'
const PRIZE = '兑奖券金额：{prizeAmt}元 | 折扣金额：{discountAmt}元'

/**
 * Goods and foot are parted in one place only: either the card ends with `-`, drawn after each
 * goods, or the foot begins with it, drawn once. `satisfies` checks every layout yet keeps the
 * exact keys in the type.
 */
export const BILLS = {
  XSD: bill(
    '销售单',
    PRICE_TYPE,
    ['-'],
    [total('销售总价'), DEBT, WAREHOUSE, OFFSET, ACCOUNT, '实收金额：{payAmt}', SOURCE],
  ),
  XST: bill(
    '销售退货单',
    PRICE_TYPE + CAUSE,
    ['-'],
    [
      total('退货总价'),
      CREDIT,
      WAREHOUSE,
      '冲抵销售金额：{offsetSalAmt}元',
      '实付金额：{payAmt}',
      RETURNED_BILL,
    ],
  ),
  HHD: bill(
    '还货单',
    PRICE_TYPE + MEETING,
    [STILL_OWED],
    ['-', total('还货总价'), DEBT, OFFSET, ACCOUNT, SOURCE],
  ),
  XSY: bill(
    '销售订单',
    PRICE_TYPE,
    [],
    ['-', total('销售总价'), DEBT, `付款类型：{payType} | ${ACCOUNT}`, FROM_WAREHOUSE],
  ),
  HDD: bill('还货订单', PRICE_TYPE + MEETING, [STILL_OWED], ['-', total('还货总价'), DEBT, FROM_WAREHOUSE]),
  XTY: bill('退货订单', PRICE_TYPE + CAUSE, ['-'], [total('退货总价'), CREDIT]),
  CHD: bill('换货单', CAUSE, [], ['-', '合计：{billQtyFormat}']),
  CHDD: bill('换货订单', CAUSE, [], ['-', FROM_WAREHOUSE]),
  DHD: bill(
    '订货单',
    PRICE_TYPE + MEETING,
    [],
    ['-', '实收金额：{payAmt}', total('订货总价'), DEBT, ACCOUNT],
  ),
  CGD: bill('采购进货单', PRICE_TYPE, [], purchase('入货仓库', [PAID, PRIZE, DEBT])),
  CGT: bill('采购退货单', PRICE_TYPE + CAUSE, [], purchase('出货仓库', [PAID, PRIZE, DEBT], [RETURNED_BILL])),
  CGDD: bill('采购订单', PRICE_TYPE, [], purchase('入货仓库', [PAID, '折扣金额：{discountAmt}元', DEBT])),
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
      [RETURNED_BILL],
    ),
  ),
  DBD: {
    head: ['^{appPrintCount}', '^单号: {billNo?}', '*{title}{(billStatus)}'],
    card: [
      HEADING,
      '数量：{qty} | [invPriceFormat]单价：{invPriceFormat?}',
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
    card: [HEADING, ...COUNTED_GOODS, ...BAR_CODES, ...DATE_AND_REMARK, '-'],
    foot: [...COUNT_FOOT, '[totalAmt]调整总金额：{totalAmt}元'],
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
} satisfies Record<string, BillLayout>
