/*
 * Checks that a return takes its text and colour from the bill, or from its order when a JOD bill
 * meets visit-sale orders in use.
 */
import { expect, test } from 'vitest'
import { returnStatus } from './status'

test.each([
  ['JRD', 'REVIEW', 'Y', ['已审核', 'orange']],
  ['JRD', 'RED', 'Y', ['已审核', 'green']],
  ['JRD', 'CANCEL', '', ['已审核', 'grey']],
  ['JRD', 'ELSE', '', ['已审核', 'red']],
  ['JOD', 'REVIEW', 'Y', ['已签收', 'green']],
  ['JOD', 'REVIEW', 'N', ['已审核', 'orange']],
])(
  'a %s in %s, with visit-sale orders "%s", reads %o',
  (billType, billStatus, isOpenPromotionSale, expected) => {
    // Both statuses are filled in, so the text reveals which one was read.
    const bill = { billStatusStr: '已审核', billOrderStatus: 'E', billOrderStatusStr: '已签收' }
    const { text, color } = returnStatus({ ...bill, billType, billStatus }, { isOpenPromotionSale })
    expect([text, color]).toEqual(expected)
  },
)
