import dayjs from 'dayjs'
import { toFixedRe } from '../../src/domain/rounding.ts'
import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import { isBooked, isOpenOrder } from './billKinds.ts'
import { CASH, paid, smallestUnits, type Bill, type BillLine, type Book, type Draft } from './book.ts'
import { isBestseller, type Goods } from './goods.ts'
import { money, sum } from './money.ts'

type Attribute = 'MaterialAttribute_A' | 'MaterialAttribute_B' | 'MaterialAttribute_C' | 'MaterialAttribute_D'

export interface Material {
  materialID: string
  materialName: string
  unitName: string
  materialAttribute: Attribute
  /** The deposit for one of them. */
  investRecoverPrice: number
  /** Goods for what comes back: from so many on, for every ten so many boxes. */
  tiers?: readonly (readonly [from: number, boxes: number])[]
}

const of = (
  materialAttribute: Attribute,
  first: number,
  rows: [name: string, unit: string, price: number, tiers?: Material['tiers']][],
): Material[] =>
  rows.map(([materialName, unitName, investRecoverPrice, tiers], at) => ({
    ...{
      materialID: String(first + at),
      materialName,
      unitName,
      materialAttribute,
      investRecoverPrice,
      tiers,
    },
  }))

export const MATERIALS: readonly Material[] = [
  ...of('MaterialAttribute_A', 101, [
    ['饮料空箱', '个', 3, [[10, 1], [20, 2]]], // prettier-ignore
    ['汽水玻璃瓶', '个', 0.5, [[10, 1]]], // prettier-ignore
    ['桶装水空桶', '个', 30],
    ['牛奶周转筐', '个', 12],
  ]),
  ...of('MaterialAttribute_B', 201, [
    ['塑料周转箱', '个', 20],
    ['木托盘', '块', 60],
    ['保温箱（配送车专用）', '个', 85],
  ]),
  ...of('MaterialAttribute_C', 301, [
    ['单门冷藏展示柜', '台', 1200],
    ['双门冷藏展示柜', '台', 1800],
    ['卧式冰柜', '台', 1500],
    ['冷热饮料机', '台', 960],
  ]),
  ...of('MaterialAttribute_D', 401, [
    ['三层陈列货架', '个', 150],
    ['收银台小展架', '个', 48],
    ['门头灯箱', '个', 380],
    ['促销帐篷', '顶', 260],
    ['遮阳伞', '把', 90],
  ]),
]

/** What comes with each large unit: beer in crates against a deposit, drinks in boxes that are in their price. */
const comesWith = ({ typeName, smallTypeName }: Goods) =>
  smallTypeName === '啤酒' ? '201' : typeName === '饮料' ? '101' : undefined

/** The same as the goods' file tells it. */
export function materialRules(goods: Goods) {
  const found = MATERIALS.find(({ materialID }) => materialID === comesWith(goods))
  if (!found) return []
  const { tiers: _, ...material } = found
  return [{ ...material, itemID: goods.itemID, itemUnitName: 'sal', itemQty: 1, materialQty: 1 }]
}

/** What a shop got together with the goods of a line: what the bill says or, where it doesn't, by the rule. */
export const materialsOn = ({ goods, salUnitQty, materials }: BillLine) =>
  materials ?? materialRules(goods).map(({ materialID }) => ({ materialID, qty: salUnitQty }))

/** Goods that a shop gets for what it did for the company's brands. */
export interface Promise {
  billNo: string
  about: string
  goods: Goods
  /** How many smallest units are still to come. */
  qty: number
}

const isOfPromise = ({ cashBillId }: BillLine) => !!cashBillId
const isKept =
  ({ billNo, goods }: Promise) =>
  (line: BillLine) =>
    line.cashBillId === billNo && line.goods === goods

/** What is left of some promises after these lines. */
const without = (promises: readonly Promise[], lines: readonly BillLine[]) =>
  promises
    .map((promise) => ({ ...promise, qty: promise.qty - sum(lines.filter(isKept(promise)), smallestUnits) }))
    .filter(({ qty }) => qty > 0)

function checkPromised(left: readonly Promise[], lines: readonly BillLine[]) {
  for (const line of lines.filter(isOfPromise)) {
    const promise = left.find((each) => isKept(each)(line))
    if (!promise || (promise.qty -= smallestUnits(line)) < 0)
      throw new Refusal(`兑付数量大于剩余数量：${line.goods.itemName}`)
  }
}

interface GoodsInExchange extends Pick<BillLine, 'salUnitQty' | 'midUnitQty' | 'invUnitQty'> {
  itemID: string
  unitName?: string
  recoveryNum?: number
}

