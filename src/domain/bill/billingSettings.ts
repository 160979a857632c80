import type { BillingSetting } from '@/api/saleEntry'
import type { Choice } from '@/domain/choice'

/** A part of a new bill that the user may have filled. */
export interface BillingChoice {
  text: string
  /** The server's name for it. */
  code: string
  tag: 'customer' | 'warehouse'
  /** Stands where nothing is named yet: "所选客户". */
  word: string
}

export interface SettingRow extends BillingChoice {
  /** "0" the default, "2" what was chosen last, "1" what `select` names. */
  radio: string
  select?: Choice
}

/** Only what the server knows is sent back, with whatever else it holds. */
export const changedSettings = (loaded: readonly BillingSetting[], rows: readonly SettingRow[]) =>
  loaded.flatMap((setting) => {
    const row = rows.find(({ code }) => code === setting.code)
    if (!row) return []
    const select = row.radio === '1' ? row.select : undefined
    return { ...setting, value: row.radio, remark: select?.value ?? '', remarkName: select?.text ?? '' }
  })
