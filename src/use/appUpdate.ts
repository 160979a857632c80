import { findUpdate } from '@/platform/appUpdate'
import { confirm } from '@/runtime/modal'

/** Offers a newer version, if there is one, and answers whether there is. A forced one can't be put off. */
export async function offerUpdate({ isForced = false } = {}): Promise<boolean> {
  const install = await findUpdate()
  if (!install) return false
  const text = '发现新版本，更新后需要重新打开页面，未提交的单据会保留。'
  const ask = { title: '版本更新', text, confirmText: '立即更新', cancelText: '稍后再说' }
  void confirm({ ...ask, showCancel: !isForced, closeOnOverlay: !isForced }).then((yes) => yes && install())
  return true
}
