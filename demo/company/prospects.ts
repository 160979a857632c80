/*
 * Invents twelve shops that are not customers yet, with earlier visits to most of them, and turns
 * such a shop into a customer on request. The constructor draws on the company's districts,
 * customer types, staff and customers, so those must be filled before it runs. Visits are tied to
 * a shop by its id alone. Confirming appends to the very customer list that the company holds, so
 * the new customer shows up there at once.
 */
import dayjs from 'dayjs'
import { now } from '../clock.ts'
import type { Company } from '../company.ts'
import type { Choice } from '../lists.ts'
import type { Random } from '../random.ts'
import { Refusal } from '../route.ts'
import { newCustomer } from './customers.ts'
import { helpCodeOf } from './suppliers.ts'

/** A shop that buys from others so far. */
export interface Prospect {
  id: string
  customerName: string
  helpCode: string
  classifyID: string
  /**
   * Confirming hands on this name, not classifyID, as the type of the customer.
   */
  classifyName: string
  domainID: string
  domainDesc: string
  /** "0" may become a customer, "1" has just become one. */
  customerStatus: string
  boss: string
  post: string
  phoneNumber: string
  address: string
  /**
   * Text here, but a number on a customer: the constructor converts one way and confirm the other.
   * It must stay readable as a number, or the new customer gets NaN for a position.
   */
  longitude: string
  latitude: string
  competitorBrand: string
  competitorUnit: string
  competitorPrice: string
  amountByMonth: string
  remark: string
  image: string
  /**
   * Starts as "N"; confirm sets it to "Y" and refuses a shop that has it already, so that none is
   * added to the customers twice.
   */
  isConfirmed: 'Y' | 'N'
  entryDate: string
}

interface SaleRow {
  itemName: string
  unitName: string
  billQty: string
  billPrice: string
}

/** What a salesman heard and saw at a shop about other suppliers. */
export interface ProspectVisit {
  /** Of the prospect or, later, of the customer. */
  shopID: string
  shopName: string
  userID: string
  /** yyyy-mm-dd hh:mm:ss */
  time: string
  contacts: string
  post: string
  contactsPhone: string
  /** How likely it is to buy; customers do already. */
  intention?: string
  isSample?: string
  sales: readonly SaleRow[]
  remark: string
  visitPlan: string
  /** Addresses. */
  photos: readonly string[]
}

/**
 * The value is the place in the list counted from 1: 很有意向 is "1", 暂无意向 is "4". Visits keep the
 * value, so a text put in between would change what the stored ones mean.
 */
export const INTENTIONS: readonly Choice[] = ['很有意向', '有意向', '考虑中', '暂无意向'].map((text, at) => ({
  value: String(at + 1),
  text,
}))

const NAMES =
  '海湾便利店 鹭江小吃 阿福食杂店 新百汇超市 大榕树烟酒行 渔港海鲜楼 学府文具店 金沙面包房 南普陀素食馆 沙坡尾咖啡 曾厝垵民宿 钟宝便利店'.split(
    ' ',
  )
const PEOPLE = '李志强 陈美凤 黄水生 林玉珍'.split(' ')
const PHOTOS = ['poster-1.svg', 'poster-2.svg'].map((name) => `/android/files/${name}`)

/** The shops that the company would like to sell to, and what is known of its competitors there. */
export class Prospects {
  readonly all: Prospect[]
  readonly visits: ProspectVisit[] = []
  /**
   * Filled before the constructor's body runs, which picks the competitors' brands from it.
   */
  readonly brands: string[] = ['农夫果园', '康师傅', '统一', '达利园', '盼盼', '银鹭', '雪津']
  readonly units: string[] = ['箱', '瓶', '罐', '包', '桶', '提', '件']

