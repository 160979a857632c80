/*
 * Builds the records of a made-up trading company in memory and keeps them together, so that the
 * modules which are given the company can reach each other's data through it. Field initializers
 * run first; the constructor then fills the rest, with staff before customers and both before what
 * is built from them. Bills, stock and owed goods are private and come out through getters, which
 * see to it that the past has been told into the book. Lookups by id throw a refusal when nothing
 * fits.
 */
import { now } from './clock.ts'
import { Agreements } from './company/agreements.ts'
import { Book, GENERAL_BRAND } from './company/book.ts'
import { brandsOf, categoriesOf } from './company/categories.ts'
import { createCustomers, createDistricts, type Customer } from './company/customers.ts'
import { Files } from './company/files.ts'
import { Freight } from './company/freight.ts'
import { Departments } from './company/departments.ts'
import type { Goods } from './company/goods.ts'
import { customerTypesOf } from './company/groups.ts'
import { History } from './company/history.ts'
import { createLedger } from './company/ledger.ts'
import { recallLending } from './company/lending.ts'
import { Mall } from './company/mall.ts'
import { Materials } from './company/materials.ts'
import { recallStock } from './company/movements.ts'
import { createOrderMeets, recallOrders } from './company/orderMeets.ts'
import type { OnlineOrder } from './company/payment.ts'
import { createStaff, type Staff } from './company/people.ts'
import { createPlans } from './company/plans.ts'
import { Prospects } from './company/prospects.ts'
import { createGoods } from './company/range.ts'
import { ShopRoutes } from './company/routes.ts'
import { createSettings } from './company/settings.ts'
import { ShopStock } from './company/shopStock.ts'
import { Stock } from './company/stock.ts'
import { recallCounts } from './company/stocktaking.ts'
import { OpenVisits } from './company/visits.ts'
import { createSuppliers } from './company/suppliers.ts'
import { WarehouseBills } from './company/warehouseBills.ts'
import { createWarehouses } from './company/warehouses.ts'
import type { Choice } from './lists.ts'
import { Random } from './random.ts'
import { Refusal } from './route.ts'

/** All records of the made-up trading company: the same at every start, and changed by what users save. */
export class Company {
  readonly enterpriseCode = 'LH0001'
  readonly enterpriseName = '厦门鹭岛食品饮料配送有限公司'
  readonly mallEnterpriseCode = 'M0001'
  settings = createSettings()
  readonly staff
  readonly departments

  /**
   * Each generator gets a seed of its own, so more draws in one of them leave what the others make
   * unchanged.
   */
  readonly goods = createGoods(new Random(1), 5000)
  readonly categories = categoriesOf(this.goods)
  readonly brands = brandsOf(this.goods)
  readonly plans = createPlans(this.goods, this.today)
  readonly suppliers = createSuppliers()

  readonly districts = createDistricts()
  readonly customers
  readonly customerTypes
  readonly routes
  readonly prospects
  readonly ledger
  readonly warehouses
  /**
   * Receives the company while staff, customers and the other fields that the constructor fills
   * are still undefined, so those can't be read until construction is over.
   */
  readonly warehouseBills = new WarehouseBills(this)

  /** Fees that the owner doesn't count in his profit. */
  leftOut = new Set<string>()

  readonly openVisits = new OpenVisits(this)
  readonly onlineOrders = new Map<string, OnlineOrder>()
  readonly files = new Files()
  readonly shopStock
  readonly mall
  readonly materials = new Materials(this)
  readonly agreements = new Agreements(this)
  readonly freight
  /**
   * Private because it has to be read after the book was told; `stock` takes care of that.
   */
  private readonly shelves
  private readonly owedGoods
  private readonly pages = new Book()
  private readonly history

  constructor(password: string) {
    this.staff = createStaff(password)
    this.departments = new Departments(this.staff)
    // Customers are created with the ids of salesmen, so the staff must exist by now.
    const salesmen = this.staff.filter(({ userTypeCode }) => userTypeCode === '004').map(({ id }) => id)
    this.customers = createCustomers(new Random(2), this.districts, salesmen, 800, this.today)
    this.customerTypes = customerTypesOf(this.customers)
    this.routes = new ShopRoutes(this)
    this.prospects = new Prospects(this, new Random(5))
    this.ledger = createLedger(this.customers, this.staff)
    this.owedGoods = createOrderMeets(new Random(4), this.customers, this.goods)
    this.warehouses = createWarehouses(this.staff)
    // The settings go in as a function because that field can be replaced as a whole; an object
    // passed here would remain the old one.
    this.shelves = new Stock(new Random(3), this.warehouses, this.goods, this.today, () => this.settings)
    this.mall = new Mall(this)
    this.shopStock = new ShopStock(this)
    this.freight = new Freight(this, new Random(6))
    // Its past begins two years before the moment of construction. It shares the pages, shelves
    // and owed goods with this class, so these must be created first.
    this.history = new History(this, this.pages, this.shelves, this.owedGoods, now().subtract(2, 'year'))
  }

  /** The user with this account name or phone number; a cancelled account is nobody's. */
  userBy(field: 'accountName' | 'phone', value: unknown): Staff | undefined {
    return this.staff.find((person) => person.isEnabled === 'Y' && person[field] === value)
  }

  customerWith(id: unknown): Customer {
    // The id is turned into a string, so 12 and "12" find the same customer; undefined becomes
    // "undefined" and normally ends in the refusal.
    const customer = this.customers.find(({ customerID }) => customerID === String(id))
    if (!customer) throw new Refusal('该客户已不存在')
    return customer
  }

  goodsWith(id: unknown): Goods {
    const goods = this.goods.find(({ itemID }) => itemID === String(id))
    if (!goods) throw new Refusal('该商品已不存在')
    return goods
  }

  /** What customers have balances under: the one for most goods, and the brands that are counted alone. */
  get financialBrands(): Choice[] {
    // The general entry must stay first: `goodsInRange` takes the first one for goods whose brand
    // has no balance of its own.
    const alone = this.brands.filter(({ isUseThisBrand }) => isUseThisBrand === 'Y')
    return [{ value: GENERAL_BRAND, text: '综合品牌' }, ...alone]
  }

  get today(): string {
    // Read from the clock at each call, whereas plans, customers and stock were given the date of
    // construction.
    return now().format('YYYY-MM-DD')
  }

  /** The bills up to today; written when they are first asked for, and carried on when a day has passed. */
  get book(): Book {
    // The history is brought up to now before the other steps add to the same pages. The order
    // matters: the agreements, for example, search the book for orders of type "FOD" and so need
    // those written by then. These steps run at each reading, so they have to bear repetition;
    // `Agreements.recall` does so by returning at once the second time.
    this.history.tellUntil(now())
    recallLending(this, this.pages)
    this.warehouseBills.recall(this.pages)
    recallCounts(this, this.pages)
    this.materials.recall(this.pages)
    this.agreements.recall(this.pages)
    recallOrders(this, this.pages, this.owedGoods)
    recallStock(this, this.pages)
    return this.pages
  }

  /** What customers ordered at meetings and have not got yet, after all that the book tells. */
  get orderMeets() {
    // The book is read for its side effect alone, as `recallOrders` works on the owed goods. Once
    // `isTold` is true they are returned without another run.
    if (!this.warehouseBills.isTold) void this.book
    return this.owedGoods
  }

  /** What lies in the warehouses now, after all that the book tells. */
  get stock(): Stock {
    if (!this.warehouseBills.isTold) void this.book
    return this.shelves
  }
}
