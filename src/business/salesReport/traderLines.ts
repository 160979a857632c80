/*
 * Turns a customer or a salesman into the texts and the picture that stand for him.
 */
import type { CustomerSales, SalesmanSales } from '@/api/salesReports'

/** Who a customer or a salesman is, in a line or two. */
export function traderLines(trader: CustomerSales | SalesmanSales): string[] {
  const { classifyName, domainDescFormat, boss, phoneNumber } = trader as Partial<CustomerSales>
  // A pair without words joins to '', which becomes [] and vanishes in flatMap, so no blank line
  // is left.
  return [
    [classifyName, domainDescFormat],
    [boss, phoneNumber],
  ].flatMap((words) => words.filter(Boolean).join(' ') || [])
}

export const pictureOf = (trader: CustomerSales | SalesmanSales) =>
  'customerID' in trader ? trader.image || '/static/img/noCustomer.svg' : undefined

export const nameOf = (trader: CustomerSales | SalesmanSales) =>
  'customerID' in trader ? trader.customerName : trader.salesmanName
