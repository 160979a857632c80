import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import { Random } from '../random.ts'
import { Refusal } from '../route.ts'
import { isUndone } from './billKinds.ts'
import { billsMatching } from './billsMatching.ts'
import { CASH, paid, smallestUnits, type Bill, type BillLine, type Book, type Draft } from './book.ts'
import { feeTypesOf } from './fees.ts'
import { isBestseller, type Goods } from './goods.ts'
import { money, sum } from './money.ts'
import { amountOf } from './postedLines.ts'
import { postBills } from './posting.ts'

/*
 * Shops are paid for the shelves that they give to the company's goods, month by month: in money or in goods. Each
 * period that was paid is a bill ("FHD") or, where goods are still to be brought, an order ("FOD").
 */

/** What the client writes into an agreement, and reads again for a copy. */
export interface Terms {
  headline: string
  typeID: string
  typeName: string
  /** In months. */
  agreementDateSum: number
  startAgreementTime: string
  endAgreementTime: string
  /** 0 money, 1 goods: 1 fixed ones, 2 any of a pool, 3 any of a range. */
  cashWay: 0 | 1
  assignWay: 0 | 1 | 2 | 3
  cashPeriod: number
  cashMoney: number
  toloMoney: number
  startCashTime: string
  display: string
  huiFangInterval: number
  huiFangIsMust: 0 | 1
  remark: string
  accessory: string
  /** Goods of one period, by the size of their units. */
  cashCountSalQty: number
  cashCountMidQty: number
  cashCountInvQty: number
  /** Of a range: financial brands, large and small categories. */
  itemBrandIDList: string[]
  brandIDList: string[]
  itemTypeIDList: string[]
}

export interface Revisit {
  id: string
  /** yyyy-mm-dd hh:mm */
  createTime: string
  userID: string
  remark: string
  picture: string
}

/** 0 nobody has looked at it yet, 1 approved, 2 refused, 3 ended early, 5 void. */
type Decision = 0 | 1 | 2 | 3 | 5

export interface Agreement extends Terms {
  id: string
  agreementNumber: string
  customerID: string
  userID: string
  /** yyyy-mm-dd hh:mm */
  createTime: string
  checkTime: string
  decision: Decision
  /** Its goods, fixed ones with what a period holds of them. */
  lines: BillLine[]
  /** What paid its periods, the first one first; struck ones too. */
  bills: Bill[]
  revisits: Revisit[]
  /** Under this name it can be used for others. */
  templateName: string
  copies: number
}

const STATES = ['待审核', '已审核', '审核拒接', '已终止', '已完成', '已作废', '正在执行'] as const

export const paidPeriods = ({ bills }: Agreement) => bills.filter((bill) => !isUndone(bill)).length

/** As the client knows it: 4 all is paid, 6 some of it. */
export function stateOf(agreement: Agreement): number {
  const count = paidPeriods(agreement)
  if (agreement.decision !== 1 || !count) return agreement.decision
  return count < agreement.cashPeriod ? 6 : 4
}
export const stateText = (agreement: Agreement) => STATES[stateOf(agreement)]!

const isRunning = (agreement: Agreement) => [1, 6].includes(stateOf(agreement))

/** Refuses a period that can't be paid now. */
export function checkOpen(agreement: Agreement) {
  if (!isRunning(agreement)) throw new Refusal(`协议${stateText(agreement)}，不能兑付`)
}

/** Money that is still to be paid. */
export const openMoney = (agreement: Agreement) =>
  agreement.cashWay === 0 && isRunning(agreement)
    ? Math.max(
        0,
        money(
          agreement.toloMoney -
            sum(
              agreement.bills.filter((bill) => !isUndone(bill)),
              ({ totalAmt }) => totalAmt,
            ),
        ),
      )
    : 0

/** Goods of a pool or a range are counted in large units, or in smallest ones. */
const countedIn = ({ cashCountSalQty }: Agreement) => (cashCountSalQty ? 'salUnitQty' : 'invUnitQty')

/** "5大", "30小" */
export const periodText = ({ cashCountSalQty: boxes, cashCountInvQty: pieces }: Agreement) =>
  boxes ? `${boxes}大` : `${pieces}小`

