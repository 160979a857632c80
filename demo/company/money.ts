/** Whole cents: sums of fractions leave a trace behind the second decimal. */
export const money = (amount: number) => Math.round(amount * 100) / 100

export const sum = <T>(rows: readonly T[], amountOf: (row: T) => number): number =>
  money(rows.reduce((total, row) => total + amountOf(row), 0))
