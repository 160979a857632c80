/*
 * Lists, adds and updates suppliers on the server and keeps nothing here; listed rows double as
 * choices.
 */
import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { Paging } from '@/domain/paging'
import { askString, busy, ERP, firstPageBusy, records } from './calls'

export interface Supplier {
  id: string
  customerName: string
  /** The mnemonic code that the server makes of the name. */
  helpCode?: string
  boss?: string
  phoneNumber?: string
  address?: string
  isEnabled?: string
  remark?: string
}

const FILE = `${ERP}Account/supplierDefineVue/`

const listRecords = records<Supplier>('Account/supplierDefineVue/selectSupplierList.html')
/**
 * `value` and `text` follow the spread, so they win over row fields of those names: id "7" gives
 * value "7".
 */
export const listSuppliers = async (query: object, paging: Paging) =>
  (await listRecords(query, paging, { ...firstPageBusy(paging), keepsNull: true })).map(
    (row): Supplier & Choice => ({
      ...row,
      value: row.id,
      text: row.customerName,
    }),
  )

/**
 * Typed as a bare `object`, so the compiler won't notice a missing or misspelt field.
 */
export const addSupplier = (supplier: object) => ask(`${FILE}addSupplier.html`, supplier, busy)
export const updateSupplier = (supplier: object) => ask(`${FILE}updateSupplierInfo.html`, supplier, busy)

/**
 * Returns only the code; putting it into `helpCode` is left to the caller.
 */
export const fetchHelpCode = (keyWords: string) => askString(`${ERP}common/getHelpCode.html`, { keyWords })
