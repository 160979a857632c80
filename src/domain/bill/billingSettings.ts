import type { BillingSetting } from '@/api/saleEntry'
import type { Choice } from '@/domain/choice'

const ROWS = [
  { text: '客户', code: 'defaultCustomer', tag: 'customer', word: '客户' },
  { text: '销售仓', code: 'defaultSalWarehouse', tag: 'warehouse', word: '仓库' },
  { text: '退货仓', code: 'defaultReturnWarehouse', tag: 'warehouse', word: '仓库' },
  { text: '换货出仓', code: 'defaultExchangeOutWarehouse', tag: 'warehouse', word: '出仓' },
  { text: '换货入仓', code: 'defaultExchangeInWarehouse', tag: 'warehouse', word: '入仓' },
  { text: '还货仓', code: 'defaultReturnMeetWarehouse', tag: 'warehouse', word: '仓库' },
] as const

export type SettingRow = (typeof ROWS)[number] & {
  /** "0" the default, "2" what was chosen last, "1" what `select` names. */
  radio: string
  select?: Choice
}

/** A visit fixes the customer. */
export const settingRows = (isVisit: boolean): SettingRow[] =>
  ROWS.filter(({ tag }) => !isVisit || tag !== 'customer').map((row) => ({ ...row, radio: '0' }))

/** Only what the server knows is sent back, with whatever else it holds. */
export const changedSettings = (loaded: readonly BillingSetting[], rows: readonly SettingRow[]) =>
  loaded.flatMap((setting) => {
    const row = rows.find(({ code }) => code === setting.code)
    if (!row) return []
    const select = row.radio === '1' ? row.select : undefined
    return { ...setting, value: row.radio, remark: select?.value ?? '', remarkName: select?.text ?? '' }
  })
