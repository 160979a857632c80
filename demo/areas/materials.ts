/*
 * Handles display materials from offer to return: it lists what can be placed or taken back, saves
 * the bills, shows them again and strikes them or calls them off. Placing and taking back share
 * their functions, told apart by `isRecycled`. A saved document has two halves: the bill in
 * `company.book` and its facts in `company.materials.facts`, tied by the bill number. `save`
 * writes both, and the later steps fetch the bill through `savedMaterials`, which insists on both.
 */
import { thisMinute } from '../clock.ts'
import { nameOf } from '../company/billTexts.ts'
import type { Bill } from '../company/book.ts'
import { entryGoods } from '../company/entryGoods.ts'
import { isBestseller, pricesOf, qtyText } from '../company/goods.ts'
import { materialBill, postedMaterials } from '../company/materialBills.ts'
import { MATERIALS, type Material } from '../company/materials.ts'
import { sum } from '../company/money.ts'
import { callOff, moveOn, postBills, strike } from '../company/posting.ts'
import { found, pageOf, search } from '../lists.ts'
import { BUSINESS, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

/** Display materials: offered, placed in a shop against a deposit, and taken back. */
const RECOVERY = `${BUSINESS}mobile/materialRecovery/`
/** Goods that a shop has to come for what it did for the company's brands, or for what it gives back. */
export const REDEMPTIONS = { value: 'DF', text: '陈列兑付', type: 'A' }

/**
 * Each promise to the customer becomes one row of goods, priced at 0 and marked as a giveaway. The
 * promise's bill number goes along so that a row can be traced to it. `unCashNum` is the promised
 * quantity in words.
 */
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

/**
 * Missing values become the empty text instead of 'undefined' or 'null', so they can serve as a
 * key or be tested.
 */
const text = (value: unknown) => String(value ?? '')
/**
 * Translates the book's status letters into the words used in these answers; `headOf` is where it
 * is applied.
 */
const STATES = { A: 'DRAFT', B: 'REVIEW', C: 'RED', D: 'CANCEL' } as const
const KINDS: Record<string, string> = {
  MaterialAttribute_A: '包装',
  MaterialAttribute_B: '周转',
  MaterialAttribute_C: '资产',
  MaterialAttribute_D: '礼品',
}

/**
 * A tier holds a starting quantity and the boxes given per ten pieces: for [20, 3] the text
 * promises 20 / 10 * 3 = 6 boxes for 20. Tiers are joined by commas, and a material without tiers
 * gives an empty text.
 */
const ratioOf = ({ unitName, tiers }: Material) =>
  tiers?.map(([from, boxes]) => `${from}${unitName}换${(from / 10) * boxes}箱`).join('，') ?? ''

/** Full boxes for empty ones. */
function rulesOf({ company }: UserCall, { tiers }: Material) {
  // The boxes are always of the first bestselling drink. One must exist in the goods, as its
  // fields are read without a check once a material has tiers. The rules are keyed by the tier's
  // starting quantity and state the boxes per 10 pieces, not the total that `ratioOf` shows.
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

/** What the shop gets for it in goods, as a rule and in words. */
const worthOf = (call: UserCall, material: Material) => ({
  itemList: rulesOf(call, material),
  convertRatio: ratioOf(material),
})

function offered(call: UserCall, isRecycled: boolean) {
  const { company, body } = call
  const isFound = search(body.materialName)
  // Accepts one kind, a list of kinds or none: `flat` makes a list of each, and an empty list
  // means no restriction.
  const kinds = [body.materialAttribute ?? []].flat()
  const customerID = text(body.customerID)
  // For a return, only materials the customer still holds are listed, along with the number held.
  // The tiers are taken out of the row, so the exchange for goods has to fetch the full material
  // again before `worthOf` can use them.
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
      ...(body.convertType === 'ConvertType_B' && worthOf(call, company.materials.with(material.materialID))),
    }),
  }))
  // The request names its page `current`, while `pageOf` is given it as `page`.
  return { records: pageOf(rows, { ...body, page: body.current }) }
}

/**
 * Saves a new document or changes a draft, and returns the bill number. All refusals come before
 * the first change to the book.
 */
