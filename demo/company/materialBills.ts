/*
 * Turns material bills posted along with a sale, or crates that goods bring, into drafts for the
 * book and facts kept under the bill number. A posted body becomes lines, the lines become money
 * postings and facts, and the caller posts the drafts. Only then can the facts be stored, because
 * their key is the number of the written bill, so `enter` has to follow the posting.
 */
import { toFixedRe } from '../../src/domain/rounding.ts'
import { now } from '../clock.ts'
import { Refusal, type UserCall } from '../route.ts'
import { advanced, paid, type Bill, type Draft, type Posting } from './book.ts'
import { amountOf, type MaterialFacts, type MaterialLine } from './materials.ts'
import { sum } from './money.ts'

const text = (value: unknown) => String(value ?? '')
type Posted = UserCall['body']

/**
 * The amount is worked out from quantity and price, not taken from the body: 3 at 12 gives 36. A
 * return reads `recoveryNum` and falls back to `invQty` only on null or undefined, so an empty
 * text counts as 0.
 */
const lineOf = (line: Record<string, unknown>, isRecycled: boolean): MaterialLine => {
  const [invQty, invPrice] = [
    Number((isRecycled ? line.recoveryNum : undefined) ?? line.invQty),
    Number(line.invPrice),
  ]
  return {
    ...{ materialID: text(line.materialID), itemID: text(line.itemID) },
    ...{ invQty, invPrice, totalAmt: toFixedRe(invQty * invPrice) },
    ...{ barCode: text(line.barCode), remark: text(line.remark), convertContent: text(line.convertContent) },
    cashItemList: ((line.convertContentList as Record<string, unknown>[] | undefined) ?? []).map(
      ({ itemInfo: _, ...row }) => row as unknown as MaterialLine['cashItemList'][number],
    ),
  }
}
export const postedMaterials = (body: Posted, isRecycled: boolean) =>
  ((isRecycled ? body.materialDetail : body.materialItemList) ?? []).map((line: Record<string, unknown>) =>
    lineOf(line, isRecycled),
  ) as MaterialLine[]

/** Money that comes in with a placement, and what becomes of the deposit when things come back. */
function postingsOf(body: Posted, lines: readonly MaterialLine[], isRecycled: boolean): Posting[] {
  const amount = amountOf(lines)
  if (!isRecycled) {
    // Payments have to add up to the amount of the lines: for 36, 30 and 6 pass while 30 and 5 are
    // refused. Entries of 0 then yield no posting.
    const accounts: { accountID: string; payAmt: number }[] = body.payList ?? []
    if (sum(accounts, ({ payAmt }) => Number(payAmt)) !== amount) throw new Refusal('收款金额与投放金额不符')
    return accounts
      .filter(({ payAmt }) => Number(payAmt))
      .map(({ accountID, payAmt }) => paid(accountID, Number(payAmt)))
  }
  // Only this kind of return moves money. An amount of 36 goes to the brand's advance for
  // `ReturnDeposit_B`, otherwise it is paid out as -36.
  if (body.convertType !== 'ConvertType_C') return []
  return body.returnDepositType === 'ReturnDeposit_B'
    ? [advanced(amount, text(body.financialBrandID))]
    : [paid(text(body.payTypeValue), -amount)]
}

/** A posted bill of materials: what the books take of it, and what it holds besides. */
export function materialBill(
  { company, user }: Pick<UserCall, 'company' | 'user'>,
  body: Posted,
  lines: MaterialLine[],
  isRecycled: boolean,
) {
  // Approval decides the status, the postings and the `recorded` note together. Without it
  // `postingsOf` isn't called, so a draft's payments aren't compared with its amount.
  const isApproved = body.billStatus === 'B' || body.billStatus === 'REVIEW'
  const house = company.warehouses.find(({ warehouseID }) => warehouseID === text(body.warehouseID))
  const facts: MaterialFacts = {
    lines,
    ...{ materialAttribute: text(body.materialAttribute), convertType: text(body.convertType) },
    returnDepositType: text(body.returnDepositType),
    isPackaging: !isRecycled && body.queryType === 'B',
    payListStr: ((body.payList ?? []) as { accountName: string; payAmt: number }[])
      .filter(({ payAmt }) => Number(payAmt))
      .map(({ accountName, payAmt }) => `${accountName}:${payAmt}`)
      .join(' '),
    ...(isApproved && { recorded: { by: user.userName, time: now().format('YYYY-MM-DD HH:mm') } }),
  }
  // A return fills the warehouse the things enter, a placement the one they leave. An unknown
  // warehouse leaves the field undefined.
  const content = {
    [isRecycled ? 'inWarehouseID' : 'outWarehouseID']: house?.warehouseID,
    ...{ remark: text(body.remark), visitNo: body.shopSalesBillNo || undefined },
    postings: isApproved ? postingsOf(body, lines, isRecycled) : [],
    totalAmt: body.convertType === 'ConvertType_B' ? 0 : amountOf(lines),
  }
  return { billStatus: isApproved ? ('B' as const) : ('A' as const), content, facts }
}

