import dayjs from 'dayjs'
import type { Random } from '../random.ts'
import { helpCodeOf } from './suppliers.ts'

/** A district of the town or, with a parent, a part of one. */
export interface District {
  id: string
  domainDesc: string
  parentId: string
}

export interface Customer {
  customerID: string
  customerName: string
  customerTypeName: string
  /** The contact's name and telephone. */
  contacts: string
  contactNumber: string
  address: string
  domainID: string
  longitude: number
  latitude: number
  salesmanID: string
  createDate: string

  /** What only its file holds; both generations of the client's forms write it. */
  helpCode: string
  /** Its price plan. */
  itemcodePriceID: string
  customerCode: string
  /** Visited every so many days; the day of the month on which it pays. */
  numberVisit: string
  checkArrearDate: string
  isEnabled: string
  isConfirmed: string
  isSecondBatch: string
  isMonthCheck: string
  /** Who pays for it; nobody where it pays itself. */
  settlementCustomerId: string
  remark: string
  competitorUnit: string
  amountByMonth: string
  /** The addresses of its photos. */
  image: string
  licence: string
}

type Basic = 'customerID' | 'customerName' | 'customerTypeName' | 'contacts' | 'contactNumber'
type Placed = 'address' | 'domainID' | 'longitude' | 'latitude' | 'salesmanID' | 'createDate'

/** A customer of whom little is known yet. */
export const newCustomer = (known: Pick<Customer, Basic | Placed> & Partial<Customer>): Customer => ({
  helpCode: helpCodeOf(known.customerName),
  itemcodePriceID: PRICE_PLANS[0]!.fieldColumn,
  customerCode: '',
  numberVisit: '',
  checkArrearDate: '',
  isEnabled: 'Y',
  isConfirmed: 'Y',
  isSecondBatch: 'N',
  isMonthCheck: 'N',
  settlementCustomerId: '',
  remark: '',
  competitorUnit: '',
  amountByMonth: '',
  image: '',
  licence: '',
  ...known,
})

/** Whom the company deals with: neither void nor still to be approved. */
export const isActive = ({ isEnabled, isConfirmed }: Customer) => isEnabled === 'Y' && isConfirmed === 'Y'

/** By which prices a customer buys. */
export const PRICE_PLANS = ['批发价', '零售价', '商超价', '会员价'].map((fieldIsShow, at) => ({
  fieldColumn: `price${at + 1}`,
  fieldIsShow,
}))

/** Three shops of one owner: the first of them pays for all. */
const [PAYER, ...CHAIN] = ['300481', '300569', '300633']

/** Every eighth or so pays by the month. */
function isMonthly(customerID: string) {
  const number = Number(customerID) % 97
  return !!number && number % 8 === 0
}

/** What a shop may owe before it has to pay. */
export const CREDIT_LIMIT = 8000

const TOWN: [name: string, longitude: number, latitude: number, streets: string][] = [
  ['思明区', 118.11, 24.46, '中华街道 厦港街道 鹭江街道 莲前街道 筼筜街道'],
  ['湖里区', 118.13, 24.51, '湖里街道 殿前街道 禾山街道 江头街道 金山街道'],
  ['集美区', 118.09, 24.59, '集美街道 侨英街道 杏林街道 杏滨街道 灌口镇'],
  ['海沧区', 118.02, 24.49, '海沧街道 新阳街道 嵩屿街道 东孚街道'],
  ['同安区', 118.15, 24.73, '大同街道 祥平街道 新民街道 洪塘镇 莲花镇'],
  ['翔安区', 118.24, 24.62, '马巷街道 新店街道 内厝镇 新圩镇'],
]
const TYPES = [
  '便利店',
  '便利店',
  '食杂店',
  '食杂店',
  '超市',
  '烟酒行',
  '餐饮店',
  '生鲜超市',
  '学校小卖部',
  '批发部',
]
const SHOP_NAMES =
  '好邻居 鑫旺达 万家福 天天惠 阿明 阿珍 福源 顺兴 金源 聚友 乐购佳 惠民 百佳 兴隆 海边 老地方 大榕树 家家乐 永辉煌 便民 新世纪 小红楼 三兄弟 同心 旺角'.split(
    ' ',
  )
const ROADS = '中山路 文园路 湖滨南路 吕岭路 金尚路 银江路 杏东路 沧林路 银湖路 民安路 乐海路 环城东路'.split(
  ' ',
)
const SURNAMES = [...'陈林黄张吴李王郑蔡刘许叶苏洪庄谢曾杨']
const GIVEN = '志明 美玲 建华 秀英 阿水 丽娟 国栋 小红 文杰 淑芬 永福 雅婷 家伟 金莲 海生 玉兰'.split(' ')

export function createDistricts(): District[] {
  return TOWN.flatMap(([name, , , streets], district) => {
    const id = String(10 + district)
    const children = streets.split(' ').map((street, index) => ({
      id: `${id}${String(index + 1).padStart(2, '0')}`,
      domainDesc: street,
      parentId: id,
    }))
    return [{ id, domainDesc: name, parentId: '' }, ...children]
  })
}

export function createCustomers(
  random: Random,
  districts: readonly District[],
  salesmen: string[],
  count: number,
  today: string,
): Customer[] {
  const parts = districts.filter(({ parentId }) => parentId)
  return Array.from({ length: count }, (_, index) => {
    const part = random.pick(parts)
    const [district, longitude, latitude] = TOWN[Number(part.parentId) - 10]!
    const type = random.pick(TYPES)
    const road = random.pick(ROADS)
    const place = part.domainDesc.replace(/街道|镇/, '')
    const number = random.int(1, 399)
    const long = random.chance(0.04) ? `（${road}${number}号一楼，近${place}菜市场东门公交站）` : ''
    const name = `${place}${random.pick(SHOP_NAMES)}${type}`
    const customerID = String(300001 + index)
    return newCustomer({
      customerID,
      customerName: long
        ? `厦门市${district}${name}${long}`
        : random.chance(0.3)
          ? `${name}（${road}店）`
          : name,
      customerTypeName: type,
      contacts: random.pick(SURNAMES) + random.pick(GIVEN),
      contactNumber: String(13800001001 + index),
      address: `厦门市${district}${part.domainDesc}${road}${number}号`,
      domainID: part.id,
      longitude: Math.round((longitude + (random.next() - 0.5) * 0.06) * 1e6) / 1e6,
      latitude: Math.round((latitude + (random.next() - 0.5) * 0.05) * 1e6) / 1e6,
      salesmanID: salesmen[index % salesmen.length]!,
      createDate: dayjs(today).subtract(random.int(0, 1500), 'day').format('YYYY-MM-DD'),
      numberVisit: index % 3 ? '7' : '',
      itemcodePriceID: PRICE_PLANS[index % 7 ? 0 : 2]!.fieldColumn,
      customerCode: `KH${index + 1}`,
      isMonthCheck: isMonthly(customerID) ? 'Y' : 'N',
      settlementCustomerId: CHAIN.includes(customerID) ? PAYER : '',
      isEnabled: index % 97 === 50 ? 'N' : 'Y',
      isConfirmed: index % 89 === 40 ? 'N' : 'Y',
    })
  })
}
