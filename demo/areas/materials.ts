import dayjs from 'dayjs'
import { nameOf } from '../company/billTexts.ts'
import { advanced, paid, type Bill, type Posting } from '../company/book.ts'
import { entryGoods } from '../company/entryGoods.ts'
import { isBestseller, pricesOf, qtyText } from '../company/goods.ts'
import { amountOf, MATERIALS, type Material, type MaterialLine } from '../company/materials.ts'
import { money, sum } from '../company/money.ts'
import { moveOn, postBills, strike } from '../company/posting.ts'
import { found, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Display materials: offered, placed in a shop against a deposit, and taken back. */
const RECOVERY = `${BUSINESS}mobile/materialRecovery/`
/** Some shops have goods to come for what they did for the company's brands. */
export const REDEMPTIONS = { value: 'DF', text: '陈列兑付', type: 'A' }
export const redemptionsFor = ({ company, body }: UserCall) =>
  company.materials.promisedTo(String(body.customerID)).length ? [REDEMPTIONS] : []

export function findRedemptions(call: UserCall) {
  const show = entryGoods(call)
  const rows = call.company.materials.promisedTo(String(call.body.customerID)).map((promise) => ({
    ...{ ...show(promise.goods), ...pricesOf(promise.goods, 0) },
    ...{ isLargess: 'F', isLargessFormat: '陈列兑付' },
    ...{ cashBillId: promise.billNo, cashBillNo: promise.billNo, cashMaterialContext: promise.about },
    unCashNum: qtyText(promise.goods, promise.qty),
  }))
  return { itemSearchList: pageOf(rows, call.body) }
}

const text = (value: unknown) => String(value ?? '')
const STATES = { A: 'DRAFT', B: 'REVIEW', C: 'RED', D: 'CANCEL' } as const
const KINDS: Record<string, string> = {
  MaterialAttribute_A: '包装',
  MaterialAttribute_B: '周转',
  MaterialAttribute_C: '资产',
  MaterialAttribute_D: '礼品',
}

/** Full boxes for empty ones. */
function rulesOf({ company }: UserCall, { tiers }: Material) {
  const goods = company.goods.find((each) => isBestseller(each) && each.typeName === '饮料')!
  return (
    tiers &&
    Object.fromEntries(
      tiers.map(([from, itemQty]) => [
        from,
        [
          {
            ...{ itemID: goods.itemID, itemName: goods.itemName, unitName: goods.salUnitName },
            ...{
              salUnitName: goods.salUnitName,
              midUnitName: goods.midUnitName,
              invUnitName: goods.invUnitName,
            },
            ...{ salConversion: goods.salUnitConversion, materialQty: 10, itemQty },
          },
        ],
      ]),
    )
  )
}

function offered(call: UserCall, isRecycled: boolean) {
  const { company, body } = call
  const isFound = search(body.materialName)
  const kinds = [body.materialAttribute ?? []].flat()
  const customerID = text(body.customerID)
  const rows = MATERIALS.filter(
    ({ materialName, materialAttribute, materialID }) =>
      isFound(materialName) &&
      (!kinds.length || kinds.includes(materialAttribute)) &&
      (!isRecycled || company.materials.held(customerID, materialID) > 0),
  ).map(({ tiers: _, ...material }) => ({
    ...material,
    ...(isRecycled && {
      unRecoveryNum: company.materials.held(customerID, material.materialID),
      convertType: body.convertType,
      ...(body.convertType === 'ConvertType_B' && {
        itemList: rulesOf(call, company.materials.with(material.materialID)),
        convertRatio: '每10个兑换商品',
      }),
    }),
  }))
  return { records: pageOf(rows, { ...body, page: body.current }) }
}

const lineOf = (line: Record<string, unknown>, isRecycled: boolean): MaterialLine => {
  const [invQty, invPrice] = [
    Number((isRecycled ? line.recoveryNum : undefined) ?? line.invQty),
    Number(line.invPrice),
  ]
  return {
    materialID: text(line.materialID),
    ...{ invQty, invPrice, totalAmt: money(invQty * invPrice) },
    ...{ barCode: text(line.barCode), remark: text(line.remark), convertContent: text(line.convertContent) },
    cashItemList: (line.convertContentList as MaterialLine['cashItemList']) ?? [],
  }
}

/** Money that comes in with a placement, and what becomes of the deposit when things come back. */
function postingsOf({ body }: UserCall, lines: readonly MaterialLine[], isRecycled: boolean): Posting[] {
  const amount = amountOf(lines)
  if (!isRecycled) {
    const accounts: { accountID: string; payAmt: number }[] = body.payList ?? []
    if (sum(accounts, ({ payAmt }) => Number(payAmt)) !== amount) throw new Refusal('收款金额与投放金额不符')
    return accounts
      .filter(({ payAmt }) => Number(payAmt))
      .map(({ accountID, payAmt }) => paid(accountID, Number(payAmt)))
  }
  if (body.convertType !== 'ConvertType_C') return []
  return body.returnDepositType === 'ReturnDeposit_B'
    ? [advanced(amount, text(body.financialBrandID))]
    : [paid(text(body.payTypeValue), -amount)]
}

function save(call: UserCall, isRecycled: boolean): string {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  const rows: Record<string, unknown>[] = (isRecycled ? body.materialDetail : body.materialItemList) ?? []
  const lines = rows.map((line) => lineOf(line, isRecycled))
  if (!lines.length || lines.some(({ invQty }) => !(invQty > 0))) throw new Refusal('请录入物料数量')
  const isApproved = body.billStatus === 'B' || body.billStatus === 'REVIEW'
  company.materials.check(customerID, lines, isRecycled)
  const former = body.billNo ? company.book.billWith(body.billNo) : undefined
  if (former && former.billStatus !== 'A') throw new Refusal('单据已不是待审核状态')
  if (former) moveOn(company, [former], 'D')
  const house = company.warehouses.find(({ warehouseID }) => warehouseID === text(body.warehouseID))
  const [bill] = postBills(company, [
    {
      billType: isRecycled ? 'WLHS' : 'WLTF',
      billStatus: isApproved ? 'B' : 'A',
      ...{ date: company.today, time: dayjs().format('HH:mm'), userID: user.id, customerID },
      ...(house && { [isRecycled ? 'inWarehouseID' : 'outWarehouseID']: house.warehouseID }),
      ...{ remark: text(body.remark), visitNo: body.shopSalesBillNo || undefined },
      totalAmt: body.convertType === 'ConvertType_B' ? 0 : amountOf(lines),
      postings: isApproved ? postingsOf(call, lines, isRecycled) : [],
    },
  ])
  company.materials.facts.set(bill!.billNo, {
    lines,
    ...{ materialAttribute: text(body.materialAttribute), convertType: text(body.convertType) },
    returnDepositType: text(body.returnDepositType),
    payListStr: ((body.payList ?? []) as { accountName: string; payAmt: number }[])
      .filter(({ payAmt }) => Number(payAmt))
      .map(({ accountName, payAmt }) => `${accountName}:${payAmt}`)
      .join(' '),
    ...(isApproved && { recorded: { by: user.userName, time: dayjs().format('YYYY-MM-DD HH:mm') } }),
  })
  return bill!.billNo
}

function materialBill({ company }: UserCall, number: unknown): Bill {
  const bill = company.book.billWith(number)
  if (!bill || !company.materials.facts.has(bill.billNo)) throw new Refusal('单据不存在')
  return bill
}

function headOf(call: UserCall, bill: Bill) {
  const { company } = call
  const facts = company.materials.facts.get(bill.billNo)!
  const house = company.warehouses.find(({ warehouseID }) =>
    [bill.inWarehouseID, bill.outWarehouseID].includes(warehouseID),
  )
  return {
    ...{ id: bill.billNo, billNo: bill.billNo, billStatus: STATES[bill.billStatus as 'A'] },
    ...{ billDate: bill.date, createTime: `${bill.date} ${bill.time}`, remark: bill.remark },
    customerID: bill.customerID,
    customerName: company.customerWith(bill.customerID).customerName,
    ...{ warehouseID: house?.warehouseID ?? '', warehouseName: house?.warehouseName ?? '' },
    ...{ salesmanName: nameOf(company, bill.userID), createUserName: nameOf(company, bill.userID) },
    ...{ recordedUserName: facts.recorded?.by ?? '', recordedTime: facts.recorded?.time ?? '' },
  }
}
const linesOf = ({ company }: UserCall, bill: Bill) =>
  company.materials.facts.get(bill.billNo)!.lines.map((line) => {
    const { tiers: _, ...material } = company.materials.with(line.materialID)
    return { ...material, ...line }
  })

/** Struck or called off, unless something of it has already come back. */
function undo(call: UserCall, number: unknown, isStrike: boolean): string {
  const { company } = call
  const bill = materialBill(call, number)
  if (!isStrike) moveOn(company, [bill], 'D')
  else {
    const { lines } = company.materials.facts.get(bill.billNo)!
    if (
      bill.billType === 'WLTF' &&
      lines.some((line) => company.materials.held(bill.customerID!, line.materialID) < line.invQty)
    )
      throw new Refusal('部分物料已回收，不能红冲')
    if (company.materials.isHandedOver(bill)) throw new Refusal('兑换商品已兑付，不能红冲')
    strike(company, [bill])
  }
  return bill.billNo
}

export default {
  [`${RECOVERY}selectMaterialItems.html`]: signedIn((call) => offered(call, false)),
  [`${RECOVERY}selectMaterialItems`]: signedIn((call) => offered(call, true)),
  [`${RECOVERY}recoveryMaterialList`]: signedIn(({ company, body }) => {
    const customerID = text(body.customerID)
    const held = company.materials.kindsAt(customerID)
    return Object.fromEntries(
      Object.keys(KINDS).map((kind) => [
        `list${kind.at(-1)}`,
        held
          .filter(({ materialAttribute }) => materialAttribute === kind)
          .map(({ materialID, materialName, unitName }) => ({
            materialName,
            onhandQtyStr: `${company.materials.held(customerID, materialID)}${unitName}`,
          })),
      ]),
    )
  }),
  [`${RECOVERY}addAndUpdateMaterialDeposit.html`]: signedIn((call) => save(call, false)),
  [`${RECOVERY}saveMaterialRecovery`]: signedIn((call) => save(call, true)),
  [`${RECOVERY}selectMaterialDepositDetailList.html`]: signedIn((call) => {
    const bill = materialBill(call, call.body.billNo)
    const details = linesOf(call, bill)
    return {
      ...headOf(call, bill),
      payListStr: call.company.materials.facts.get(bill.billNo)!.payListStr,
      ...{ details, totalAmt: bill.totalAmt, billInvQty: sum(details, ({ invQty }) => invQty) },
    }
  }),
  [`${RECOVERY}selectMaterialRecoveryDetail`]: signedIn((call) => {
    const bill = materialBill(call, call.query.billNo)
    const facts = call.company.materials.facts.get(bill.billNo)!
    const lines = linesOf(call, bill)
    const isForGoods = facts.convertType === 'ConvertType_B'
    return {
      ...headOf(call, bill),
      ...{
        materialAttribute: facts.materialAttribute,
        materialAttributeText: KINDS[facts.materialAttribute],
      },
      ...{ convertType: facts.convertType, convertTypeText: isForGoods ? '商品' : '现金' },
      returnDepositTypeText:
        { ReturnDeposit_A: '退押金', ReturnDeposit_B: '转预收' }[facts.returnDepositType] ?? '',
      sumInvUnitQty: sum(lines, ({ invQty }) => invQty),
      sumCashContext: isForGoods
        ? lines
            .flatMap(({ cashItemList }) => cashItemList)
            .map(({ recoveryNum, unitName }) => `${recoveryNum}${unitName}`)
            .join('、')
        : bill.totalAmt,
      materialList: lines.map((line) => ({ ...line, invUnitName: line.unitName, invUnitQty: line.invQty })),
    }
  }),
  [`${RECOVERY}updateRedMaterialDeposit.html`]: signedIn((call) => undo(call, call.body.billNo, true)),
  [`${RECOVERY}updateCancelMaterialDeposit.html`]: signedIn((call) => [undo(call, call.body.billNo, false)]),
  [`${RECOVERY}cancellationMaterialRecovery`]: signedIn((call) => undo(call, call.body.ids?.[0], true)),
  [`${RECOVERY}deleteMaterialRecovery`]: signedIn((call) => [undo(call, call.body.ids?.[0], false)]),

  [`${BUSINESS}barCode/dealBarCode`]: signedIn(({ body }) => {
    if (!/^[A-Za-z0-9-]+$/.test(text(body.barCode))) throw new Refusal('编码只能由字母和数字组成')
  }),
  [`${BUSINESS}dropDown/selectMaterialBarCodeList`]: signedIn(({ company, body }) => {
    const codes = company.customers.flatMap(({ customerID }) =>
      company.materials.codesAt(customerID, text(body.materialID)),
    )
    return {
      pageData: {
        records: found(
          codes.map((code) => ({ value: code, text: code })),
          body,
        ),
      },
    }
  }),
  [`${BUSINESS}dropDown/selectFinanceBrandList`]: signedIn(({ company, body }) => ({
    pageData: { records: found(company.financialBrands, body) },
  })),
} satisfies Area
