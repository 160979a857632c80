/** A row: its label, and the fields of how many there are and what they come to. */
export type Row = readonly [label: string, count: string, amount: string]

/** A kind of bill, and how its bills are found again. */
export interface Kind {
  row: Row
  /** Money comes in with it, or is paid out; for some neither is marked. */
  way?: 'in' | 'out'
  billType: string
  billTypeSelect: string
  /** What the salesman did with them. */
  tag: string
}

/** Who brings the money of a sale is for the company to say. */
export const kindsFor = (power: { checkOutPersonType?: string; isMaterialManage?: string }): Kind[] => {
  const seller = power.checkOutPersonType === 'A' ? 'createUser' : 'deliverUser'
  const kind = (row: Row, way: Kind['way'], billType: string, billTypeSelect: string, tag: string): Kind => ({
    row,
    way,
    billType,
    billTypeSelect,
    tag,
  })
  return [
    kind(['销售单', 'saleNum', 'salePayAmt'], 'in', 'XSD', 'XSD', seller),
    kind(['订货单', 'ordermeetNum', 'ordermeetPayAmt'], 'in', 'DHD', '', 'salesman'),
    kind(['收欠款', 'arrearNum', 'arrearPayAmt'], 'in', 'SKD', '', 'salesman'),
    kind(['收预款', 'prepayNum', 'prepayAmt'], 'in', 'SKD', '', 'salesman'),
    kind(['退货单', 'returnNum', 'returnPayAmt'], 'out', 'XST', 'XST', seller),
    kind(['费用单', 'feeNum', 'feePayAmt'], 'out', 'FYD', 'FYD_A,FYD_B', 'handle'),
    kind(['订还货单', 'meetRetBillNum', 'meetRetPayTotalAmt'], 'out', 'XSD', 'HHD', 'deliverUser'),
    kind(['换货单', 'exchangeBillNum', 'exchangePayTotalAmt'], 'out', 'XST', 'CHD', 'deliverUser'),
    kind(['协议兑付单', 'agreementBillNum', 'agreementPayTotalAmt'], 'out', 'FYD', 'FHD,FOD', 'deliverUser'),
    kind(['借还货单', 'stillBillNum', 'stillPayTotalAmt'], 'out', 'XSD', 'JRD', 'deliverUser'),
    ...(power.isMaterialManage === 'Y'
      ? [
          kind(['物料投放', 'putBillNum', 'putPayTotalAmt'], 'in', 'WLTF', '', 'handle'),
          kind(['物料回收', 'recoveryBillNum', 'recoveryPayTotalAmt'], 'out', 'WLHS', '', 'handle'),
        ]
      : []),
    kind(['补差价单', 'adjustBillNum', 'adjustPayTotalAmt'], undefined, 'FYD', 'TZD', 'handle'),
  ]
}

export const BALANCES: readonly Row[] = [
  ['新增欠款', 'addArrearNum', 'addArrearAmt'],
  ['使用欠款', 'reduceArrearNum', 'reduceArrearAmt'],
  ['新增预收', 'addPrepayNum', 'addPrepayAmt'],
  ['使用预收', 'reducePrepayNum', 'reducePrepayAmt'],
]

export const SALES: readonly Row[] = [
  ['销售汇总', 'saleItemNum', 'saleTotalAmt'],
  ['退货汇总', 'returnItemNum', 'returnTotalAmt'],
]
export const MEETINGS: Row = ['订货汇总', 'ordermeetItemNum', 'ordermeetTotalAmt']
