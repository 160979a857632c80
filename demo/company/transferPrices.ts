import { pricesOf, type Goods } from './goods.ts'
import { money } from './money.ts'

/** Most goods are moved at what they sell for, some at their cost or at a price that was agreed. */
const moneyTypeOf = ({ itemID }: Goods) => ({ 1: 'A', 2: 'C' })[Number(itemID) % 7] ?? 'B'

/** All prices that a goods can be moved at, and which of them it is. */
export function transferPrices(goods: Goods) {
  const { salUnitConversion, midUnitConversion, costPrice } = goods
  const prices = pricesOf(goods)
  return {
    moneyType: moneyTypeOf(goods),
    ...prices,
    salCostPrice: money(costPrice * salUnitConversion),
    midCostPrice: money(costPrice * midUnitConversion),
    invCostPrice: money(costPrice),
    salContractPrice: money(prices.salUnitPrice * 0.9),
    midContractPrice: money(prices.midUnitPrice * 0.9),
    invContractPrice: money(prices.invUnitPrice * 0.9),
  }
}
