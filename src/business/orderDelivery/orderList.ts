import { shallowRef } from 'vue'
import { countOrders, listOrders, type OrderCounts, type OrderRow } from '@/api/orderManagement'
import { renewing } from '@/common/request'
import { orderMenu, type OrderList } from '@/domain/bill/orderMenu'
import { hasMenuRights } from '@/domain/edition'
import type { Paging } from '@/domain/paging'
import { openBill, type BillPayload } from '@/use/openBill'
import { usePagedList } from '@/use/pagedList'

/** A state of orders, and the field that counts those in it. */
export interface OrderTab {
  text: string
  billStatus: string
  count: keyof OrderCounts
}

/** Orders as a list asks for them, and how many there are in each state. */
export function useOrders(
  query: (paging: Paging) => object | Promise<object>,
  options: Pick<NonNullable<Parameters<typeof usePagedList>[1]>, 'size' | 'isWhole'>,
) {
  const counts = shallowRef<OrderCounts>()
  let latest = 0
  const list = usePagedList<OrderRow>(
    async (paging) => {
      const mine = ++latest
      const asked = await query(paging)
      return renewing(() => {
        countOrders({ ...asked, ...paging }).then(
          (found) => mine === latest && (counts.value = found),
          () => {},
        )
        return listOrders(asked, paging)
      })
    },
    { ...options, id: 'billNo' },
  )
  return { list, counts }
}

/** Opens an order with what this list lets its user do. `more`: what else its page is told. */
export const openOrder = (
  order: OrderRow,
  list: OrderList,
  changed: () => void,
  more: Partial<BillPayload> = {},
) =>
  openBill(order, {
    // Elsewhere these have pages of their own.
    general: ['JOD', 'FOD'],
    changed,
    menu: (context) => ({
      from: list,
      operationMenu: orderMenu(order, list, context),
      isCanPrint: !hasMenuRights(context.power) || context.rights.includes('打印'),
      ...more,
    }),
  })
