import type { BillHead } from '@/api/classicGoods'
import type { GoodsSource } from '@/components/classic/goodsList'
import { num } from '@/domain/bill/units'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import type { ClassicLine } from '@/domain/classic/line'
import { readAgreementCustomer } from './customer'

/** Goods that a shop is promised for each period. They lie nowhere yet. */
export const PROMISED_GOODS = CLASSIC_KINDS.agreementGoods[0]!

export const PROMISED_SOURCE: GoodsSource = {
  saleType: 'A',
  searchType: 'A',
  tags: [],
  hasCategories: true,
  hasOwnCategories: true,
  tagsEndSearch: true,
}

export const promisedHead = (): BillHead => ({
  customerID: String(readAgreementCustomer().customerID ?? ''),
  warehouseID: '',
})

/** A line as the agreement keeps it: what was entered is what a period holds. */
export const asPromised = (line: ClassicLine): ClassicLine => ({
  ...line,
  cashSalQty: num(line.salUnitQty),
  cashMidQty: num(line.midUnitQty),
  cashInvQty: num(line.invUnitQty),
  totalAmt: num(line.amt),
})
