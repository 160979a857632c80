import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import type { Customer } from './customers.ts'
import { sum } from './money.ts'

/** Who settles for one shop or several. */
export interface Unit {
  settlementCustomerId: string
  settlementCustomerName: string
  shops: readonly Customer[]
}

export function unitOf(company: Company, customerID: unknown): Unit {
  const customer = company.customerWith(customerID)
  const payer = company.customerWith(customer.settlementCustomerId || customer.customerID)
  const { customerID: settlementCustomerId, customerName: settlementCustomerName } = payer
  const others = company.customers.filter((each) => each.settlementCustomerId === settlementCustomerId)
  return { settlementCustomerId, settlementCustomerName, shops: [payer, ...others] }
}

/** Who may pay for a shop, as its file names him; nothing where it pays itself. */
export function payerOf(company: Company, id: string, shop?: Customer): string {
  if (!id || id === shop?.customerID) return ''
  const payer = company.customerWith(id)
  if (payer.settlementCustomerId) throw new Refusal(`“${payer.customerName}”由其他客户结算，不能作为结算单位`)
  if (shop && !shop.settlementCustomerId && unitOf(company, shop.customerID).shops.length > 1)
    throw new Refusal('该客户为其他客户结算，不能选择其他结算单位')
  return id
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
