import type { Shop } from '@/api/entryChoosers'
import { noteAgreementCustomer } from '@/business/agreement/customer'
import { noteLending } from '@/business/lending/begun'
import { writeStored } from '@/platform/storage'
import { hasPage, navigateBack, navigateTo, type Channel, type Query } from '@/runtime/navigation'

/** The modes that show for how long a shop has bought nothing: visits and direct bills. */
export const SELLING = [1, 6]

const empty = { list: [] }

/** Opens a function for a shop. `prepare` writes what it works with, but nothing for a page that isn't there yet. */
async function openFunction(route: string, query: Query, prepare?: () => void, goal = route) {
  if (!hasPage(goal)) return navigateTo(goal)
  prepare?.()
  return navigateTo(route, query)
}

/** The chooser goes on to the function itself, which it knows by its type. */
async function chooseWarehouse(goal: string, opening: object, query: Query, prepare?: () => void) {
  const chooser = await openFunction('/pages/common/wareHouseDetail', query, prepare, goal)
  chooser.emit('selectedWareHouse', { isSingle: true, ...opening })
}

/** An unfinished bill lies untouched until a warehouse is chosen: then the user is asked about it. */
const beginOrder =
  (order: number) =>
  ({ id, customerName: name }: Shop) =>
    navigateTo('/pages/functions/order/chooseWareHouse', { id, name, order })

const beginMaterials =
  (goal: string, type: number) =>
  ({ id: customerID, customerName }: Shop) =>
    chooseWarehouse(
      goal,
      { type, params: { customerID, customerName } },
      { isEnabled: 'Y', from: 'function' },
    )

function answer(opener: Channel, event: string, record: object) {
  opener.emit(event, record)
  return navigateBack()
}

/**
 * What a tap on a shop does, by the option `order` that the list is opened with: it begins a function for the shop,
 * or hands the shop back to the page that asked for it. Without a row here it begins a visit.
 */
export const TAPS: Partial<Record<number, (shop: Shop, opener: Channel) => unknown>> = {
  2: beginOrder(1),
  3: ({ id: customerID, customerName }) =>
    navigateTo('/pages/functions/displayPhoto', { type: 1, customerID, customerName }),
  4: ({ id, customerName }, opener) =>
    answer(opener, 'customerInfo', { data: [{ value: id, text: customerName }] }),
  5: ({ id, customerName }, opener) => answer(opener, 'uploadPageTwo', { data: customerName, id }),
  6: beginOrder(6),
  7: ({ id: customerID, customerName }) =>
    chooseWarehouse('/pages/functions/borrow/borrowExhibition', { list: [], type: 4 }, {}, () =>
      noteLending({ customerID, customerName, type: 0 }),
    ),
  9: ({ id: customerID, customerName }) =>
    openFunction('/pages/functions/contract/contractIndex', {}, () =>
      noteAgreementCustomer({ customerID, customerName }),
    ),
  11({ id, customerName: name }, opener) {
    writeStored('invExportList', empty)
    return answer(opener, 'customerInfo', { data: { id, name } })
  },
  12: beginMaterials('/pages/material/placement/placementIndex', 5),
  13: beginMaterials('/pages/material/recyclingRecord/recyclingRecordIndex', 6),
  /** The bill itself knows what becomes of its lines when the customer changes. */
  async 14({ id, customerName }) {
    const bill = await navigateTo('/pages/functions/entry/orderShopping')
    bill.emit('uploadPageTwo', { data: customerName, id })
  },
}
