import { writeStored } from '@/platform/storage'
import { confirm } from '@/runtime/modal'
import { onBackPress, onUnload, usePage } from '@/runtime/page'
import { useKeepQuestion } from '../keepQuestion'
import { emptyCart, readCart } from './cart'

/**
 * Whoever leaves a goods list with goods in its cart is asked: a new bill would be thrown away; one that was taken up
 * again may also be kept. The opener hears when goods were left. `isFree`: the cart itself is where he goes back to.
 */
export function useWayOut(cart: string, { isResumed, isFree }: { isResumed: boolean; isFree?(): boolean }) {
  const { channel, close } = usePage()
  const hasLines = () => readCart(cart).length > 0
  onUnload(() => hasLines() && channel.emit('iosBack'))
  const isBegun = () => !isFree?.() && hasLines()
  if (isResumed) return useKeepQuestion({ isBegun, drop })

  onBackPress(() => {
    if (!isBegun()) return false
    void leaveNew()
    return true
  })
  async function leaveNew() {
    if (!(await confirm({ title: '清空', text: '如需切换仓库，将清空购物车。' }))) return
    emptyCart(cart)
    await close()
  }

  function drop() {
    emptyCart(cart)
    writeStored('wareHouse', {})
  }
}
