import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import type { Customer } from './customers.ts'
import { sum } from './money.ts'

/** Three shops of one owner: the first of them pays for all. Everybody else settles for himself. */
const CHAIN = ['300481', '300569', '300633']

/** Who settles for one shop or several. */
export interface Unit {
  settlementCustomerId: string
  settlementCustomerName: string
  shops: readonly Customer[]
}

export function unitOf(company: Company, customerID: unknown): Unit {
  const { customerID: id } = company.customerWith(customerID)
  const shops = (CHAIN.includes(id) ? CHAIN : [id]).map((each) => company.customerWith(each))
  const [payer] = shops
  return { settlementCustomerId: payer!.customerID, settlementCustomerName: payer!.customerName, shops }
}

/** The unit with this id of its own. */
export function unitWith(company: Company, id: unknown): Unit {
  const unit = unitOf(company, id)
  if (unit.settlementCustomerId !== String(id)) throw new Refusal('结算单位不存在')
  return unit
}

/** What its shops owe and have paid in advance; with a brand, under that alone. */
export function balanceOfUnit({ book }: Company, { shops }: Unit, brandID?: string) {
  const balances = shops.map(({ customerID }) =>
    brandID ? book.brandBalanceOf(customerID, brandID) : book.balanceOf(customerID),
  )
  return {
    arrearAmt: sum(balances, ({ arrearAmt }) => arrearAmt),
    prePayAmt: sum(balances, ({ prePayAmt }) => prePayAmt),
  }
}
