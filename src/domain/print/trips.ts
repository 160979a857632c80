import { STAY } from './visitRows'

/** Several bills under one head, each with its goods. */
export interface Trip {
  top: string[]
  end: string[]
  /** Bills whose goods tell why they come back, or at which order meeting they were bought. */
  withCause: string[]
  withMeeting: string[]
  hasMoney: (billType: string) => boolean
}

/** The bills of a vehicle at one customer's. */
export const VEHICLE_TRIP: Trip = {
  top: ['客户：{customerName} | 仓库：{warehouseName}', '业务：{salesmanName}', '时间：{billDate}'],
  end: ['欠款金额：{arrearAmt} | 实收金额：{payAmt}'],
  withCause: ['XST', 'CHD'],
  withMeeting: ['HHD'],
  hasMoney: (billType) => ['XSD', 'XST'].includes(billType),
}

/** The bills of a visit to a shop. */
export const VISIT_TRIP: Trip = {
  top: ['拜访人：{salesmanName} | 仓库：{warehouseName}', '门店：{customerName}', ...STAY],
  end: ['欠款变化：{arrearAmt} | 实收变化：{payAmt}'],
  withCause: ['XST', 'XTY', 'CHD', 'CHDD'],
  withMeeting: ['HHD', 'DHD', 'CXD', 'HDD'],
  hasMoney: (billType) => !['HHD', 'HDD', 'CHD', 'CHDD'].includes(billType),
}

/** What the bills come to. */
export const tripSums = ({ end }: Trip) => [
  '-',
  '销售：{saleTotalAmt}元 | 退货：{returnTotalAmt}元',
  '还货：{returnMeetQtyFormat} | 换货：{exchangeQtyFormat}',
  '折扣金额：{discountAmt} | 预收金额：{prePayAmt}',
  ...end,
]

/** The fields that stand in brackets behind the name of the goods. */
export const notesOf = ({ withCause, withMeeting }: Trip, billType: string) => [
  'priceTypeDesc',
  ...(withCause.includes(billType) ? ['causeDesc'] : []),
  ...(withMeeting.includes(billType) ? ['salOrderMeetName'] : []),
]
