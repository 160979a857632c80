import type { LineKind } from '@/domain/bill/lineKind'

/** Counted goods have neither prices nor gifts. */
export const COUNT_LINE: LineKind = {
  billType: 'PKD',
  text: '盘点',
  hasPrices: false,
  hasAmount: false,
  hasFlavours: false,
  hasGifts: () => false,
  hasFreeDate: () => false,
}
