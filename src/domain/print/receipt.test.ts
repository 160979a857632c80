/*
 * Checks how the sources of the print flags override one another, and how ticking items anew
 * changes the result.
 */
import { expect, test } from 'vitest'
import { printFlags, withItems } from './receipt'

test('flags merge in a fixed order, and the enterprise may forbid pictures', () => {
  const flags = printFlags({
    selection: ['payType', 'boss', 'itemWeight'],
    items: ['invBarCodeIsShow', 'printBarCodeIsShow'],
    settings: { remark: '谢谢', bossIsShow: 'N', itemWeightIsShow: 'N' },
    billType: { itemWeightIsShow: 'Y', isShowPrintBarcodeIsShow: 'Y' },
  })
  // `bossIsShow` starts as Y from the selection and ends as N from the settings.
  // `itemWeightIsShow` goes Y, N, Y, since the bill type is spread last.
  expect(flags).toEqual({
    payTypeIsShow: 'Y',
    bossIsShow: 'N',
    itemWeightIsShow: 'Y',
    printBarCodeTextIsShow: 'N',
    salBarCodeIsShow: 'N',
    midBarCodeIsShow: 'N',
    invBarCodeIsShow: 'Y',
    printBarCodeIsShow: 'N',
    isShowPrintBarcodeIsShow: 'Y',
  })
  expect(withItems(flags, ['salBarCodeIsShow', 'printBarCodeIsShow'])).toMatchObject({
    salBarCodeIsShow: 'Y',
    invBarCodeIsShow: 'N',
    printBarCodeIsShow: 'N',
  })
})
