import dayjs from 'dayjs'
import { filesOf } from './company/added.ts'
import { Book } from './company/book.ts'
import { categoriesOf } from './company/categories.ts'
import { createAreas, createCustomers } from './company/customers.ts'
import { Files } from './company/files.ts'
import { createGoods } from './company/goods.ts'
import { History } from './company/history.ts'
import { Lots } from './company/lots.ts'
import { createOrderMeets } from './company/orderMeets.ts'
import { createStaff, type Staff } from './company/people.ts'
import { createPlans } from './company/plans.ts'
import { createSettings } from './company/settings.ts'
import { createStock, createWarehouses } from './company/warehouses.ts'
import { Random } from './random.ts'

const SUPPLIERS =
  '闽南饮料有限公司 山泉里水业厦门办事处 泉州乐脆食品有限公司 漳州老街坊食品厂 福建牧云乳业销售有限公司 洁云朵日化华东分公司'

/** The made-up trading company: the same at every start, and it keeps what is saved while it runs. */
export class Company {
  readonly enterpriseCode = 'LH0001'
  readonly enterpriseName = '厦门鹭岛食品饮料配送有限公司'
  readonly mallEnterpriseCode = 'M0001'
  settings = createSettings()
  readonly staff
  readonly goods = createGoods(new Random(1), 5000)
  readonly categories = categoriesOf(this.goods)
  readonly areas = createAreas()
  readonly customers
  readonly warehouses
  readonly stock
  readonly lots
  readonly plans = createPlans(this.goods, this.today)
  /** What customers ordered at meetings and have not got yet. */
  readonly orderMeets
  readonly suppliers = SUPPLIERS.split(' ').map((supplierName, index) => ({
    supplierID: String(601 + index),
    supplierName,
  }))
  readonly files = new Files()
  readonly feedback: object[] = []
  private readonly pages = new Book()
  private readonly history

  constructor(password: string) {
    this.staff = createStaff(password)
    const salesmen = this.staff.filter(({ userTypeCode }) => userTypeCode === '004').map(({ id }) => id)
    this.customers = createCustomers(new Random(2), this.areas, salesmen, 800, this.today)
    this.warehouses = createWarehouses(this.staff)
    this.stock = createStock(new Random(3), this.warehouses, this.goods)
    this.lots = new Lots(this.stock, this.today)
    this.orderMeets = createOrderMeets(new Random(4), this.customers, this.goods)
    this.history = new History(this, this.pages, `${dayjs().year() - 1}-01-01`)
  }

  /** The user with this account name or phone number; a cancelled account is nobody's. */
  userBy(field: 'accountName' | 'phone', value: unknown): Staff | undefined {
    return this.staff.find((person) => person.isEnabled === 'Y' && person[field] === value)
  }

  /** The brands with balances of their own; all others count together. */
  get financialBrands() {
    return filesOf(this).brands.filter(({ isUseThisBrand }) => isUseThisBrand === 'Y')
  }

  get today(): string {
    return dayjs().format('YYYY-MM-DD')
  }

  /** The bills up to today; written when they are first asked for, and carried on when a day has passed. */
  get book(): Book {
    this.history.tellUntil(dayjs())
    return this.pages
  }
}
