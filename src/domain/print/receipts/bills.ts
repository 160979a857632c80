/*
 * Holds built-in receipts by bill type, each a function that writes to a printer. Their layouts
 * are text rows for the head, for each line of goods and for the foot, which `printBill` fills
 * from the receipt. `trade` builds such a layout for bills of customers and suppliers and hands it
 * to `bill`, while DBD writes its opening lines itself. Nothing is printed until the chosen
 * function gets a printer and a receipt.
 */
import type { Fields } from '../fields'
import type { BillLayout } from '../layout'
import type { Receipt } from '../receipt'
import {
  ACCOUNT,
  COUNT_FOOT,
  COUNTED_GOODS,
  DATE_AND_REMARK,
  FROM_WAREHOUSE,
  GIVEN_BACK,
  OFFSET_RETURN,
  OWED,
  RETURNED_BILL,
  STILL_OWED,
  totalOf,
  WAREHOUSE,
} from '../sharedRows'
import { BAR_CODES, goodsRows, HEADING } from './goods'
import { printBill, printEnterprise, printRows, type Print } from './rows'

/**
 * `printRows` takes a leading ^ as text to be filled up with spaces, and a lone * as a whole line
 * of stars.
 */
const NUMBERED = ['^{appPrintCount}', '*', '^单号：{billNo}']
/**
 * Here the title is a field of the head; `trade` has a fixed text in its place.
 */
const TITLE = '*{title}{(billStatus)}'

/** `more` gives fields that the rows name and the head lacks. */
const bill =
  (layout: BillLayout, more?: (receipt: Receipt) => Fields): Print =>
  (printer, receipt) => {
    printEnterprise(printer, receipt)
    // `more` is spread last, so its fields win over those of the head. They reach the head and
    // foot rows but not the goods, which are filled from the lines.
    printBill(printer, receipt, layout, { ...receipt.head, ...more?.(receipt) }, receipt.lines)
  }

/** A bill of a customer or supplier. `notes` stand behind the name of the goods, `more` below them. */
const trade =
  (title: string, notes: string, foot: string[], more: string[] = []): Print =>
  (printer, receipt) => {
    const head = [...NUMBERED, '^{customerName}', `*${title}{(billStatus)}`]
    // Built anew for each receipt because `goodsRows` depends on `isBatch`. The last row draws a
    // rule below each line of goods.
    const card = [HEADING + notes, ...goodsRows(receipt.isBatch), ...more, '-']
    bill({ head, card, foot })(printer, receipt)
  }

const PRICE_TYPE = ' {(priceTypeDesc)}'
const CAUSE = ' {(causeDesc)}'
const MEETING = ' {(salOrderMeetName)}'

const SOURCE = '[orderBillNo]来源单号：{orderBillNo}'

/**
 * The foot of both purchase bills. They differ only in the label of the warehouse and in the
 * direction of the balance: CGD passes `OWED`, CGT passes `GIVEN_BACK`.
 */
const purchase = (warehouse: string, balance: string) => [
  '供应商：{customerName}',
  `${warehouse}：{warehouseName} | 业务员：{salesmanName}`,
  '采购金额：{totalAmt} | 实付金额：{payAmt}',
  '兑奖券金额：{prizeAmt} | 折扣金额：{discountAmt}',
  balance,
  `${ACCOUNT} | 收款方式：{payMethod}`,
  '备注：{billRemark}',
  '单据时间：{billDate}',
]

/**
 * `RECEIPTS` spreads these after `MODEL_ONLY` and before `VISITS`, so with equal keys a later
 * table wins. In HHD and HDD, `STILL_OWED` is the last argument of `trade` and therefore stands
 * under each line of goods, not in the foot.
 */