export interface MaterialLine {
  materialID: string
  /** The goods that brought it. */
  itemID?: string
  invQty: number
  invPrice: number
  totalAmt: number
  barCode: string
  remark: string
  convertContent: string
  cashItemList: GoodsInExchange[]
}

/** What comes with goods that somebody signs for: boxes in their price, and crates that cost a deposit. */
export function broughtWith({ goods, salUnitQty }: BillLine) {
  const brought = materialRules(goods).map((rule) => ({ ...rule, qty: Math.floor(salUnitQty) }))
  const isInPrice = ({ materialAttribute }: Material) => materialAttribute === 'MaterialAttribute_A'
  const crates = brought.filter((each) => !isInPrice(each) && each.qty)
  return {
    boxes: brought.filter(isInPrice).map(({ materialID, qty }) => ({ materialID, qty })),
    crates: crates.map(({ materialID, itemID, qty: invQty, investRecoverPrice: invPrice }): MaterialLine => ({
      ...{ materialID, itemID, invQty, invPrice, totalAmt: toFixedRe(invQty * invPrice) },
      ...{ barCode: '', remark: '', convertContent: '', cashItemList: [] },
    })),
  }
}

/** What a bill of materials holds beside the money, which the books have. */
export interface MaterialFacts {
  lines: MaterialLine[]
  materialAttribute: string
  convertType: string
  returnDepositType: string
  payListStr: string
  recorded?: { by: string; time: string }
  /** The bill over goods that it was written with. */
  soldWith?: string
  /** They went to the shop because its goods came in them. */
  isPackaging?: boolean
}

/** Who holds which display materials: placed ones less those that came back. */
export class Materials {
  readonly facts = new Map<string, MaterialFacts>()
  private readonly earlierGoods: readonly Goods[]

  constructor(private readonly company: Company) {
    this.earlierGoods = company.goods
      .filter((goods) => isBestseller(goods) && goods.isEnabled === 'Y')
      .slice(0, 4)
  }

  /** Fridges and signs that stood in shops before; a few came back. */
  recall(book: Book) {
    if (this.facts.size) return
    const { customers, staff, today } = this.company
    const handedIn = { billTakenBy: staff[0]!.id, moneyTakenBy: staff[0]!.id }
    const tell = (billType: 'WLTF' | 'WLHS', at: number) => {
      const { customerID, salesmanID } = customers[at * 25 + 13]!
      const { materialID, investRecoverPrice: invPrice } = this.with(at % 3 ? 301 : 403)
      const barCode = at % 3 ? `GX${1001 + at}` : ''
      const [sign, monthsAgo] = billType === 'WLTF' ? [1, 18] : [-1, 12]
      const { billNo, date, time } = book.add({
        ...{ billType, billStatus: 'B', customerID, userID: salesmanID, totalAmt: invPrice, ...handedIn },
        ...{
          date: dayjs(today).subtract(monthsAgo, 'month').add(at, 'day').format('YYYY-MM-DD'),
          time: '11:20',
        },
        postings: [paid(CASH, sign * invPrice)],
      })
      this.facts.set(billNo, {
        lines: [
          {
            ...{ materialID, invPrice, invQty: 1, totalAmt: invPrice, barCode },
            ...{ remark: '', convertContent: '', cashItemList: [] },
          },
        ],
        materialAttribute: this.with(materialID).materialAttribute,
        ...{ convertType: 'ConvertType_C', returnDepositType: 'ReturnDeposit_A' },
        payListStr: `现金:${invPrice}`,
        recorded: { by: staff.find(({ id }) => id === salesmanID)!.userName, time: `${date} ${time}` },
      })
    }
    for (let at = 0; at < 24; at++) tell('WLTF', at)
    for (let at = 0; at < 6; at++) tell('WLHS', at)
  }

  with(id: unknown): Material {
    const material = MATERIALS.find(({ materialID }) => materialID === String(id))
    if (!material) throw new Refusal('该物料已不存在')
    return material
  }

  private booked(customerID: string): { bill: Bill; facts: MaterialFacts }[] {
    return this.company.book.billsWith(customerID).flatMap((bill) => {
      const facts = this.facts.get(bill.billNo)
      return facts && isBooked(bill) ? [{ bill, facts }] : []
    })
  }

  private linesOf(customerID: string, materialID: string) {
    return this.booked(customerID).flatMap(({ bill, facts }) =>
      facts.lines
        .filter((line) => line.materialID === materialID)
        .map((line) => ({ ...line, sign: bill.billType === 'WLTF' ? 1 : -1 })),
    )
  }