function save(call: UserCall, isRecycled: boolean): string {
  const { company, user, body } = call
  const { customerID } = company.customerWith(body.customerID)
  const lines = postedMaterials(body, isRecycled)
  // The negated comparison also refuses NaN, which `invQty <= 0` would let through. One bad line
  // rejects the whole document.
  if (!lines.length || lines.some(({ invQty }) => !(invQty > 0))) throw new Refusal('请录入物料数量')
  company.materials.check(customerID, lines, isRecycled)
  const former = body.billNo ? company.book.billWith(body.billNo) : undefined
  // Only a bill in status A may still be changed. A number that finds no bill leaves `former`
  // undefined, and a new bill is posted.
  if (former && former.billStatus !== 'A') throw new Refusal('单据已不是待审核状态')
  const { billStatus, content, facts } = materialBill(call, body, lines, isRecycled)
  let bill = former
  // A draft keeps its number, unless it is for another shop now.
  if (bill?.customerID === customerID) {
    // The bill takes its new status and content first; then the postings of that content are
    // settled for it.
    moveOn(company, [bill], billStatus, content)
    company.book.settle(bill, content.postings)
  } else {
    const head = { ...thisMinute(), userID: user.id }
    const billType = isRecycled ? 'WLHS' : 'WLTF'
    ;[bill] = postBills(company, [{ billType, billStatus, customerID, ...head, ...content }])
    // The old draft is moved to status D, shown as CANCEL, only after the new bill has been posted
    // for the other customer.
    if (former) moveOn(company, [former], 'D')
  }
  // Comes last because a new bill has no number until it is posted. Without this entry
  // `savedMaterials` would not recognise the bill.
  company.materials.facts.set(bill!.billNo, facts)
  return bill!.billNo
}

function savedMaterials({ company }: UserCall, number: unknown): Bill {
  const bill = company.book.billWith(number)
  // The book holds other kinds of bills too; having facts is what makes one a material document.
  // Later functions may therefore read the facts without a check.
  if (!bill || !company.materials.facts.has(bill.billNo)) throw new Refusal('单据不存在')
  return bill
}

function headOf(call: UserCall, bill: Bill) {
  const { company } = call
  const facts = company.materials.facts.get(bill.billNo)!
  // Finds the first warehouse named on either side of the bill, so the same head serves both
  // directions. A bill without a known warehouse shows empty texts.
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
function linesOf(call: UserCall, bill: Bill) {
  const { materials } = call.company
  const { lines, convertType } = materials.facts.get(bill.billNo)!
  return lines.map((line) => {
    const material = materials.with(line.materialID)
    const { tiers: _, ...named } = material
    // The line is spread after the material, so its own values win where both have a field. The
    // tiers are left out; what they mean is added as rules and words only when the return is
    // settled in goods.
    return { ...named, ...line, ...(convertType === 'ConvertType_B' && worthOf(call, material)) }
  })
}

/** Struck or called off. */
function undo(call: UserCall, number: unknown, isStrike: boolean): string {
  // Looked up first, so that the number of any other kind of bill is refused before something is
  // undone.
  const bill = savedMaterials(call, number)
  if (isStrike) strike(call.company, [bill])
  else callOff(call.company, bill)
  return bill.billNo
}

export default {
  [`${RECOVERY}selectMaterialItems.html`]: signedIn((call) => offered(call, false)),
  [`${RECOVERY}selectMaterialItems`]: signedIn((call) => offered(call, true)),
  [`${RECOVERY}recoveryMaterialList`]: signedIn(({ company, body }) => {
    const customerID = text(body.customerID)
    const held = company.materials.kindsAt(customerID)
    // Each kind gets its list, even an empty one. The key takes the last letter of the kind:
    // 'MaterialAttribute_A' becomes 'listA'.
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
    const bill = savedMaterials(call, call.body.billNo)
    const details = linesOf(call, bill)
    return {
      ...headOf(call, bill),
      payListStr: call.company.materials.facts.get(bill.billNo)!.payListStr,
      ...{ details, totalAmt: bill.totalAmt, billInvQty: sum(details, ({ invQty }) => invQty) },
    }
  }),
  [`${RECOVERY}selectMaterialRecoveryDetail`]: signedIn((call) => {
    // The number comes from the query here, whereas the deposit detail reads it from the body.
    const bill = savedMaterials(call, call.query.billNo)
    const facts = call.company.materials.facts.get(bill.billNo)!
    const lines = linesOf(call, bill)
    // Decides what `sumCashContext` holds: for goods, the quantities of all lines joined as a text
    // such as '3箱、2箱'; otherwise the total amount of the bill.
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

  [`${BUSINESS}barCode/dealBarCode`]: signedIn((call) => {
    const barCode = text(call.body.barCode)
    // The plus sign also makes an empty code fail, so a missing one is refused here.
    if (!/^[A-Za-z0-9-]+$/.test(barCode)) throw new Refusal('编码只能由字母和数字组成')
    const isPlaced = call.company.materials.codesInShops(text(call.body.materialID)).includes(barCode)
    // A code can be placed only while it is in no shop, and taken back only while it is in one.
    // With any other bill type just the characters are checked.
    if (isPlaced && call.body.billType === 'WLTF') throw new Refusal(`编码${barCode}已投放`)
    if (!isPlaced && call.body.billType === 'WLHS') throw new Refusal(`编码${barCode}未投放`)
  }),
  [`${BUSINESS}dropDown/selectMaterialBarCodeList`]: signedIn((call) => {
    const { company, body } = call
    const codes = company.materials.codesInShops(text(body.materialID))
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
