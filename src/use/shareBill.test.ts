/*
 * Runs shareAsDebt against mocked calls and counts how often the bill is shared. The end of
 * turnIntoDebt decides: a good answer shares, a refusal stops, and a lost answer makes
 * settleAsDebt read the sale.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fetchBill } from '@/api/bills'
import { turnIntoDebt } from '@/api/onlinePayment'
import { ServerFailure } from '@/common/request'
import { canShare, share } from '@/platform/share'
import { shareAsDebt } from './shareBill'

vi.mock('@/api/bills')
vi.mock('@/api/onlinePayment')
vi.mock('@/platform/share')

const payment = { billNo: 'ZHD1', billType: 'ZHD', amount: 35, enterpriseCode: '1', payType: '' }
const payer = { billDate: '2026-05-20', customerName: '店' }
const lost = new TypeError('Failed to fetch')
const refused = new ServerFailure({ code: 1, message: '客户已在线支付', data: null })

/** What the sale says of its online payment, by the number of the bill. */
let sale: object
beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(share).mockResolvedValue()
  vi.mocked(canShare).mockReturnValue(true)
  // The payment names a composite bill, so fetchSale finds XSD1 among its parts first and then
  // reads that one for the amounts.
  vi.mocked(fetchBill).mockImplementation(async ({ billNo }) =>
    billNo === 'ZHD1' ? { detailList: [{ billNo: 'XSD1', billType: 'XSD' }] } : sale,
  )
})

// num turns '0.00' into 0, which passes as a debt while thirdPayStatus isn't 'Y'. An absent
// zgfPayAmt proves nothing, so the error stands. After a refusal the sale isn't even read.
test.each([
  ['once the server has done it', undefined, {}, 1],
  ['not after a refusal', refused, { zgfPayAmt: 0 }, 0],
  ['after a lost answer, as nothing is open online', lost, { zgfPayAmt: '0.00', thirdPayStatus: 'N' }, 1],
  ['not after a lost answer, as it is still open', lost, { zgfPayAmt: 35 }, 0],
  ['not after a lost answer, as he has paid', lost, { zgfPayAmt: 0, thirdPayStatus: 'Y' }, 0],
  ['not after a lost answer that the bill leaves open', lost, {}, 0],
])('a bill is shared as a debt %s', async (_, failure, found, times) => {
  sale = found
  vi.mocked(turnIntoDebt).mockImplementation(async () => {
    if (failure) throw failure
  })
  // A failed case has to hand on the very error of turnIntoDebt, also when the sale was read in
  // between.
  await shareAsDebt(payment, payer).catch((error) => expect(error).toBe(failure))
  expect(share).toHaveBeenCalledTimes(times)
})

test('where nothing can be shared the payment stays as it is', async () => {
  vi.mocked(canShare).mockReturnValue(false)
  expect(await shareAsDebt(payment, payer)).toBe(false)
  expect(turnIntoDebt).not.toHaveBeenCalled()
})
