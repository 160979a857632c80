import { ask } from '@/common/request'
import type { YesNo } from './enterprise'
import type { User } from './session'

const A = '/erpnew/c/wkxgl31jfc/'
const B = '/erpnew/account/c/wkxgl31jfc/'

/** The user's own settings on phones. Kept and sent back whole, with the fields that no page here edits. */
export interface MobileSetting {
  isShowItemPic?: YesNo
  [field: string]: unknown
}

export const readMobileSetting = () => ask<MobileSetting>(`${B}mobile/sysUserSetting/selectMobileSetting`)

export const saveMobileSetting = (setting: MobileSetting) =>
  ask(`${B}mobile/sysUserSetting/updateMobileSetting`, setting, { showLoading: true })

export const cancelAccount = ({ accountName, id, enterpriseCode }: User) =>
  ask(`${A}cancelAcount.html`, { accountName, userID: id, enterpriseCode }, { showLoading: true })
