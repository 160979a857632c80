/*
 * Asks the server for summary figures: sales and profit, capital, customer accounts, warehouse,
 * orders, and the figures of one day. The queries by period share PeriodQuery, so one chosen
 * period can be handed to each of them unchanged, while queryDay sends none. Answers are passed on
 * without defaults, so callers must cope with fields that are missing or null.
 */
import { ask } from '@/common/request'
import { busy, ERP } from './calls'

/**
 * Can arrive as text, so convert it before adding: "5" + 3 gives "53", not 8.
 */
export type Amount = number | string | null

/** One period: a day (2024-05-17), a month (2024-05) or a year (2024). */
export interface PeriodQuery {
  /**
   * Must fit the form of queryDate, for example "Month" with 2024-05. The types don't check that
   * the two agree.
   */
  periodType: 'Day' | 'Month' | 'Year'
  queryDate: string
}

export interface Sums {
  totalSaleMoney?: Amount
  compareTotalSaleMoney?: Amount
  grossMargin?: Amount
  grossMarginRate?: Amount
  compareGrossMargin?: Amount
  cost?: Amount
  compareCost?: Amount
  profit?: Amount
  compareProfit?: Amount
}
export const querySums = (query: PeriodQuery) => ask<Sums>(`${ERP}HomeStatistics/queryHomeStatistics`, query)

export interface AccountAmount {
  capitalAccountName: string
  capitalAccountAmt?: Amount
}
export interface Capital {
  currentPeriodNetAmt?: Amount
  changePeriodNetAmt?: Amount
  currentPeriodInAmt?: Amount
  changePeriodInAmt?: Amount
  currentPeriodOutAmt?: Amount
  changePeriodOutAmt?: Amount
  inDetailList?: AccountAmount[] | null
  outDetailList?: AccountAmount[] | null
}
export const queryCapital = (query: PeriodQuery) => ask<Capital>(`${ERP}business/selectCapital.html`, query)

export interface CustomerAccount {
  currentArrearChangeAmt?: Amount
  arrearChangeAmt?: Amount
  currentArrearAddAmt?: Amount
  arrearAddAmt?: Amount
  currentArrearReduceAmt?: Amount
  arrearReduceAmt?: Amount
  currentPrePayChangeAmt?: Amount
  prePayChangeAmt?: Amount
  currentPrePayAddAmt?: Amount
  prePayAddAmt?: Amount
  currentPrePayReduceAmt?: Amount
  prePayReduceAmt?: Amount
}
export const queryCustomerAccount = (query: PeriodQuery) =>
  ask<CustomerAccount>(`${ERP}business/selectCustomerAccount.html`, query)

export interface StockMovement {
  /** Spelt so by the server. */
  warehosueAccountName: string
  billNum?: Amount
  accountAmt?: Amount
  /**
   * Text, unlike the two amounts above, so it can't simply be added up.
   */
  qtySum?: string | null
}
export interface WarehouseAccount {
  incomeAmt?: Amount
  costAmt?: Amount
  inDetailList?: StockMovement[] | null
}
export const queryWarehouseAccount = (query: PeriodQuery) =>
  ask<WarehouseAccount>(`${ERP}business/selectWarehouseAccount.html`, query)

export interface OrderState {
  billStatusStr: string
  billNum?: number
  statusPercentage?: Amount
  customerNum?: Amount
}
/**
 * The percentages of week and month are text here, while the one in each OrderState is an Amount.
 */
export interface OrderAccount {
  weekPercentage?: string
  monthPercentage?: string
  order7DayList?: OrderState[] | null
  order30DayList?: OrderState[] | null
}
export const queryOrderAccount = (query: PeriodQuery) =>
  ask<OrderAccount>(`${ERP}business/selectOrderAccount.html`, query)

/**
 * Its keys are open, so the compiler won't notice a misspelt name; it just reads as undefined.
 */
type Figures = Record<string, Amount | undefined> | null

/** A staff member's day; a part that the user has nothing to do with may be missing. */
export interface DayFigures {
  indexCustomerResponse?: Figures
  indexSaleResponse?: Figures
  indexReturnResponse?: Figures
  indexBusinessResponse?: Figures
  indexPayResponse?: Figures
  indexWarehouseResponse?: Figures
  indexOrderResponse?: Figures
  /**
   * Cut down to the month: the week's percentage and the list of seven days aren't part of this
   * type.
   */
  orderAccountResponse?: Pick<OrderAccount, 'monthPercentage' | 'order30DayList'> | null
}
export const queryDay = () => ask<DayFigures>(`${ERP}business/selectIndexData.html`, {}, busy)