/** What a client may choose from: 0 large units, 1 smallest ones. */
export const unitStateOf = (agreement: Agreement) =>
  agreement.assignWay > 1 ? Number(countedIn(agreement) === 'invUnitQty') : undefined

/** Refuses goods that the agreement doesn't name, and more than a period holds. */
export function checkGoods(company: Company, agreement: Agreement, lines: readonly BillLine[]) {
  const { assignWay, cashCountSalQty, cashCountInvQty } = agreement
  const named = new Set(goodsOf(company, agreement))
  const foreign = lines.find(({ goods }) => !named.has(goods))
  if (foreign) throw new Refusal(`“${foreign.goods.itemName}”不在协议范围内`)
  if (assignWay === 1) {
    for (const { goods, ...own } of agreement.lines) {
      const given = sum(
        lines.filter((line) => line.goods === goods),
        smallestUnits,
      )
      if (given > smallestUnits({ goods, ...own })) throw new Refusal(`“${goods.itemName}”超出每期兑付数量`)
    }
    return
  }
  const unit = countedIn(agreement)
  const most = unit === 'salUnitQty' ? cashCountSalQty : cashCountInvQty
  const count = sum(lines, (line) => line[unit])
  const others = sum(lines, (line) => line.salUnitQty + line.midUnitQty + line.invUnitQty - line[unit])
  if (others) throw new Refusal(`每期按${unit === 'salUnitQty' ? '大' : '小'}单位兑付`)
  if (count > most) throw new Refusal(`本期最多兑付${periodText(agreement)}`)
}

type Range = Pick<Terms, 'itemBrandIDList' | 'brandIDList' | 'itemTypeIDList'>

/** Of a large category whose small ones are named in part only those belong to the range. */
export function goodsInRange(company: Company, { itemBrandIDList, brandIDList, itemTypeIDList }: Range) {
  const types = new Set(
    company.categories.flatMap(({ value, text, children }) => {
      const named = children.filter((small) => itemTypeIDList.includes(small.value))
      const small = named.length || !brandIDList.includes(value) ? named : children
      return small.map((each) => `${text}/${each.text}`)
    }),
  )
  const hasTypes = brandIDList.length + itemTypeIDList.length > 0
  const alone = new Map(company.financialBrands.map(({ value, text }) => [text, value]))
  const [general] = company.financialBrands
  return company.goods.filter(
    ({ isEnabled, typeName, smallTypeName, brandName }) =>
      isEnabled === 'Y' &&
      (!hasTypes || types.has(`${typeName}/${smallTypeName}`)) &&
      (!itemBrandIDList.length || itemBrandIDList.includes(alone.get(brandName) ?? general!.value)),
  )
}

export const goodsOf = (company: Company, agreement: Agreement): readonly Goods[] =>
  agreement.assignWay === 3 ? goodsInRange(company, agreement) : agreement.lines.map(({ goods }) => goods)

/** Pays the next period. */
export function redeem(company: Company, agreement: Agreement, draft: Draft) {
  checkOpen(agreement)
  const { customerID, typeName: feeName, bills } = agreement
  const [bill] = postBills(company, [{ ...draft, customerID, feeName }])
  bills.push(bill!)
}

interface Story {
  headline: string
  way: 'money' | 'fixed' | 'pool' | 'range'
  periods: number
  paid?: number
  decision?: Decision
  templateName?: string
}

/** The first four, which go on, are with one shop, near those that are visited first. */
const IN_TOWN = 260
const STORIES: readonly Story[] = [
  { headline: '收银台端架陈列', way: 'money', periods: 6, paid: 2 },
  { headline: '冰柜首层陈列', way: 'fixed', periods: 6, paid: 1 },
  { headline: '夏季饮料堆头', way: 'pool', periods: 12, paid: 3, templateName: '饮料堆头模板' },
  { headline: '全年货架专区', way: 'range', periods: 12, paid: 2 },
  { headline: '店门口地堆', way: 'money', periods: 3, decision: 0 },
  { headline: '节庆堆头陈列', way: 'money', periods: 3, paid: 3, templateName: '三期现金模板' },
  { headline: '门头灯箱陈列', way: 'money', periods: 12, paid: 4, decision: 3 },
  { headline: '入口货架两组', way: 'pool', periods: 3, paid: 3 },
  { headline: '冰柜整柜专陈', way: 'fixed', periods: 6, decision: 0 },
  { headline: '收银台小展架', way: 'money', periods: 6, decision: 2 },
  { headline: '货架中层三排', way: 'range', periods: 6, decision: 5 },
  { headline: '新品专架试陈', way: 'fixed', periods: 3 },
]
const SHOPS = 24

