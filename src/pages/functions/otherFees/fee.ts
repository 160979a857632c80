import type { FeeAccount } from '@/business/fee/savedFee'
import type { Choice } from '@/domain/choice'
import { getAddDate, getNowFormatDate, type DateRange } from '@/domain/dates'
import type { Complaint } from '@/use/complaint'

/** What the company pays for, and the account whose fees it offers. */
export const KINDS = [
  { text: '人员费用', payType: 'F', accountID: '6004' },
  { text: '车辆费用', payType: 'E', accountID: '6002' },
  { text: '库房费用', payType: 'G', accountID: '6005' },
  { text: '普通费用', payType: 'D', accountID: '6001' },
] as const
export type PayType = (typeof KINDS)[number]['payType']

export interface OwnFee {
  period: DateRange
  type: readonly Choice[]
  employee: readonly Choice[]
  vehicle: readonly Choice[]
  warehouse: readonly Choice[]
  amount: string
  account: readonly Choice[]
  mileage: string
  fuelCharge: string
  handler: readonly Choice[]
  remark: string
}

/** `self`: who isn't the owner writes down his own fees only. */
export const emptyFee = (self: readonly Choice[], now = new Date()): OwnFee => ({
  period: [getAddDate(-3, now), getNowFormatDate(now)],
  type: [],
  employee: self,
  vehicle: [],
  warehouse: [],
  amount: '',
  account: [],
  mileage: '',
  fuelCharge: '',
  handler: self,
  remark: '',
})

/** What stands against sending it, in words. */
export function complaintOf(fee: OwnFee, payType: PayType): Complaint<keyof OwnFee> | undefined {
  if (!fee.type.length) return ['type', '请选择费用类型']
  if (!fee.account.length) return ['account', '请选择支付方式']
  if (payType === 'E' && !fee.vehicle.length) return ['vehicle', '请选择车辆']
  if (payType === 'F' && !fee.employee.length) return ['employee', '请选择职员']
  if (payType === 'G' && !fee.warehouse.length) return ['warehouse', '请选择仓库']
  if (!fee.handler.length) return ['handler', '请选择经手人']
  if (!Number(fee.amount)) return ['amount', '请输入金额']
  return Number(fee.amount) < 0 ? ['amount', '金额不能为负数'] : undefined
}

/** A choice as the two fields that the server reads. */
const named = ([choice]: readonly Choice[], id: string, name: string) =>
  choice && { [id]: choice.value, [name]: choice.text }

/** The fee as it is sent: without the fields that were left empty. */
export function toBody(fee: OwnFee, payType: PayType, pictures: readonly string[]) {
  const [vehicle] = fee.vehicle
  const texts = {
    payAmt: fee.amount,
    mileage: fee.mileage,
    fuelCharge: fee.fuelCharge,
    remark: fee.remark,
    picStr: pictures.join(','),
  }
  return {
    payType,
    ...(payType === 'F' && { startDate: fee.period[0], endDate: fee.period[1] }),
    ...named(fee.type, 'typeID', 'typeName'),
    ...named(fee.account, 'accountID', 'accountName'),
    ...named(fee.employee, 'employeeID', 'employeeName'),
    ...named(fee.handler, 'handId', 'handName'),
    ...named(fee.warehouse, 'warehouseID', 'warehouseName'),
    ...(vehicle && {
      warehouseID: vehicle.warehouseID ?? '',
      warehouseName: vehicle.warehouseName ?? '',
      licenseNum: vehicle.text,
    }),
    ...Object.fromEntries(Object.entries(texts).filter(([, text]) => text)),
  }
}

/** A saved fee that another one begins with. */
export interface SavedOwnFee extends FeeAccount {
  typeID?: string
  feeBillTypeName?: string
  warehouseID?: string
  warehouseName?: string
  startDate?: string
  endDate?: string
  payAmt?: string | number
  remark?: string
  mileage?: string | number
  fuelCharge?: string | number
  handId?: string
  handName?: string
  employeeID?: string
  employeeName?: string
}

const choice = (value?: string, text = ''): Choice[] => (value ? [{ value, text }] : [])

/** What can be taken over at once; the rest is chosen from lists that are on their way. */
export function copiedFee(saved: SavedOwnFee, empty: OwnFee): OwnFee {
  const { startDate, endDate, payAmt, mileage, fuelCharge, remark } = saved
  const { employee, handler, period } = empty
  return {
    ...empty,
    period: startDate && endDate ? [startDate, endDate] : period,
    amount: String(payAmt ?? ''),
    mileage: String(mileage ?? ''),
    fuelCharge: String(fuelCharge ?? ''),
    remark: remark ?? '',
    warehouse: choice(saved.warehouseID, saved.warehouseName),
    employee: employee.length ? employee : choice(saved.employeeID, saved.employeeName),
    handler: handler.length ? handler : choice(saved.handId, saved.handName),
  }
}
