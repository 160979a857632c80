import { ask } from '@/common/request'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'
import type { User } from './session'

/** The user's own settings on phones. Kept and sent back whole, with the fields that no page here edits. */
export interface MobileSetting {
  isShowItemPic?: YesNo
  [field: string]: unknown
}

export const readMobileSetting = () =>
  ask<MobileSetting>(`${ERP}mobile/sysUserSetting/selectMobileSetting`, {}, { keepsNull: true })

export const saveMobileSetting = (setting: MobileSetting) =>
  ask(`${ERP}mobile/sysUserSetting/updateMobileSetting`, setting, busy)

export const cancelAccount = ({ accountName, id, enterpriseCode }: User) =>
  ask('/erpnew/c/wkxgl31jfc/cancelAcount.html', { accountName, userID: id, enterpriseCode }, busy)
