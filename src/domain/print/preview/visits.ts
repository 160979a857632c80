import { numbered, type BillLayout } from '../layout'
import { isOn, listOf, type Fields } from '../models/text'
import type { Receipt } from '../receipt'
import { shortVisit, STAY } from '../sharedRows'
import { CAUSE, GOODS, HEADING, MEETING, PRICE_TYPE, vehicleGoods } from './goods'
import { billRows, cardsOf, rowsOf, type Row } from './rows'

type Section = (receipt: Receipt, head: Fields) => Row[]

const VISIT_SUMS = [
  '销售总价：{salTotalAmt}元 | 退货总价：{salReturnTotalAmt}元',
  '现金费用：{feeCashAmt}元 | 订货总额：{meetTotalAmt}元',
  '还货数量：{returnMeetQtyFormat} | 换货数量：{exchangeQtyFormat}',
  '应上交金额：{needHandPay}元 | 收款总额：{payTotalAmt}元',
]
export const SUPERVISOR = '[boss]监督人：{boss} | [bossPhone]监督电话：{bossPhone}'
export const SIGNATURE = '[salesmanPhone]业务电话：{salesmanPhone} | [signer]签收人：__________'

const DAY_SUMS = [
  '^{publicEnterpriseName}',
  '*销售日报',
  '销售总金额：{salTotalAmt}元 | 退货总金额：{salReturnTotalAmt}元',
  '订货总金额：{meetTotalAmt}元 | 费用金额：{feeCashAmt}元',
  '收欠款：{payArrearAmt}元 | 收预收款：{payPrePayAmt}元',
  '冲抵欠款：{subArrearAmt}元 | 冲抵预收：{subPrePayAmtAmt}元',
  '新增欠款：{addArrearAmt}元 | 新增预收：{addPrePayAmtAmt}元',
  '应收金额：{ysAmt}元 | 优惠金额：{discountAmt}元',
  '实收金额：{ssAmt}元',
  '-',
  '业务员：{salesmanName}',
  '应上交金额：{needHandPay}元 | 已上交款：{handPay}元',
  '支付方式：{payTypes}',
  '-',
  '日期：{beginDate} - {endDate}',
]

const counted = (hasMoney: boolean) => `总数量：{billQtyFormat}${hasMoney ? ' | 总金额：{totalAmt}元' : ''}`

/** Several bills under one head; a bill without a list of goods shows its title alone. */
const trip =
  (top: string[], layoutOf: (billType: string) => BillLayout, foot: string[]): Section =>
  ({ lines, flags }, head) => [
    ...rowsOf(['^{publicEnterpriseName}', '*{title}', ...top], head, flags),
    ...lines.flatMap((bill) => {
      const layout = layoutOf(String(bill.printBillType))
      const goods = bill.printItemDetailModels
      return goods ? billRows(layout, bill, listOf(goods), flags) : rowsOf(layout.head, bill, flags)
    }),
    ...rowsOf(
      [
        '-',
        '销售：{saleTotalAmt}元 | 退货：{returnTotalAmt}元',
        '还货：{returnMeetQtyFormat} | 换货：{exchangeQtyFormat}',
        '折扣金额：{discountAmt} | 预收金额：{prePayAmt}',
        ...foot,
      ],
      head,
      flags,
    ),
  ]

export const VISITS: Record<string, Section> = {
  /** A salesman's day. */
  DAILY({ power, flags }, head) {
    const visits = listOf(head.visitPrintHeadResponses)
    const balance = (layout: string) => (power.isPrintBalance === 'Y' ? [layout] : [])
    const full = [
      '^{customerName}',
      '*{title}',
      '业务员：{salesmanName}',
      ...STAY,
      ...VISIT_SUMS,
      ...balance('欠款余额：{arrearAmt}元 | 预收款余额：{prePayAmt}元'),
    ]
    const short = balance('剩余欠款：{arrearAmt}元 | 剩余预收：{prePayAmt}元')
    const heading = rowsOf(['*拜访明细'], head, flags)
    return [
      ...rowsOf(DAY_SUMS, head, flags),
      ...(isOn(flags, 'visitPrintHeadResponses') ? [...heading, ...cardsOf(full, visits, flags)] : []),
      ...(isOn(flags, 'oldDaily')
        ? [
            ...heading,
            ...numbered(visits, flags).flatMap((visit, index) =>
              rowsOf(shortVisit(visit, index, short), visit, flags),
            ),
          ]
        : []),
    ]
  },

  /** Visits, one after another. */
  DXDH({ lines, flags }, head) {
    const visit = [
      '^{customerName}',
      '*{title}',
      '业务员：{salesmanName}',
      '仓库：{warehouse?}',
      ...STAY,
      ...VISIT_SUMS,
      '[arrearAmt]欠款余额：{arrearAmt}元 | [prePayAmt]预收款余额：{prePayAmt}元',
      '[offsetDistance]偏差距离：{offsetDistance} | [isdeal]是否达成：{isdeal}',
    ]
    const visits = lines.map((line) => ({ ...line, warehouse: head.warehouseName }))
    return [...rowsOf(['^{publicEnterpriseName}'], head, flags), ...cardsOf(visit, visits, flags)]
  },

  /** The bills of a visit. */
  DXD: trip(
    ['拜访人：{salesmanName} | 仓库：{warehouseName}', '门店：{customerName}', ...STAY],
    (type) => {
      const cause = ['XST', 'XTY', 'CHD', 'CHDD'].includes(type) ? CAUSE : ''
      const meeting = ['HHD', 'DHD', 'CXD', 'HDD'].includes(type) ? MEETING : ''
      const hasMoney = !['HHD', 'HDD', 'CHD', 'CHDD'].includes(type)
      return {
        head: ['*{title}'],
        card: [HEADING + PRICE_TYPE + cause + meeting, ...GOODS, '-'],
        foot: [counted(hasMoney), '[billRemark]整单备注：{billRemark?}'],
      }
    },
    ['欠款变化：{arrearAmt} | 实收变化：{payAmt}', SUPERVISOR, SIGNATURE],
  ),

  /** What a vehicle sold, took back and exchanged. */
  CXD: trip(
    ['客户：{customerName} | 仓库：{warehouseName}', '业务：{salesmanName}', '时间：{billDate}'],
    (type) => {
      const cause = ['XST', 'CHD'].includes(type) ? CAUSE : ''
      const meeting = type === 'HHD' ? MEETING : ''
      const hasMoney = ['XSD', 'XST'].includes(type)
      return {
        head: ['*{title}', '^{appPrintCount}'],
        card: [HEADING + PRICE_TYPE + cause + meeting, ...vehicleGoods(hasMoney), '-'],
        foot: [
          counted(hasMoney),
          '[itemWeightSumFormat]总重量：{itemWeightSumFormat?} | [itemWeightAveragePrice]重量均价：{itemWeightAveragePrice?}',
        ],
      }
    },
    ['欠款金额：{arrearAmt} | 实收金额：{payAmt}'],
  ),
}
