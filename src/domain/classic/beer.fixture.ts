import type { ClassicLine } from './line'

/** For the tests: a goods in three units. */
export const BEER: ClassicLine = {
  itemID: '1',
  itemName: '啤酒',
  salUnitName: '箱',
  midUnitName: '提',
  invUnitName: '瓶',
  salUnitConversion: 12,
  midUnitConversion: 6,
  salUnitPrice: 30,
  midUnitPrice: 15,
  invUnitPrice: 2.5,
  isLargess: 'Z',
  isLargessFormat: '正常',
  availableQty: 20,
}