  /** Empty boxes stay with who is sold the goods, and with who gets them for an agreement, where anybody counts them. */
  private bringsBoxes({ billType }: Bill) {
    const isCounted = this.company.settings.isMaterialManage !== 'N'
    return isCounted && (billType === 'XSD' || billType === 'FHD')
  }

  /** How many of them a bill left with its shop; below 0 it took them back. */
  private leftBy(bill: Bill, materialID: string): number {
    const own = this.facts.get(bill.billNo)
    const count = (material: { materialID: string }, qty: number) =>
      material.materialID === materialID ? qty : 0
    if (own) {
      const qty = sum(own.lines, (line) => count(line, line.invQty))
      return bill.billType === 'WLTF' ? qty : -qty
    }
    return this.bringsBoxes(bill) ? sum(bill.lines.flatMap(materialsOn), (each) => count(each, each.qty)) : 0
  }

  held(customerID: string, materialID: string): number {
    const bills = this.company.book.billsWith(customerID).filter(isBooked)
    return sum(bills, (bill) => this.leftBy(bill, materialID))
  }

  /** Nobody undoes what has brought things that came back since, or promised goods that were handed over. */
  checkStruck(struck: readonly Bill[]) {
    for (const customerID of new Set(struck.map((bill) => bill.customerID)))
      if (customerID)
        this.checkStruckAt(
          customerID,
          struck.filter((bill) => bill.customerID === customerID),
        )
  }

  private checkStruckAt(customerID: string, bills: readonly Bill[]) {
    const isGone = MATERIALS.some(({ materialID }) => {
      const left = sum(bills, (bill) => this.leftBy(bill, materialID))
      return left > 0 && left > this.held(customerID, materialID)
    })
    const coded = bills
      .filter(({ billType }) => billType === 'WLTF')
      .flatMap(({ billNo }) => this.facts.get(billNo)?.lines ?? [])
      .filter(({ barCode }) => barCode)
    if (isGone || coded.some((line) => !this.codesAt(customerID, line.materialID).includes(line.barCode)))
      throw new Refusal('部分物料已回收，不能红冲')
    if (bills.some((bill) => this.isHandedOver(bill))) throw new Refusal('兑换商品已兑付，不能红冲')
  }

  /** The bills of materials that were written with one over goods. */
  writtenWith({ billNo, customerID }: Pick<Bill, 'billNo' | 'customerID'>): Bill[] {
    const bills = this.company.book.billsWith(customerID!)
    return bills.filter((bill) => this.facts.get(bill.billNo)?.soldWith === billNo)
  }

  /** What a sale brought to the shop: with its goods, and on the bills that were written with it. */
  broughtBy(bill: Bill) {
    if (!this.bringsBoxes(bill)) return []
    const { lines, coverNo, customerID } = bill
    const written = coverNo ? this.writtenWith({ billNo: coverNo, customerID }) : []
    const placed = written.flatMap((bill) =>
      bill.billType === 'WLTF' ? this.facts.get(bill.billNo)!.lines : [],
    )
    return [
      ...lines.flatMap((line) => materialsOn(line).map((each) => ({ ...each, itemID: line.goods.itemID }))),
      ...placed.map(({ materialID, invQty, itemID }) => ({ materialID, qty: invQty, itemID })),
    ]
      .filter(({ qty }) => qty)
      .map(({ materialID, qty, itemID }) => {
        const { materialName, unitName } = this.with(materialID)
        const itemName = itemID ? this.company.goodsWith(itemID).itemName : ''
        return { itemName, materialName, materialNum: qty, materialUnitName: unitName }
      })
  }

  private soldTo(customerID: string): BillLine[] {
    const sales = this.company.book
      .billsWith(customerID)
      .filter((bill) => bill.billType === 'XSD' && isBooked(bill))
    return sales.flatMap(({ lines }) => lines)
  }

  /** From before the books begin, some shops have goods to come for shelves that they gave to the brands. */
  private earlier(customerID: string): Promise[] {
    if (Number(customerID) % 3) return []
    return this.earlierGoods.map((goods, at) => ({
      billNo: `FHD${9001 + Math.floor(at / 2)}`,
      about: at < 2 ? '端架陈列一季度' : '冰柜陈列',
      ...{ goods, qty: 2 * goods.salUnitConversion },
    }))
  }

