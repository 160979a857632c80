import type { Shop } from '@/api/entryChoosers'
import { openFunction } from '@/business/visit/openFunction'
import { writeStored } from '@/platform/storage'
import { navigateBack, navigateTo, type Channel } from '@/runtime/navigation'

/** The modes that show for how long a shop has bought nothing: visits and direct bills. */
export const SELLING = [1, 6]

const empty = { list: [] }

const chooseWarehouse = async (opening: object, goal: string, prepare?: () => void) => {
  const query = prepare ? {} : { isEnabled: 'Y', from: 'function' }
  const chooser = await openFunction('/pages/common/wareHouseDetail', { query, goal, prepare })
  chooser.emit('selectedWareHouse', { isSingle: true, ...opening })
}

const chooseOrderHouse = ({ id, customerName: name }: Shop, order: number, cart: string) =>
  openFunction('/pages/functions/order/chooseWareHouse', {
    query: { id, name, order },
    prepare: () => writeStored(cart, empty),
  })

function answer(opener: Channel, event: string, record: object) {
  opener.emit(event, record)
  return navigateBack()
}

/**
 * What a tap on a shop does, by the option `order` that the list is opened with: it begins a function for the shop,
 * or hands the shop back to the page that asked for it. Without a row here it begins a visit.
 */
export const TAPS: Partial<Record<number, (shop: Shop, opener: Channel) => unknown>> = {
  2: (shop) => chooseOrderHouse(shop, 1, 'orderList'),
  3: ({ id: customerID, customerName }) =>
    openFunction('/pages/functions/displayPhoto', { query: { type: 1, customerID, customerName } }),
  4: ({ id, customerName }, opener) =>
    answer(opener, 'customerInfo', { data: [{ value: id, text: customerName }] }),
  5: ({ id, customerName }, opener) => answer(opener, 'uploadPageTwo', { data: customerName, id }),
  6: (shop) => chooseOrderHouse(shop, 6, 'billList'),
  7: ({ id: customerID, customerName }) =>
    chooseWarehouse({ list: [], type: 4 }, '/pages/functions/borrow/borrowExhibition', () => {
      writeStored('borrowList', empty)
      writeStored('borrowInfo', { customerID, customerName, type: 0 })
    }),
  9: ({ id: customerID, customerName }) =>
    openFunction('/pages/functions/contract/contractIndex', {
      prepare: () => writeStored('contractInfo', { customerID, customerName }),
    }),
  11({ id, customerName: name }, opener) {
    writeStored('invExportList', empty)
    return answer(opener, 'customerInfo', { data: { id, name } })
  },
  12: ({ id: customerID, customerName }) =>
    chooseWarehouse(
      { type: 5, params: { customerID, customerName } },
      '/pages/material/placement/placementIndex',
    ),
  13: ({ id: customerID, customerName }) =>
    chooseWarehouse(
      { type: 6, params: { customerID, customerName } },
      '/pages/material/recyclingRecord/recyclingRecordIndex',
    ),
  /** The bill itself knows what becomes of its lines when the customer changes. */
  async 14({ id, customerName }) {
    const bill = await navigateTo('/pages/functions/entry/orderShopping')
    bill.emit('uploadPageTwo', { data: customerName, id })
  },
}
