import { numbered, UNIT_PRICES, type BillLayout } from '../layout'
import { isOn, listOf, type Fields } from '../models/text'
import { DATE_AND_REMARK, FACTS, shortVisit, STAY } from '../sharedRows'
import { BAR_CODES, HEADING, sums } from './goods'
import { printBill, printCards, printEnterprise, printRows, SIGNATURE, type Print } from './rows'

const VISIT_SUMS = [
  '销售总价：{salTotalAmt} | 退货总价：{salReturnTotalAmt}',
  '现金费用：{feeCashAmt} | 订货总额：{meetTotalAmt}',
  '还货数量：{returnMeetQtyFormat} | 换货数量：{exchangeQtyFormat}',
  '应上交金额：{needHandPay} | 收款总额：{payTotalAmt}',
]
const VISIT = ['^{customerName}', '*{title}', '业务员：{salesmanName}']

/** Several bills under one head. */
const trip =
  (top: string[], layoutOf: (bill: Fields) => BillLayout, end: string[]): Print =>
  (printer, receipt) => {
    const { head, lines } = receipt
    printEnterprise(printer, receipt)
    printRows(printer, receipt, ['*{title}', ...top], head)
    for (const bill of lines)
      printBill(printer, receipt, layoutOf(bill), bill, listOf(bill.printItemDetailModels))
    const foot = [
      '-',
      '销售：{saleTotalAmt}元 | 退货：{returnTotalAmt}元',
      '还货：{returnMeetQtyFormat} | 换货：{exchangeQtyFormat}',
      '折扣金额：{discountAmt} | 预收金额：{prePayAmt}',
      ...end,
    ]
    printRows(printer, receipt, foot, head)
  }

/** How a line of goods begins in a bill of this type. */
const heading = (bill: Fields, withCause: string[], withMeeting: string[]) => {
  const isOf = (types: string[]) => types.includes(String(bill.printBillType))
  return `${HEADING}{ (priceTypeDesc)}${isOf(withCause) ? '{ (causeDesc)}' : ''}${isOf(withMeeting) ? '{ (salOrderMeetName)}' : ''}`
}

export const VISITS: Record<string, Print> = {
  /** The bills of a vehicle on its tour. */
  CXD: trip(
    [
      '客户：{customerName} | 仓库：{warehouseName}',
      '业务：{salesmanName}',
      '时间：{billDate}',
      // Nobody shall overlook it.
      ...['{unRemark?}', '{unRemark?}', '{unRemark?}'],
    ],
    (bill) => {
      const hasMoney = ['XSD', 'XST'].includes(String(bill.printBillType))
      const { itemWeightSumFormat: weight, itemWeightAveragePrice: price } = bill
      return {
        head: ['*{title}', '^{appPrintCount}'],
        card: [
          heading(bill, ['XST', 'CHD'], ['HHD']),
          ...sums([...UNIT_PRICES, 'priceFormat'], hasMoney ? '{totalAmt}元' : '', '{totalAmt}元'),
          ...BAR_CODES,
          ...FACTS,
          ...DATE_AND_REMARK,
          '-',
        ],
        foot: [
          `总数量：{billQtyFormat} | ${hasMoney ? '总金额：{totalAmt}' : ''}`,
          ...(weight || price
            ? [
                `总重量：${weight ? '{itemWeightSumFormat}' : 0} | 重量均价：${price ? '{itemWeightAveragePrice}' : 0}`,
              ]
            : []),
        ],
      }
    },
    ['欠款金额：{arrearAmt} | 实收金额：{payAmt}'],
  ),

  /** The bills of visits to a shop. */
  DXD: trip(
    ['拜访人：{salesmanName} | 仓库：{warehouseName}', '门店：{customerName}', ...STAY],
    (bill) => {
      const hasMoney = !['HHD', 'HDD', 'CHD', 'CHDD'].includes(String(bill.printBillType))
      return {
        head: ['*{title}'],
        card: [
          heading(bill, ['XST', 'XTY', 'CHD', 'CHDD'], ['HHD', 'DHD', 'CXD', 'HDD']),
          // The quantity's flag counts as one of a price here.
          ...sums([...UNIT_PRICES, 'invQtyFormat'], hasMoney ? '{totalAmt}元' : '', '{totalAmt}'),
          ...BAR_CODES,
          ...FACTS,
          '-',
        ],
        foot: [
          `总数量：{billQtyFormat} | ${hasMoney ? '总金额：{totalAmt}' : ''}`,
          '[billRemark]整单备注：{billRemark?}',
        ],
      }
    },
    ['欠款变化：{arrearAmt} | 实收变化：{payAmt}', ...SIGNATURE],
  ),

  /** Visits, one after another. */
  DXDH(printer, receipt) {
    const visit = [
      ...VISIT,
      '仓库：{warehouse?}',
      ...STAY,
      ...VISIT_SUMS,
      '[arrearAmt]欠款余额：{arrearAmt} | [prePayAmt]预收款余额：{prePayAmt}',
      '[offsetDistance]偏差距离：{offsetDistance} | [isdeal]是否达成：{isdeal}',
    ]
    const { head, lines } = receipt
    printEnterprise(printer, receipt)
    printRows(printer, receipt, ['*'], head)
    printCards(
      printer,
      receipt,
      visit,
      lines.map((line) => ({ ...line, warehouse: head.warehouseName })),
    )
  },

  /** A salesman's day. */
  DAILY(printer, receipt) {
    const { head, flags, power } = receipt
    const balance = (row: string) => (power.isPrintBalance === 'Y' ? [row] : [])
    const full = [
      ...VISIT,
      ...STAY,
      ...VISIT_SUMS,
      ...balance('欠款余额：{arrearAmt} | 预收款余额：{prePayAmt}'),
    ]
    const rest = balance('剩余欠款：{arrearAmt} | 剩余预收：{prePayAmt}')
    const day = [
      '*销售日报',
      '销售总金额：{salTotalAmt} | 退货总金额：{salReturnTotalAmt}',
      '订货总金额：{meetTotalAmt} | 费用金额：{feeCashAmt}',
      '收欠款：{payArrearAmt} | 收预收款：{payPrePayAmt}',
      '冲抵欠款：{subArrearAmt} | 冲抵预收：{subPrePayAmtAmt}',
      '新增欠款：{addArrearAmt} | 新增预收：{addPrePayAmtAmt}',
      '应收金额：{ysAmt} | 优惠金额：{discountAmt}',
      '实收金额：{ssAmt}',
      '*',
      '业务员：{salesmanName}',
      '应上交金额：{needHandPay} | 已上交款：{handPay}',
      '支付方式：{payTypes}',
      '*',
      '日期：{beginDate} - {endDate}',
      '*拜访明细',
    ]
    printEnterprise(printer, receipt)
    printRows(printer, receipt, day, head)
    for (const [index, visit] of numbered(listOf(head.visitPrintHeadResponses), flags).entries()) {
      if (isOn(flags, 'oldDaily')) printRows(printer, receipt, shortVisit(visit, index, rest), visit)
      if (isOn(flags, 'visitPrintHeadResponses')) printRows(printer, receipt, full, visit)
    }
  },
}
