import type { Company } from '../company.ts'
import { Refusal } from '../route.ts'
import type { Staff } from './people.ts'

interface Stop {
  id: string
  customerID: string
}

/** A round of shops in the order in which they are visited, and whose round it is. */
export interface ShopRoute {
  id: string
  lineName: string
  stops: Stop[]
  userIDs: string[]
}

const SALESMAN = '004'
const isName = (name: unknown): name is string => typeof name === 'string' && !!name.trim()

/** The rounds of the salesmen: at first two in each district, one for each of them and some that nobody has yet. */
export class ShopRoutes {
  readonly all: ShopRoute[]
  private stopCount = 0

  constructor({ districts, customers, staff }: Pick<Company, 'districts' | 'customers' | 'staff'>) {
    const salesmen = staff.filter(({ userTypeCode }) => userTypeCode === SALESMAN)
    this.all = districts
      .filter(({ parentId }) => !parentId)
      .flatMap(({ id, domainDesc }) =>
        ['一', '二'].map((number, half) => ({
          id: `${id}${half + 1}`,
          lineName: `${domainDesc.replace('区', '')}${number}线`,
          stops: customers
            .filter(({ customerID, domainID }) => domainID.startsWith(id) && Number(customerID) % 2 === half)
            .map(({ customerID }) => this.stop(customerID)),
          userIDs: [],
        })),
      )
    salesmen.forEach(({ id }, at) => this.all[at]!.userIDs.push(id))
  }

  private stop = (customerID: string): Stop => ({ id: String(++this.stopCount), customerID })

  with(id: unknown): ShopRoute {
    const route = this.all.find((each) => each.id === String(id))
    if (!route) throw new Refusal('该线路已不存在')
    return route
  }

  /** Salesmen have their own, everybody else sees them all. */
  of = ({ id, userTypeCode }: Staff) =>
    userTypeCode === SALESMAN ? this.all.filter(({ userIDs }) => userIDs.includes(id)) : this.all

  private freeName(name: unknown, own?: ShopRoute): string {
    if (!isName(name)) throw new Refusal('请输入线路名')
    if (this.all.some((route) => route !== own && route.lineName === name)) throw new Refusal('线路名已存在')
    return name
  }

  add(name: unknown) {
    const id = String(Math.max(...this.all.map((route) => Number(route.id)), 0) + 1)
    this.all.unshift({ id, lineName: this.freeName(name), stops: [], userIDs: [] })
  }

  rename(route: ShopRoute, name: unknown) {
    route.lineName = this.freeName(name, route)
  }

  remove(route: ShopRoute) {
    if (route.userIDs.length) throw new Refusal('该线路已分配员工，不能删除')
    this.all.splice(this.all.indexOf(route), 1)
  }

  /** Who is on the route already keeps his place. */
  addStops(route: ShopRoute, customerIDs: readonly string[]) {
    for (const id of customerIDs)
      if (!route.stops.some(({ customerID }) => customerID === id)) route.stops.push(this.stop(id))
  }

  /** One stop takes the place of another; those between move up by one. */
  move({ stops }: ShopRoute, stopID: unknown, placeOf: unknown) {
    const [from, to] = [stopID, placeOf].map((id) => stops.findIndex((stop) => stop.id === String(id)))
    if (from! < 0 || to! < 0) throw new Refusal('线路已变更，请刷新后再试')
    stops.splice(to!, 0, ...stops.splice(from!, 1))
  }
}
