/*
 * Answers requests about fees: which types of fee there are, which vehicles can give goods, what a
 * customer's balance is, and the two ways to enter a fee bill. Both entries work out their own
 * part of a draft first and hand it to `save`, which adds the fields that the two share and posts
 * one bill. A refusal on the way ends the call before `postBills` is reached, so a faulty entry
 * leaves no bill behind.
 */
import { thisMinute } from '../clock.ts'
import { ACCOUNTS, owed, paid, type Draft } from '../company/book.ts'
import { feeTypesOf } from '../company/fees.ts'
import { money } from '../company/money.ts'
import { postedLines } from '../company/postedLines.ts'
import { postBills } from '../company/posting.ts'
import { BUSINESS, fromJson, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const FEES = '/Account/feebillMobile/customerFeeMobile/'
/**
 * The account for fees of customers; its number is the one left out in the run of `OWN`, whose
 * letters never lead here.
 */
const STORE = '6003'
/** What the company pays for itself, by the letter of the fee. */
const OWN = { D: '6001', E: '6002', F: '6004', G: '6005' } as const

const text = (value: unknown) => String(value ?? '')

/**
 * `Number` gives NaN for a missing value, and the negated test catches that as well: `amount <= 0`
 * would be false for NaN and let it through.
 */
function amountOf(value: unknown) {
  const amount = money(Number(value))
  if (!(amount > 0)) throw new Refusal('费用金额不正确')
  return amount
}

function payment({ accountID, payAmt }: UserCall['body']): Partial<Draft> {
  if (!ACCOUNTS.some(({ value }) => value === accountID)) throw new Refusal('支付账户不存在')
  const totalAmt = amountOf(payAmt)
  // The sign turns here: an entered 12.5 makes a bill of 12.5 and a posting of -12.5 on the
  // account.
  return { totalAmt, postings: [paid(accountID, -totalAmt)] }
}

/** Money, a part of the debts, or goods from the vehicle. */
const WAYS: Record<string, (call: UserCall, customerID: string) => Partial<Draft>> = {
  A: ({ body }) => payment(body),
  B: ({ company, body }) => {
    // Without a `detailList` nothing is parsed, and the check below then depends on `postedLines`
    // giving an empty list.
    const lines = postedLines(company, body.detailList && fromJson(body.detailList), '货物冲抵')
    if (!lines.length) throw new Refusal('请添加商品')
    // The goods change hands at whatever the two have agreed on.
    const totalAmt = money(Number(body.payAmt))
    // Only a finite number is asked for, so goods may go at an agreed 0, which `amountOf` would
    // refuse.
    if (!Number.isFinite(totalAmt)) throw new Refusal('费用金额不正确')
    return { totalAmt, lines, outWarehouseID: text(body.warehouseID) }
  },
  C: ({ company, body }, customerID) => {
    const brand = company.financialBrands.find(({ value }) => value === body.brandID)
    if (!brand) throw new Refusal('财务品牌不存在')
    const totalAmt = amountOf(body.arrearAmt)
    // The amount is spread over debts of this one brand, and the posting below has to name the
    // same brand and the same total, or clearings and balance would drift apart.
    const clearings = company.book.debtsPaidBy(customerID, totalAmt, brand.value)
    return { totalAmt, clearings, postings: [owed(-totalAmt, brand.value)] }
  },
}

/**
 * `own` is spread last, so what the way of paying has worked out wins over the shared fields. The
 * type of fee is looked up only among those of `accountID`; a type that belongs to another account
 * is refused.
 */
function save(call: UserCall, accountID: string, own: Partial<Draft>) {
  const { company, user, body } = call
  const type = feeTypesOf(accountID).find(({ value }) => value === body.typeID)
  if (!type) throw new Refusal('费用类型不存在')
  const { startDate, endDate, mileage, fuelCharge, employeeID, employeeName } = body
  // One draft goes in, so the first bill that comes back is the one to report.
  const [bill] = postBills(company, [
    {
      billType: 'FYD',
      ...thisMinute(),
      userID: text(body.handId || user.id),
      entryUserID: user.id,
      payType: body.payType,
      feeName: type.text,
      fee: {
        ...(startDate && endDate && { startDate, endDate }),
        ...(mileage && { mileage }),
        ...(fuelCharge && { fuelCharge }),
        ...(employeeID && { employeeID, employeeName }),
      },
      remark: text(body.remark),
      ...own,
    },
  ])
  return { billNo: bill!.billNo, billType: 'FYD' }
}

export default {
  [`${BUSINESS}common/selectChildAccountListById.html`]: signedIn(({ body }) => feeTypesOf(body.id)),
  [`${BUSINESS}mobile/enterSearch/selectVehicleList.html`]: signedIn(({ company }) =>
    company.warehouses
      .filter(({ warehouseType }) => warehouseType === 'C')
      .map(({ warehouseID, warehouseName, driverNumber }) => ({
        warehouseID,
        warehouseName,
        licenseNum: driverNumber,
      })),
  ),
  [`${BUSINESS}mobile/enterSearch/selectCustomerBalance.html`]: signedIn(({ company, body }) => {
    const { customerID } = company.customerWith(body.customerID)
    // Both calls give the same two fields; a brand in the request only narrows the sums to that
    // brand.
    const { arrearAmt, prePayAmt } = body.financialBrandID
      ? company.book.brandBalanceOf(customerID, text(body.financialBrandID))
      : company.book.balanceOf(customerID)
    return { customerArrearAmt: arrearAmt, customerPrePayAmt: prePayAmt }
  }),

  [`${FEES}addFeeBillMobile.html`]: signedIn((call) => {
    const { company, body } = call
    const { customerID } = company.customerWith(body.customerID)
    // A letter that `WAYS` doesn't have gives undefined, although the type of the record doesn't
    // say so; hence the check that follows.
    const way = WAYS[body.payType]
    if (!way) throw new Refusal('费用支付方式不正确')
    return save(call, STORE, {
      ...way(call, customerID),
      customerID,
      visitNo: body.shopSalesBillNo || undefined,
    })
  }),
  [`${FEES}addFeeBillOfType.html`]: signedIn((call) => {
    const { body } = call
    // The cast only quiets the type check. Letters such as A still give undefined here and are
    // refused.
    const accountID = OWN[body.payType as keyof typeof OWN]
    if (!accountID) throw new Refusal('费用类别不正确')
    // Splitting an empty text gives one empty entry, not none; the filter removes it, and 'a,,b'
    // becomes two pictures.
    const pictures = text(body.picStr).split(',').filter(Boolean)
    // Without a vehicle this is a falsy value, and spreading that adds no field to the draft.
    const house = body.warehouseID && { outWarehouseID: text(body.warehouseID) }
    return save(call, accountID, { ...payment(body), ...house, pictures })
  }),
} satisfies Area