const PHOTO = '/android/files/poster-1.svg'

/** All agreements with shops. */
export class Agreements {
  private readonly all: Agreement[] = []
  private isTold = false

  constructor(private readonly company: Company) {}

  /** Those of the past months, told once; also the ones behind the orders that the books hold. */
  recall(book: Book) {
    if (this.isTold) return
    this.isTold = true
    const { customers } = this.company
    STORIES.slice(0, 4).forEach((story, at) => this.tell(book, customers[IN_TOWN]!.customerID, story, at))
    for (let at = 4; at < SHOPS; at++) {
      const story = STORIES[at % STORIES.length]!
      // Each template is there once.
      const templateName = at < STORIES.length ? story.templateName : ''
      this.tell(book, customers[at * 31 + 17]!.customerID, { ...story, templateName }, at)
    }
    billsMatching(book, { types: ['FOD'] }).forEach((order, at) => this.tellOrder(order, at))
  }

  private tell(book: Book, customerID: string, story: Story, at: number) {
    const { company } = this
    const { way, periods, paid: count = 0, decision = 1, headline, templateName = '' } = story
    const random = new Random(700 + at)
    const { salesmanID: userID } = company.customerWith(customerID)
    const begin = dayjs(company.today).subtract(count, 'month').subtract(9, 'day')
    const wanted = company.goods.filter(isBestseller)
    const [category] = company.categories
    const lines = (way === 'fixed' || way === 'pool' ? [0, 1, 2] : []).map((): BillLine => {
      const goods = wanted.splice(random.int(0, wanted.length - 1), 1)[0]!
      const salUnitQty = way === 'fixed' ? random.int(1, 2) : 0
      const totalAmt = money(salUnitQty * goods.salUnitPrice)
      return { goods, isLargess: 'Z', salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt }
    })
    const cashMoney = way === 'money' ? 100 * random.int(1, 3) : 0
    const agreement = this.add({
      ...termsOf({ headline, periods, begin, at }),
      ...{ customerID, userID, decision, templateName, lines },
      ...{ cashWay: way === 'money' ? 0 : 1, assignWay: WAYS[way], cashMoney },
      toloMoney: money(periods * (cashMoney || amountOf(lines) || 150)),
      cashCountSalQty: way === 'fixed' ? sum(lines, ({ salUnitQty }) => salUnitQty) : way === 'money' ? 0 : 5,
      ...(way === 'range' && {
        brandIDList: [category!.value],
        itemTypeIDList: category!.children.map(({ value }) => value),
      }),
      createTime: begin.format('YYYY-MM-DD 10:20'),
    })
    for (let period = 0; period < count; period++) {
      const date = begin.add(period + 1, 'month')
      agreement.bills.push(book.add(this.paidBefore(agreement, date.format('YYYY-MM-DD'))))
      agreement.revisits.push({
        id: `${agreement.id}${period + 1}`,
        createTime: date.format('YYYY-MM-DD 09:50'),
        ...{ userID, remark: '陈列完好，商品已补满', picture: period % 2 ? '' : PHOTO },
      })
    }
  }

