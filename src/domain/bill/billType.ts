/**
 * The bills that the phone knows by their type. Whoever adds one here is asked by the compiler for its menu
 * (`billMenu.ts`), its page (`use/openBill.ts`), how it looks on the general one (`salesBillDetail/savedView.ts`), what
 * it can begin (`business/billTemplates.ts`), its tab among the old bills (`visitBillDetail/families.ts`), what is
 * printed of it (`api/billData.ts`), how that looks (`domain/print`), and its remote print type (`domain/printType.ts`).
 *
 * A test asks what the words of its menu do (`salesBillDetail/operations.ts`). Nobody asks where it differs from most
 * bills: in the colours of its states (`statusColors.ts`), on its card in lists (`components/bill/list/cardTexts.ts`),
 * and at the foot of its receipt (`domain/print/sharedRows.ts`). The demo company has a list of its own,
 * `demo/company/billKinds.ts`.
 *
 * A type that only the server knows opens the general page.
 */
export type BillType = (typeof FAMILIES | typeof SINGLE)[number]

/** The server has further kinds of these, and their codes contain the type: "FYDA" is a fee as well. */
const FAMILIES = [
  'XSD', // sale
  'XST', // return
  'CHD', // exchange
  'HHD', // goods that were owed
  'XSY', // order
  'XTY', // order to take goods back
  'CGD', // purchase
  'CGT', // return to a supplier
  'DHD', // order of an order meeting
  'FYD', // fee
  'SKD', // collection
  'SKJ', // collection from a settlement unit
  'JRD', // return of lent goods
  'JOD', // its order
  'FHD', // goods that an agreement promises
  'FOD', // their order
  'WLTF', // material placed in a shop
  'WLHS', // material taken back
] as const

/** Their codes stand for themselves alone. */
const SINGLE = [
  'ZHD', // composite bill
  'CHDD', // order to exchange goods
  'HDD', // order to deliver owed goods
  'FX', // visit order
  'DH', // visit order for owed goods
  'DBD', // transfer
  'PKD', // stocktaking
  'TZD', // price adjustment
  'JHD', // goods lent
  'CXD', // everything sold on one run of a vehicle
] as const

export const BILL_TYPES: readonly BillType[] = [...FAMILIES, ...SINGLE]

/** An answer for each type. Codes that stand for no saved bill may have one, too. */
export type ByBillType<T> = Record<BillType, T> & Partial<Record<string, T>>

export const typeHas = (code: string, part: string) => code.toUpperCase().includes(part)

/** The type that a bill is treated as; none for those that only the server knows. */
export const billTypeOf = (code: string): BillType | undefined =>
  SINGLE.find((type) => type === code) ?? FAMILIES.find((type) => typeHas(code, type))