  constructor(
    private readonly company: Pick<
      Company,
      'customers' | 'customerTypes' | 'districts' | 'staff' | 'today' | 'customerWith'
    >,
    random: Random,
  ) {
    const { districts, customerTypes, staff, today } = company
    // Districts without a parent. Their ids begin the domainID of the shops inside them, which is
    // how a neighbour is found below. Each needs at least one customer, because address and
    // position are read from the one picked.
    const areas = districts.filter(({ parentId }) => !parentId)
    const salesmen = staff.filter(({ userTypeCode }) => userTypeCode === '004')
    const daysAgo = (days: number) => dayjs(today).subtract(days, 'day').format('YYYY-MM-DD')

    this.all = NAMES.map((customerName, at) => {
      const area = random.pick(areas)
      const type = random.pick(customerTypes)
      // Near a shop that is a customer already.
      const near = random.pick(company.customers.filter(({ domainID }) => domainID.startsWith(area.id)))
      return {
        id: String(7001 + at),
        customerName,
        helpCode: helpCodeOf(customerName),
        classifyID: type.value,
        classifyName: type.text,
        domainID: area.id,
        domainDesc: area.domainDesc,
        customerStatus: random.chance(0.3) ? '1' : '0',
        boss: random.pick(PEOPLE),
        post: random.chance(0.5) ? '老板' : '店长',
        phoneNumber: String(13900003001 + at),
        address: near.address,
        longitude: String(near.longitude),
        latitude: String(near.latitude),
        competitorBrand: random.pick(this.brands),
        competitorUnit: '箱',
        competitorPrice: String(random.int(28, 90)),
        amountByMonth: String(random.int(5, 60)),
        remark: '',
        image: '',
        isConfirmed: 'N',
        entryDate: daysAgo(random.int(10, 60)),
      }
    })
    // The first nine shops get visits, the last three none. Counting down writes the oldest first:
    // if 3 is drawn, they lie 6, 3 and 0 days back, and some minutes more. visitsTo relies on that
    // order, as it reverses the list without looking at the times.
    for (const { id, customerName, boss, post, phoneNumber } of this.all.slice(0, 9))
      for (let visit = random.int(1, 3); visit > 0; visit--)
        this.visits.push({
          shopID: id,
          shopName: customerName,
          userID: random.pick(salesmen).id,
          time: now()
            .subtract(visit * 3 - 3, 'day')
            .subtract(random.int(5, 90), 'minute')
            .format('YYYY-MM-DD HH:mm:ss'),
          contacts: boss,
          post,
          contactsPhone: phoneNumber,
          intention: random.pick(INTENTIONS).value,
          isSample: random.chance(0.4) ? 'Y' : 'N',
          sales: [],
          remark: '老板对价格比较敏感，目前由同行供货',
          visitPlan: '下周带样品和价目表再访',
          photos: Array.from({ length: random.pick([0, 1, 3, 5]) }, (_, at) => PHOTOS[at % 2]!),
        })
  }

  /**
   * Ids are compared as text, so 7003 and "7003" find the same shop. An unknown one ends in a
   * Refusal, so callers get a prospect and needn't check for undefined.
   */
  with(id: unknown): Prospect {
    const prospect = this.all.find((each) => each.id === String(id))
    if (!prospect) throw new Refusal('该意向客户已不存在')
    return prospect
  }

  /** The latest first. */
  visitsTo = (shopID: string) => this.visits.filter((visit) => visit.shopID === shopID).reverse()

  /** It becomes a customer of the salesman who says so, and can be sold to at once. */
  confirm(prospect: Prospect, salesmanID: string) {
    if (prospect.isConfirmed === 'Y') throw new Refusal('该意向客户已审核')
    const { customers, today } = this.company
    prospect.isConfirmed = 'Y'
    customers.push(
      newCustomer({
        customerID: String(Number(customers.at(-1)!.customerID) + 1),
        customerName: prospect.customerName,
        customerTypeName: prospect.classifyName,
        contacts: prospect.boss,
        contactNumber: prospect.phoneNumber,
        address: prospect.address,
        domainID: prospect.domainID,
        longitude: Number(prospect.longitude),
        latitude: Number(prospect.latitude),
        salesmanID,
        createDate: today,
      }),
    )
  }
}
