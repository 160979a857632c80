import { listSaleTypes } from '@/api/saleTypes'
import { SALE_LINES } from '@/components/bill/saleLines'
import type { LineKind } from '@/domain/bill/lineKind'
import { readPower } from '@/store/session'

/** The lines of an order look like those of a sale; an order's own rights hold, and they are stored under its type. */
const ordered = (kind: LineKind, billPromotionType: string): LineKind => ({
  ...kind,
  fields: { billType: 'FX', billPromotionType },
  priceRight: 'isUpdateSalOrderPrice',
  hasGifts: () => false,
  batch: undefined,
  isStockShared: true,
})

export const ORDER_LINES = {
  XS: {
    ...ordered(SALE_LINES.XSD, 'XS'),
    hasGifts: ({ isSalOrderAllowGiveaway }) => isSalOrderAllowGiveaway === 'Y',
    types: {
      ...SALE_LINES.XSD.types,
      // The server isn't told that this is an order, where gifts may be forbidden.
      list: async ({ itemID }, customerID) =>
        (await listSaleTypes(itemID, customerID)).filter(
          ({ isLargess }) => isLargess !== 'L' || readPower().isSalOrderAllowGiveaway !== 'N',
        ),
    },
    // A warehouse system hands out what it has.
    hasFreeDate: (rights) => rights.isOpenWms !== 'Y' && SALE_LINES.XSD.hasFreeDate(rights),
  },
  XT: ordered(SALE_LINES.XST, 'XT'),
  XH: ordered(SALE_LINES.CHD, 'XH'),
  /** Goods that a customer has paid for at an order meeting. */
  DH: { ...SALE_LINES.HHD, text: '订还货', fields: { billType: 'DH' } },
} satisfies Record<string, LineKind>
