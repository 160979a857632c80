import type { Company } from '../company.ts'
import { isBooked, kindOf, statusText, type BillType } from '../company/billKinds.ts'
import { headOf } from '../company/billTexts.ts'
import { CASH, owed, paid, type Bill } from '../company/book.ts'
import { mayPress } from '../company/menus.ts'
import { isPaidOnline, openOnline } from '../company/payment.ts'
import { callOff, moveOn, postBills, strike } from '../company/posting.ts'
import { BUSINESS, Plain, Refusal, signedIn, type Area, type UserCall } from '../route.ts'
import { askedBill } from './billDetail.ts'

/** The menu "历史单据", whose buttons undo and approve bills. */
const HISTORY = 29

function checkRight({ user }: UserCall, button: string) {
  if (!mayPress(user.userTypeCode, HISTORY, button)) throw new Refusal(`您没有${button}的权限`)
}

/** An operation on a bill of one of these types. */
const on = (types: readonly BillType[], run: (call: UserCall, bill: Bill) => void) =>
  signedIn((call) => {
    const bill = askedBill(call)
    if (!types.includes(bill.billType)) throw new Refusal('单据类型不正确')
    run(call, bill)
  })

/** All bills that go when this one is struck: a run from a vehicle goes as a whole. */
function together({ book }: Company, bill: Bill): readonly Bill[] {
  const cover = bill.coverNo?.startsWith('CXD') ? book.billWith(bill.coverNo) : bill
  return cover?.bills ?? [bill]
}

function strikeBill(call: UserCall, bill: Bill) {
  const { company, user } = call
  const bills = together(company, bill)
  if (isPaidOnline(company, bills)) throw new Refusal('客户已在线支付，不能再修改')
  // Who has written a bill takes it back himself when the customer doesn't pay it online after all.
  if (!(bill.userID === user.id && openOnline(company, bills))) checkRight(call, '红冲')
  strike(company, bills)
}

const callBillOff = (call: UserCall, bill: Bill) => {
  checkRight(call, '作废')
  callOff(call.company, bill)
}

/** The keeper confirms from where to where the goods go. */
function approveTransfer(call: UserCall, bill: Bill) {
  const { company, user, body } = call
  checkRight(call, '审核')
  if (bill.billStatus !== 'A') throw new Refusal(`单据${statusText(bill)}，不能审核`)
  const { outWarehouseID = bill.outWarehouseID, inWarehouseID = bill.inWarehouseID } = body
  if (outWarehouseID === inWarehouseID) throw new Refusal('出货仓库和入货仓库不能相同')
  moveOn(company, [bill], 'B', { outWarehouseID, inWarehouseID, ...reviewedBy(call) })
}

const reviewedBy = ({ user }: UserCall) => ({ reviewerID: user.id, reviewTime: dayjs().format('YYYY-MM-DD HH:mm') })
