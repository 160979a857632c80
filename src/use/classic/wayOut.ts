import { writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { onBackPress, onUnload, usePage } from '@/runtime/page'
import { emptyCart, followBill, readCart } from './cart'

/**
 * Whoever leaves a goods list with goods in its cart is asked: a new bill would be thrown away; one that was taken up
 * again may also be kept. The opener hears when goods were left. `isFree`: the cart itself is where he goes back to.
 */
export function useWayOut(cart: string, { isResumed, isFree }: { isResumed: boolean; isFree?(): boolean }) {
  const { channel, close } = usePage()
  const isGone = followBill(cart)
  const hasLines = () => !isGone() && readCart(cart).length > 0
  onUnload(() => hasLines() && channel.emit('iosBack'))
  onBackPress(() => {
    if (isFree?.() || !hasLines()) return false
    void (isResumed ? leaveResumed() : leaveNew())
    return true
  })

  async function leaveNew() {
    if (!(await confirm({ title: '清空', text: '如需切换仓库，将清空购物车。' }))) return
    emptyCart(cart)
    await close()
  }

  async function leaveResumed() {
    const isKept = await confirm({
      title: '提示',
      text: '你有未提交的单据，是否保留单据？',
      confirmText: '保留',
      cancelText: '不保留',
    })
    if (isKept === undefined) return
    if (!isKept) {
      emptyCart(cart)
      writeStored('wareHouse', {})
    }
    await close()
  }
}