  private promisedFor({ bill: { billNo }, facts }: { bill: Bill; facts: MaterialFacts }): Promise[] {
    return facts.lines.flatMap((line) =>
      line.cashItemList.map((row) => {
        const goods = this.company.goodsWith(row.itemID)
        const { salUnitQty = 0, midUnitQty = 0, invUnitQty = 0 } = row
        return {
          ...{ billNo, about: `${this.with(line.materialID).materialName}×${line.invQty}`, goods },
          qty: smallestUnits({ goods, salUnitQty, midUnitQty, invUnitQty } as BillLine),
        }
      }),
    )
  }

  /** What a shop has still to get, the latest promise first. */
  promisedTo(customerID: string): Promise[] {
    const promises = [
      ...this.booked(customerID).flatMap((each) => this.promisedFor(each)),
      ...this.earlier(customerID),
    ]
    return without(promises, this.soldTo(customerID))
  }

  /** The same after the orders that ask for some of it. */
  leftToOrder(customerID: string, edited?: Bill): Promise[] {
    const orders = this.company.book
      .billsWith(customerID)
      .filter((bill) => isOpenOrder(bill) && bill !== edited)
    return without(
      this.promisedTo(customerID),
      orders.flatMap(({ lines }) => lines),
    )
  }

  /** Nobody hands over more than was promised. */
  checkPromises(changes: readonly { bill: Partial<Draft>; sign: number }[]) {
    for (const { bill, sign } of changes) {
      const { billType, customerID, lines = [] } = bill
      if (billType === 'XSD' && sign > 0 && lines.some(isOfPromise))
        checkPromised(this.promisedTo(customerID!), lines)
    }
  }

  /** The same for goods that are only ordered. */
  checkOrdered(customerID: string, lines: readonly BillLine[], edited?: Bill) {
    if (lines.some(isOfPromise)) checkPromised(this.leftToOrder(customerID, edited), lines)
  }

  /** Whether a shop got some of the goods that a bill promised. */
  private isHandedOver({ billNo, customerID }: Bill) {
    return this.soldTo(customerID!).some(({ cashBillId }) => cashBillId === billNo)
  }

  /** The codes of the assets that stand in a shop. */
  codesAt(customerID: string, materialID: string): string[] {
    const lines = this.linesOf(customerID, materialID)
    const count = (code: string) => sum(lines, ({ barCode, sign }) => (barCode === code ? sign : 0))
    return [...new Set(lines.map(({ barCode }) => barCode))].filter((code) => code && count(code) > 0)
  }

  codesInShops(materialID: string): string[] {
    return this.company.customers.flatMap(({ customerID }) => this.codesAt(customerID, materialID))
  }

  /** There is one asset for each code. */
  private checkCodes(lines: readonly MaterialLine[]) {
    const coded = lines.filter(({ barCode }) => barCode)
    for (const [at, { materialID, barCode }] of coded.entries()) {
      const others = coded.slice(0, at).filter((line) => line.materialID === materialID)
      if ([...this.codesInShops(materialID), ...others.map((line) => line.barCode)].includes(barCode))
        throw new Refusal(`编码${barCode}已投放`)
    }
  }

  /** Nobody gives back what he doesn't hold, and no asset stands in two shops. */
  check(customerID: string, lines: readonly MaterialLine[], isRecycled: boolean) {
    if (!isRecycled) return this.checkCodes(lines)
    for (const id of new Set(lines.map(({ materialID }) => materialID))) {
      const asked = sum(lines, ({ materialID, invQty }) => (materialID === id ? invQty : 0))
      if (asked > this.held(customerID, id))
        throw new Refusal(`${this.with(id).materialName}的回收数量大于客户持有数量`)
    }
    for (const { materialID, barCode } of lines)
      if (barCode && !this.codesAt(customerID, materialID).includes(barCode))
        throw new Refusal(`编码${barCode}不在该客户处`)
  }

  /** Amounts and quantities are texts, ready to be printed. */
  printedLines({ billNo }: Bill) {
    return (this.facts.get(billNo)?.lines ?? []).map((line, at) => {
      const { materialName, unitName } = this.with(line.materialID)
      return {
        ...{ lineNum: at + 1, materialName, barCode: line.barCode, remark: line.remark },
        ...{ qtyFormat: `${line.invQty}${unitName}`, convertContent: line.convertContent },
        totalAmt: line.convertContent ? '' : line.totalAmt.toFixed(2),
      }
    })
  }

  /** The kinds that a shop holds. */
  kindsAt(customerID: string): Material[] {
    return MATERIALS.filter(({ materialID }) => this.held(customerID, materialID) > 0)
  }
}

export const amountOf = (lines: readonly MaterialLine[]) => money(sum(lines, ({ totalAmt }) => totalAmt))
