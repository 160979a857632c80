import type { Choice } from '../lists.ts'
import type { Bill } from './book.ts'

/** What a fee is for, by the account of expenses that it is booked under. */
const NAMES: Record<string, readonly string[]> = {
  6001: ['水电费', '办公用品', '招待费', '通讯费'],
  6002: ['车辆油费', '过路停车费', '维修保养', '车辆保险'],
  6003: ['陈列费', '堆头费', '进场费', '促销活动费'],
  6004: ['工作餐', '员工工资', '差旅费', '福利费'],
  6005: ['仓库租金', '装卸费', '仓库维修'],
}

export const feeTypesOf = (accountID: unknown): Choice[] =>
  (NAMES[String(accountID)] ?? []).map((text, at) => ({
    value: `${accountID}${String(at + 1).padStart(2, '0')}`,
    text,
  }))

const ALL = Object.keys(NAMES).flatMap(feeTypesOf)

/** Reports tell fees for customers and staff one by one; those of the house, its vehicles and its stock go together. */
const TOGETHER: Choice = { value: 'system', text: '其他费用' }
export const REPORTED_FEES: readonly Choice[] = [...['6003', '6004'].flatMap(feeTypesOf), TOGETHER]
export const reportedFeeOf = ({ feeName }: Bill) =>
  REPORTED_FEES.find(({ text }) => text === feeName) ?? TOGETHER

/** What only fees have, as whoever copies one reads it. */
export interface FeeFacts {
  startDate?: string
  endDate?: string
  mileage?: string
  fuelCharge?: string
  employeeID?: string
  employeeName?: string
}

export function feeFactsOf(bill: Bill, handName: string) {
  const { billType, payType, feeName, fee, date, totalAmt, postings, userID: handId } = bill
  if (billType !== 'FYD') return {}
  const { startDate = date, endDate = date } = fee ?? {}
  return {
    ...{ handId, handName },
    ...(payType === 'F' && { employeeID: handId, employeeName: handName }),
    ...fee,
    startDate,
    endDate,
    billStartEndDate: `${startDate}至${endDate}`,
    typeID: ALL.find(({ text }) => text === feeName)?.value ?? '',
    bankAccountID: postings.find(({ field }) => field === 'payAmt')?.id ?? '',
    // What the goods were worth that it was paid with.
    ...(payType === 'B' && { payAmt: totalAmt }),
  }
}