export const BILLS = {
  XSD: trade('销售单', PRICE_TYPE, [
    totalOf('销售总价'),
    OWED,
    OFFSET_RETURN,
    WAREHOUSE,
    '实收金额：{payAmt}',
    ACCOUNT,
    SOURCE,
  ]),
  XSY: trade('销售订单', PRICE_TYPE, [
    totalOf('销售总价'),
    OWED,
    `付款类型：{payType} | ${ACCOUNT}`,
    FROM_WAREHOUSE,
  ]),
  XST: trade('销售退货单', PRICE_TYPE + CAUSE, [
    totalOf('退货总价'),
    GIVEN_BACK,
    WAREHOUSE,
    '抵扣销售金额：{offsetSalAmt}',
    '实付金额：{payAmt}',
    RETURNED_BILL,
  ]),
  XTY: trade('退货订单', PRICE_TYPE + CAUSE, [totalOf('退货总价'), OWED]),
  HHD: trade(
    '还货单',
    PRICE_TYPE + MEETING,
    [totalOf('还货总价'), GIVEN_BACK, OFFSET_RETURN, ACCOUNT, SOURCE],
    [STILL_OWED],
  ),
  HDD: trade(
    '还货订单',
    PRICE_TYPE + MEETING,
    [totalOf('还货总价'), OWED, FROM_WAREHOUSE, ACCOUNT],
    [STILL_OWED],
  ),
  CHD: trade('换货单', CAUSE, ['合计：{billQtyFormat}']),
  CHDD: trade('换货订单', CAUSE, [FROM_WAREHOUSE]),
  DHD: trade('订货单', '{ (priceTypeDesc)}{ (causeDesc)}{ (salOrderMeetName)}', [
    '实收金额：{payAmt}',
    totalOf('订货总价'),
    OWED,
    ACCOUNT,
  ]),
  CGD: trade('采购进货单', PRICE_TYPE, purchase('入货仓库', OWED)),
  CGT: trade('采购退货单', PRICE_TYPE + CAUSE, purchase('出货仓库', GIVEN_BACK)),

  PKD: bill({
    head: [...NUMBERED, TITLE],
    card: [HEADING, ...COUNTED_GOODS, ...BAR_CODES, ...DATE_AND_REMARK, '-'],
    foot: [...COUNT_FOOT, '[totalAmt]调整总金额：{totalAmt}'],
  }),

  /** The stock under a filter. */
  CINV: bill(
    {
      head: ['*{title}', ''],
      card: [
        `${HEADING} | {onhandQtyFormat}`,
        '生产日期：{productionDate?}',
        ...BAR_CODES,
        '[availableQty]可用数量：{availableQtyFormat} | [availableQty][invPrice]单价：{invPriceFormat}',
        '[!availableQty][invPrice]单价：{invPriceFormat}',
        '-',
      ],
      foot: ['合计：{onhandQtySumFormat} | [itemTotalAmt]总金额：{itemTotalAmt}元'],
    },
    ({ head }) => ({ title: head.title || '*' }),
  ),

  /** What was sold of each goods. */
  XSIHZ: bill(
    {
      head: ['*', '*销售汇总'],
      card: ['{number}. {itemName}', '{salType?}', '{returnType?}', '{returnMeetType?}', '-'],
      foot: [
        '{itemKind} | {saleSum}',
        '{returnSum} | {saleBackSum}',
        '汇总时间：{startDate} - {endDate}',
        '打印人：{userName?}',
      ],
    },
    ({ userName }) => ({ userName }),
  ),

  DBD(printer, receipt) {
    // A missing title becomes a star, which `printRows` then fills up with stars to a plain rule.
    const head: Fields = { ...receipt.head, title: receipt.head.title || '*' }
    printRows(printer, receipt, ['^{appPrintCount}'], head)
    // The count fills its line, so that the number begins on the next one.
    printer.printTextFill(head.billNo ? `单号：${head.billNo}` : '')
    // The number of the bill is already on paper by now, so the head has only the title, without
    // `NUMBERED`.
    const layout = {
      head: [TITLE],
      card: [
        HEADING,
        '数量：{qty} | [invPriceFormat]单价：{invPriceFormat?}',
        ...BAR_CODES,
        ...DATE_AND_REMARK,
        '-',
      ],
      foot: [
        '{unRemark?}',
        '业务员：{salesmanName}',
        '录入日期：{billDate}',
        '出：{outWarehouseName} | 入：{inWarehouseName}',
        '[totalAmt]合计金额：{totalAmt}',
        '[billQtySumFormat]总数量：{billQtySumFormat} | [itemWeightSumFormat]总重量：{itemWeightSumFormat}',
      ],
    }
    // Takes the local `head`, not `receipt.head`, or the title would lose its fallback.
    printBill(printer, receipt, layout, head, receipt.lines)
  },
} satisfies Record<string, Print>
