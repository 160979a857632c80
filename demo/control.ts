import type { Company } from './company.ts'
import { kindOf } from './company/billKinds.ts'
import { advanced, CASH, owed, paid, type BillLine } from './company/book.ts'
import { isBestseller } from './company/goods.ts'
import { MATERIALS } from './company/materials.ts'
import { postBills } from './company/posting.ts'
import { owedMeets } from './company/visitOrders.ts'
import { Refusal, type Call } from './route.ts'
import type { Sessions } from './sessions.ts'

/** What goes wrong on a path, so that tests can see how the client takes it. */
export interface Fault {
  /** A part of the path is enough. */
  path: string
  /** How many calls meet it; 1 when left out. */
  times?: number
  /** Milliseconds before the work begins. */
  delay?: number
  /** The work is done, but the connection breaks before the answer. */
  isLost?: boolean
  /** The work is done, but the answer is an error page. */
  isBroken?: boolean
  /** Refused with this code; nothing is done. */
  code?: number | string
  message?: string
}

function untidily(_: string, value: unknown) {
  if (typeof value === 'number') return value ? String(value) : '0.00'
  return value === '' || (Array.isArray(value) && !value.length) ? null : value
}

/**
 * The tests' own road into the company: POST /demo/control with one of
 * - a Fault
 * - `{ mended: true }`: nothing goes wrong any more
 * - `{ isUntidy: true }`: from now on the answers say `null` in place of empty lists and texts, and numbers as texts
 * - `{ settings: { isUpdatePirce: 'N' } }`: any settings of the enterprise; the app reads them when a user signs in
 * - `{ savedBills: 'FX' }`: today's bills of a type, or with `true` the composite ones; the latest saved one last
 * - `{ advance: 100, customerName }`: the customer has paid so much in advance
 * - `{ collected: [0.1, 0.2], customerName }`: the salesman has taken these amounts from the customer, each on a bill; answers
 *   their numbers
 * - `{ debt: 100, customerName }`: the customer has bought for so much, and owes it; answers the bill's number. Below 0
 *   he has given something back, and the company owes it to him
 * - `{ placed: 12, materialName, customerName }`: the shop holds so many more of a display material
 * - `{ held: materialName, customerName }`: answers how many it holds
 * - `{ sold: 2, itemName, warehouseName }`: as many boxes were sold today from that vehicle
 * - `{ orders: 200, state: 'D', discount: 10 }`: as many orders in that state, each over 5 boxes of one goods, for the
 *   first customers in turn; visit-sale orders, or those of `billType`; answers their numbers. Owed goods are ordered
 *   by the box, for customers who have some to come. `{ boxes: 6, itemName, customerName }` tells more of them
 * - `{ loaded: billNos }`: the warehouse has put these visit-sale orders on their way
 * - `{ lastCode: phone }`: the last verification code sent there
 * - `{ endSession: accountName }`: the user's logins are forgotten ("B1615")
 * - `{ signInElsewhere: accountName }`: as if another phone signed in ("AUTH_INVALID_UUID")
 */
export class Control {
  private faults: { fault: Fault; left: number }[] = []
  private isUntidy = false

  constructor(
    private readonly company: Company,
    private readonly sessions: Sessions,
  ) {}

  faultOf(path: string): Fault | undefined {
    const found = this.faults.find(({ fault, left }) => left > 0 && path.includes(fault.path))
    if (found) found.left--
    return found?.fault
  }

  /** What an answer holds, as the client gets it. */
  written(data: unknown): unknown {
    return this.isUntidy ? JSON.parse(JSON.stringify(data ?? null, untidily)) : data
  }

  handle({ body }: Call): unknown {
    if (body.mended) this.faults = []
    else if (body.isUntidy) this.isUntidy = true
    else if (body.settings) Object.assign(this.company.settings, body.settings)
    else if (body.savedBills) return this.savedBills(body.savedBills)
    else if (body.advance) this.takeAdvance(body.customerName, Number(body.advance))
    else if (body.collected) return this.collect(body.customerName, body.collected)
    else if (body.debt) return this.sellOnCredit(body.customerName, Number(body.debt))
    else if (body.placed) this.place(body.customerName, body.materialName, Number(body.placed))
    else if (body.held)
      return this.company.materials.held(this.customerID(body.customerName), this.materialID(body.held))
    else if (body.sold) this.sellFrom(body)
    else if (body.orders) return this.writeOrders(body)
    else if (body.loaded) this.load(body.loaded)
    else if (body.lastCode) return this.sessions.lastCode(body.lastCode)
    else if (body.endSession) this.sessions.end(this.user(body.endSession))
    else if (body.signInElsewhere) this.sessions.signIn(this.user(body.signInElsewhere))
    else if (body.path) this.faults.push({ fault: body as Fault, left: Number(body.times ?? 1) })
    else throw new Refusal('不认识的测试指令')
    return undefined
  }

  private savedBills(type: unknown) {
    const { book, today } = this.company
    return book.between(today, today).filter(({ billType }) => billType === (type === true ? 'ZHD' : type))
  }

  private customerID(name: string) {
    const customer = this.company.customers.find(({ customerName }) => customerName === name)
    if (!customer) throw new Refusal(`没有客户 ${name}`)
    return customer.customerID
  }