  /** One period, in cash or from the salesman's vehicle. */
  private paidBefore(agreement: Agreement, date: string): Draft {
    const { staff, warehouses, goods } = this.company
    const { customerID, userID, cashMoney, assignWay, typeName: feeName } = agreement
    const handedIn = { billTakenBy: staff[0]!.id, moneyTakenBy: staff[0]!.id }
    const head: Draft = { billType: 'FHD', date, time: '09:40', customerID, userID, feeName }
    if (!assignWay)
      return { ...head, ...handedIn, payType: 'A', totalAmt: cashMoney, postings: [paid(CASH, -cashMoney)] }
    const first = agreement.lines[0]?.goods ?? goods.find(isBestseller)!
    const boxes = { salUnitQty: 5, midUnitQty: 0, invUnitQty: 0, totalAmt: money(5 * first.salUnitPrice) }
    const lines = assignWay === 1 ? agreement.lines : [{ goods: first, isLargess: 'Z', ...boxes }]
    const outWarehouseID = warehouses.find(({ salesmanID }) => salesmanID === userID)?.warehouseID
    return { ...head, ...handedIn, payType: 'B', lines: [...lines], outWarehouseID }
  }

  private tellOrder(order: Bill, at: number) {
    const { customerID, userID, lines, date, time } = order
    const begin = dayjs(date).subtract(1, 'month')
    const { headline } = STORIES[at % STORIES.length]!
    const boxes = sum(lines, ({ salUnitQty }) => salUnitQty)
    const agreement = this.add({
      ...termsOf({ headline, periods: 6, begin, at }),
      ...{ customerID: customerID!, userID, decision: 1, lines: [...lines], cashWay: 1, assignWay: 1 },
      ...{ toloMoney: money(6 * amountOf(lines)), cashCountSalQty: boxes },
      createTime: begin.format(`YYYY-MM-DD ${time}`),
    })
    for (const bill of [order, order.delivery])
      if (bill) Object.assign(bill, { payType: 'B', feeName: agreement.typeName })
    agreement.bills.push(order)
  }

  add(given: Omit<Agreement, 'id' | 'agreementNumber' | 'bills' | 'revisits' | 'copies' | 'checkTime'>) {
    const { createTime, decision } = given
    const id = String(91001 + this.all.length)
    const agreement: Agreement = {
      ...given,
      ...{ id, agreementNumber: `XY${createTime.slice(0, 10).replaceAll('-', '')}${id.slice(1)}` },
      checkTime: decision ? createTime : '',
      ...{ bills: [], revisits: [], copies: 0 },
    }
    this.all.push(agreement)
    return agreement
  }

  /** The latest first. */
  where(isWanted: (agreement: Agreement) => boolean) {
    void this.company.book
    return this.all
      .filter(isWanted)
      .sort((a, b) => b.createTime.localeCompare(a.createTime) || Number(b.id) - Number(a.id))
  }

  numbered(asked: unknown): Agreement | undefined {
    return this.where(({ agreementNumber }) => agreementNumber === asked)[0]
  }

  /** By its id or its number. */
  with(asked: unknown): Agreement {
    const found = this.numbered(asked) ?? this.where(({ id }) => id === String(asked))[0]
    if (!found) throw new Refusal('协议不存在')
    return found
  }

  /** The one whose period a bill has paid, by itself or for an order. */
  behind({ billNo }: Pick<Bill, 'billNo'>) {
    const isPaidBy = (bill: Bill) => [bill.billNo, bill.delivery?.billNo].includes(billNo)
    return this.where(({ bills }) => bills.some(isPaidBy))[0]
  }
}

const WAYS = { money: 0, fixed: 1, pool: 2, range: 3 } as const

function termsOf({
  headline,
  periods,
  begin,
  at,
}: {
  headline: string
  periods: number
  begin: dayjs.Dayjs
  at: number
}) {
  const types = feeTypesOf(6003)
  const { value: typeID, text: typeName } = types[at % types.length]!
  const day = (months: number) => begin.add(months, 'month').format('YYYY-MM-DD')
  return {
    ...{ headline, typeID, typeName, agreementDateSum: periods, cashPeriod: periods },
    ...{ startAgreementTime: day(0), endAgreementTime: day(periods), startCashTime: day(1) },
    ...{ display: '本品集中陈列，排面不少于四个', huiFangInterval: 15, remark: '' },
    huiFangIsMust: (at % 2) as 0 | 1,
    accessory: at % 3 ? '' : PHOTO,
    ...{ cashMoney: 0, cashCountSalQty: 0, cashCountMidQty: 0, cashCountInvQty: 0, templateName: '' },
    ...{ itemBrandIDList: [], brandIDList: [], itemTypeIDList: [] },
  }
}
