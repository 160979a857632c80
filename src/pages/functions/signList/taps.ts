import type { Shop } from '@/api/entryChoosers'
import { noteAgreementCustomer } from '@/business/agreement/customer'
import { noteLending } from '@/business/lending/begun'
import { writeStored } from '@/platform/storage'
import { navigateTo, type Query } from '@/runtime/navigation'
import type { OpenPage } from '@/runtime/stack'

/** The modes that show for how long a shop has bought nothing: visits and direct bills. */
export const SELLING = [1, 6]

const empty = { list: [] }

/** The chooser goes on to the function itself, which it knows by its type. */
async function chooseWarehouse(opening: object, query: Query) {
  const chooser = await navigateTo('/pages/common/wareHouseDetail', query)
  chooser.emit('selectedWareHouse', { isSingle: true, ...opening })
}

/** An unfinished bill lies untouched until a warehouse is chosen: then the user is asked about it. */
const beginOrder =
  (order: number) =>
  ({ id, customerName: name }: Shop) =>
    navigateTo('/pages/functions/order/chooseWareHouse', { id, name, order })

const beginMaterials =
  (type: number) =>
  ({ id: customerID, customerName }: Shop) =>
    chooseWarehouse({ type, params: { customerID, customerName } }, { isEnabled: 'Y', from: 'function' })

function answer({ channel, close }: OpenPage, event: string, record: object) {
  channel.emit(event, record)
  return close()
}

/**
 * What a tap on a shop does, by the option `order` that the list is opened with: it begins a function for the shop,
 * or hands the shop back to the page that asked for it. Without a row here it begins a visit.
 */
export const TAPS: Partial<Record<number, (shop: Shop, page: OpenPage) => unknown>> = {
  2: beginOrder(1),
  3: ({ id: customerID, customerName }) =>
    navigateTo('/pages/functions/displayPhoto', { type: 1, customerID, customerName }),
  4: ({ id, customerName }, page) =>
    answer(page, 'customerInfo', { data: [{ value: id, text: customerName }] }),
  5: ({ id, customerName }, page) => answer(page, 'uploadPageTwo', { data: customerName, id }),
  6: beginOrder(6),
  7({ id: customerID, customerName }) {
    noteLending({ customerID, customerName, type: 0 })
    return chooseWarehouse({ list: [], type: 4 }, {})
  },
  9({ id: customerID, customerName }) {
    noteAgreementCustomer({ customerID, customerName })
    return navigateTo('/pages/functions/contract/contractIndex')
  },
  11({ id, customerName: name }, page) {
    writeStored('invExportList', empty)
    return answer(page, 'customerInfo', { data: { id, name } })
  },
  12: beginMaterials(5),
  13: beginMaterials(6),
  /** The bill itself knows what becomes of its lines when the customer changes. */
  async 14({ id, customerName }) {
    const bill = await navigateTo('/pages/functions/entry/orderShopping')
    bill.emit('uploadPageTwo', { data: customerName, id })
  },
}