  private sellOnCredit(name: string, amount: number) {
    const { book, staff, today } = this.company
    return book.add({
      billType: amount < 0 ? 'XST' : 'XSD',
      date: today,
      userID: staff[1]!.id,
      customerID: this.customerID(name),
      totalAmt: Math.abs(amount),
      postings: [owed(amount)],
    }).billNo
  }

  private materialID(name: string) {
    const material = MATERIALS.find(({ materialName }) => materialName === name)
    if (!material) throw new Refusal(`没有物料 ${name}`)
    return material.materialID
  }

  private place(shop: string, material: string, invQty: number) {
    const { book, staff, today, materials } = this.company
    const line = { materialID: this.materialID(material), invQty, invPrice: 0, totalAmt: 0 }
    const { billNo } = book.add({
      ...{ billType: 'WLTF', date: today, userID: staff[0]!.id, customerID: this.customerID(shop) },
      totalAmt: 0,
    })
    materials.facts.set(billNo, {
      lines: [{ ...line, barCode: '', remark: '', convertContent: '', cashItemList: [] }],
      ...{ materialAttribute: '', convertType: '', returnDepositType: '', payListStr: '' },
    })
  }

  private sellFrom({ sold: salUnitQty, warehouseName, itemName }: Call['body']) {
    const { warehouses, goods, customers, today } = this.company
    const { warehouseID, salesmanID } = warehouses.find((house) => house.warehouseName === warehouseName)!
    const item = goods.find((each) => each.itemName === itemName)!
    const totalAmt = salUnitQty * item.salUnitPrice
    const sale = { billType: 'XSD', date: today, userID: salesmanID, outWarehouseID: warehouseID } as const
    const line = { goods: item, isLargess: 'Z', salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt }
    postBills(this.company, [{ ...sale, customerID: customers[0]!.customerID, lines: [line] }])
  }

  private takeAdvance(name: string, amount: number) {
    const { book, staff, today } = this.company
    const customerID = this.customerID(name)
    book.add({
      billType: 'SKD',
      date: today,
      userID: staff[0]!.id,
      customerID,
      postings: [paid(CASH, amount), advanced(amount)],
    })
  }

  private collect(name: string, amounts: number[]) {
    const { book, staff, today } = this.company
    const customerID = this.customerID(name)
    return amounts.map((totalAmt) => {
      const postings = [paid(CASH, totalAmt), advanced(totalAmt)]
      const head = { date: today, userID: staff[1]!.id, customerID, totalAmt, postings }
      return book.add({ ...head, billType: 'SKD', payType: 'A' }).billNo
    })
  }

  private writeOrders({ orders, state: billStatus, discount = 0, billType = 'FX', ...told }: Call['body']) {
    const { goods, warehouses, staff, today, book } = this.company
    const { boxes: salUnitQty = 5, itemName, customerName } = told
    const customers = this.company.customers.filter(
      (each) => !customerName || each.customerName === customerName,
    )
    const item = goods.find((each) => (itemName ? each.itemName === itemName : isBestseller(each)))!
    const totalAmt = salUnitQty * item.salUnitPrice
    const line = { goods: item, isLargess: 'Z', salUnitQty, midUnitQty: 0, invUnitQty: 0, totalAmt }
    const isOwed = kindOf({ billType }).becomes === 'HHD'
    const wanted = customers.flatMap(({ customerID }) => {
      const ordered = isOwed ? this.owedBox(customerID) : { ...line }
      return ordered ? { customerID, lines: [ordered] } : []
    })
    const written = wanted.slice(0, Number(orders)).map(({ customerID, lines }) =>
      book.add({
        billType,
        billStatus,
        date: today,
        userID: staff[1]!.id,
        deliverUserID: billStatus === 'A' ? undefined : this.driver.id,
        customerID,
        outWarehouseID: warehouses[0]!.warehouseID,
        inWarehouseID: warehouses[0]!.warehouseID,
        lines,
        discountAmt: discount,
        totalAmt: lines[0]!.totalAmt - discount,
      }),
    )
    this.company.warehouseBills.found(written)
    return written.map(({ billNo }) => billNo)
  }

  private owedBox(customerID: string): BillLine | undefined {
    for (const { salOrderMeetID, items } of owedMeets(this.company, customerID))
      for (const { goods, isLargess, qty } of items)
        if (isLargess === 'Z' && qty >= goods.salUnitConversion) {
          const box = { salUnitQty: 1, midUnitQty: 0, invUnitQty: 0, totalAmt: goods.salUnitPrice }
          return { goods, isLargess, salOrderMeetID, ...box }
        }
    return undefined
  }

  private load(billNos: string[]) {
    const { book, warehouseBills, warehouses, staff } = this.company
    const outbound = billNos.map((billNo) => warehouseBills.of(book.billWith(billNo)!)!)
    warehouseBills.load(outbound, staff[0]!, {
      warehouseID: outbound[0]!.warehouseID!,
      vehicleID: warehouses.find(({ salesmanID }) => salesmanID === this.driver.id)!.warehouseID,
      deliverUserID: this.driver.id,
      assistantIDs: [],
    })
  }

  private get driver() {
    return this.company.staff.find(({ userTypeCode }) => userTypeCode === '003')!
  }

  private user(accountName: string) {
    const user = this.company.userBy('accountName', accountName)
    if (!user) throw new Refusal(`没有账号 ${accountName}`)
    return user
  }
}
