import { ask } from '@/common/request'
import type { ChooserOptions } from '@/domain/filterCriteria'
import type { Choice } from '@/domain/choice'
import { busy, ERP } from './calls'

export type SourceRow = Record<string, unknown>
interface Records {
  records?: SourceRow[]
}

/** The rows or tree nodes that a bottom-sheet chooser offers, as its options say. */
export async function listSourceRows({ url = '', isNewQuery }: ChooserOptions, request: object) {
  const data = await ask<SourceRow[] | (Records & { pageData?: Records }) | null>(url, request, busy)
  const rows = isNewQuery && !Array.isArray(data) ? (data?.pageData ?? data)?.records : data
  return Array.isArray(rows) ? rows : []
}

/** Rows of one path are told by `value` and `text`, those of another by fields of their own. */
export const toChoice = (row: SourceRow, { valueKey = 'value', textKey = 'text' }: ChooserOptions) =>
  ({ ...row, value: row[valueKey], text: row[textKey] }) as Choice

/** The staff, as a list that can be searched or by department. */
export const staffList: ChooserOptions = {
  url: `${ERP}dropDown/selectUserListForVue`,
  isNewQuery: true,
  showSearch: true,
}
export const staffByDepartment: ChooserOptions = {
  url: `${ERP}common/getSalesmanGroupDepartmentList`,
  queryForm: { groupType: 'B' },
  isTree: true,
  childKey: 'childrenList',
}
