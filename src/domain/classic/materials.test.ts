/*
 * Checks how many materials a line earns from its goods, and the text that names them.
 */
import { expect, test } from 'vitest'
import { withMaterials } from './materials'

const STAND = { materialName: '展架', unitName: '个', materialQty: 2 }
const BEER = { itemID: '1', itemName: '啤酒', salUnitConversion: 24, midUnitConversion: 6 }

test.each([
  ['inv', 10, 10, '展架×10个'],
  ['mid', 4, 4, '展架×4个'],
  ['sal', 3, 0, ''],
])(
  'materials are earned by whole steps of the goods, counted in "%s"',
  (itemUnitName, itemQty, num, text) => {
    // The goods make 2×24 + 5 = 53 smallest units: five steps of 10, two steps of 4 middle units,
    // none of 3 large ones. An entry with step 0 drops out.
    const materialDetail = [
      { ...STAND, itemUnitName, itemQty },
      { ...STAND, itemUnitName, itemQty: 0 },
    ]
    expect(withMaterials({ ...BEER, salUnitQty: 2, invUnitQty: 5, materialDetail })).toMatchObject({
      materialDetail: [{ materialNum: num, materialNumRel: num }],
      materialPlacementContent: text,
    })
  },
)
