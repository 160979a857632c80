/*
 * Describes, by type of bill, how its goods lines behave. Each entry spreads the common rules
 * first and then its own, so a later field of the same name wins. The functions take the goods or
 * the customer and are called when a line needs them; satisfies checks the entries while keeping
 * their exact types.
 */
import { countSales, listSales } from '@/api/saleHistory'
import { listCauses, listReturnTypes, listSaleTypes } from '@/api/saleTypes'
import type { GoodsHistory, LineKind } from '@/domain/bill/lineKind'

const MARKS: Record<string, readonly [string, string]> = {
  XSD: ['销', 'var(--blue)'],
  XST: ['退', 'var(--red)'],
}

export const SALE_HISTORY: GoodsHistory = {
  tabs: ['销售汇总', '销售历史'],
  // Any type besides XSD and XST, such as HHD, gets the orange mark.
  markOf: (billType) => MARKS[billType] ?? ['还', 'var(--orange)'],
  hasSalesman: true,
  hasPrices: true,
  count: countSales,
  list: listSales,
}

const common = {
  hasPrices: true,
  hasAmount: true,
  hasFlavours: true,
  // Holds for CHD and HHD; the other two replace it with a flag of the goods.
  hasGifts: () => false,
  hasFreeDate: ({ isEnableProductDate }) => isEnableProductDate === 'N',
  history: SALE_HISTORY,
} satisfies Partial<LineKind>

/** What a customer buys, gives back, has exchanged, and gets of what he has paid for already. */
export const SALE_LINES = {
  XSD: {
    ...common,
    billType: 'XSD',
    text: '销售',
    types: { label: '销售形式', list: ({ itemID }, customerID) => listSaleTypes(itemID, customerID) },
    hasGifts: ({ isAllowGiveaway }) => isAllowGiveaway === 'Y',
    priceRight: 'isUpdatePirce',
    defaultUnit: 'salDefaultUnit',
    canBeGivenBack: true,
  },
  XST: {
    ...common,
    billType: 'XST',
    text: '退货',
    types: { label: '退货形式', list: ({ itemID }, customerID) => listReturnTypes(itemID, customerID) },
    causes: { label: '退货原因', list: listCauses },
    hasGifts: ({ isReturnAllowGiveaway }) => isReturnAllowGiveaway === 'Y',
    priceRight: 'isUpdateReturnPrice',
    defaultUnit: 'returnDefaultUnit',
    // Replaces the common rule, so a return has a free date even where isEnableProductDate isn't
    // 'N'.
    hasFreeDate: () => true,
    batch: 'list',
    comesBack: true,
  },
  CHD: {
    ...common,
    billType: 'CHD',
    text: '换货',
    types: {
      // There is just one type to choose, so no request is made; async gives it the same promise
      // as the lists that come from the server.
      list: async () => [
        { value: 'Z', text: '正常', isLargess: 'Z', isLargessFormat: '正常', priceRatio: 1 },
      ],
    },
    causes: { label: '换货原因', list: listCauses },
    hasPrices: false,
    hasAmount: false,
    isExchange: true,
  },
  HHD: { ...common, billType: 'HHD', text: '还货', hasAmount: false, isOwed: true },
} satisfies Record<string, LineKind>