/**
 * Bills of materials that are written together with one over goods. Their `drafts` are posted with those of the goods;
 * `enter` then notes what they hold, and with which bill they were written.
 */
export interface MaterialsWithGoods {
  drafts: readonly Draft[]
  /**
   * Expects the written bills in the order of `drafts`.
   */
  enter(bills: readonly Bill[], soldWith: string): void
}
type Head = Pick<Draft, 'date' | 'time' | 'userID' | 'visitNo'> & { customerID: string }

/** Those that were posted with it. */
export function materialsWithGoods(call: UserCall, common: Head): MaterialsWithGoods {
  const { company, body } = call
  const posted = [
    ...((body.materialPutList ?? []) as Posted[]).map((bill) => ({ bill, isRecycled: false })),
    ...((body.materialRecoveryList ?? []) as Posted[]).map((bill) => ({ bill, isRecycled: true })),
  ].flatMap(({ bill, isRecycled }) => {
    // Quantities of 0, below 0 or NaN drop out here. A bill left without lines vanishes before its
    // customer is compared.
    const lines = postedMaterials(bill, isRecycled).filter(({ invQty }) => invQty > 0)
    if (!lines.length) return []
    if (text(bill.customerID) !== common.customerID) throw new Refusal('物料单据的客户与单据不符')
    return [{ isRecycled, ...materialBill(call, bill, lines, isRecycled) }]
  })
  // Together they take back no more than the shop held before.
  const linesOf = (wanted: boolean) =>
    posted.flatMap(({ isRecycled, facts }) => (isRecycled === wanted ? facts.lines : []))
  // Checked over all the bills at once: with 10 held, two returns of 6 would each pass alone, but
  // 12 is refused. Placements of this call aren't in the book yet, so they don't raise what is
  // held.
  for (const isRecycled of [true, false])
    company.materials.check(common.customerID, linesOf(isRecycled), isRecycled)

  return {
    drafts: posted.map(({ isRecycled, billStatus, content }): Draft => ({
      ...common,
      billType: isRecycled ? 'WLHS' : 'WLTF',
      billStatus,
      ...content,
      visitNo: common.visitNo,
    })),
    // Bills and facts are paired by position alone. `soldWith` is what `writtenWith` later
    // searches by.
    enter: (bills: readonly Bill[], soldWith: string) =>
      bills.forEach((bill, at) =>
        company.materials.facts.set(bill.billNo, { ...posted[at]!.facts, soldWith }),
      ),
  }
}

/** Crates that come with goods for a deposit, where the phone has written no bill for them. */
export function cratesWithGoods(
  { company, user }: Pick<UserCall, 'company' | 'user'>,
  common: Head & Pick<Draft, 'outWarehouseID'>,
  lines: MaterialLine[],
  settled: (amount: number) => Posting,
): MaterialsWithGoods {
  const totalAmt = amountOf(lines)
  // Without a deposit no bill arises, and `settled` isn't called.
  if (!totalAmt) return { drafts: [], enter: () => {} }
  const posting = settled(totalAmt)
  // The payment text follows the field that `settled` chose: three crates at 20 read 现金:60 or
  // 挂账:60.
  const facts: MaterialFacts = {
    lines,
    ...{ materialAttribute: '', convertType: '', returnDepositType: '', isPackaging: true },
    payListStr: `${posting.field === 'payAmt' ? '现金' : '挂账'}:${totalAmt}`,
    recorded: { by: user.userName, time: now().format('YYYY-MM-DD HH:mm') },
  }
  return {
    drafts: [{ ...common, billType: 'WLTF', totalAmt, postings: [posting] }],
    enter: ([bill], soldWith) => company.materials.facts.set(bill!.billNo, { ...facts, soldWith }),
  }
}
