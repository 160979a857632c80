import type { CustomerSales, GoodsSales, SalesmanSales, SalesQuery } from '@/api/salesReports'
import { quotedIds } from '@/domain/quotedIds'
import { navigateTo } from '@/runtime/navigation'

// What stands behind a row is asked under the report's filters; its own id takes the place of theirs. `changed` hears
// when one of its bills was.

export async function openGoods({ itemID }: GoodsSales, query: SalesQuery, changed: () => void) {
  const page = await navigateTo('/pages/report/goodsDetail', { type: 1 }, { uploadPage: changed })
  page.emit('defaultParams', { ...query, itemID: quotedIds([itemID]) })
}

export async function openTrader(
  trader: CustomerSales | SalesmanSales,
  query: SalesQuery,
  changed: () => void,
) {
  const isCustomer = 'customerID' in trader
  const own = isCustomer
    ? { customerID: quotedIds([trader.customerID]) }
    : { salesmanID: quotedIds([trader.salesmanID]) }
  const page = await navigateTo(
    '/pages/report/billDetail',
    { type: isCustomer ? 2 : 1 },
    { uploadPage: changed },
  )
  page.emit('defaultParams', { ...query, ...own, isChangeUrl: 'Y' })
}
