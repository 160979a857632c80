/*
 * Keeps a board of freight orders in memory, where cargo and vehicles share one record type and
 * are told apart by type. The constructor fills it with examples, drawn from fixed lists of
 * places, cargoes and shippers, some of them owned by the company's staff. publish checks a new
 * order and puts it in front; end looks one up through with and closes it. The functions for
 * distance and city work on coordinates alone and serve the board as well as callers outside.
 */
import dayjs from 'dayjs'
import type { Company } from '../company.ts'
import type { Random } from '../random.ts'
import { Refusal } from '../route.ts'
import type { Staff } from './people.ts'

/** 1: cargo that looks for a vehicle. 2: a vehicle that looks for cargo. */
type FreightType = 1 | 2

interface Point {
  typeName: string
  address: string
  latitude: number
  longitude: number
}

export interface FreightOrder {
  id: string
  type: FreightType
  /** 0 cancelled, 1 open, 2 completed. */
  orderState: 0 | 1 | 2
  /**
   * The id of a staff member or of an example shipper; end compares it with the user's.
   */
  ownerID: string
  city: string
  locationList: Point[]
  expectedKilometers: number
  goodsName: string
  packagingMethod: string[]
  /**
   * A value from VEHICLE_MODELS, such as "4", not its text.
   */
  vehicleModel: string
  bidPrice: number
  totalWeight: number
  totalVolume: number
  loadingStartTime: string
  unloadingStartTime: string
  contactsPerson: string
  contactsPhone: string
  remark: string
  goodsPicture: string[]
  imgArr: string[]
}

const MODELS = [
  '小型面包',
  '中型面包',
  '3.8米厢货',
  '4.2米厢货',
  '5.2米厢货',
  '6.8米高栏',
  '7.6米厢货',
  '9.6米厢货',
]
/**
 * Values follow from the position, so "4" is 4.2米厢货. A model inserted before others would change
 * what the values in existing orders mean; new ones belong at the end.
 */
export const VEHICLE_MODELS = MODELS.map((text, at) => ({
  value: String(at + 1),
  text: `${text}车`,
  name: text,
}))
export const PACKAGINGS = ['纸箱', '托盘', '编织袋', '木箱', '散装'].map((text, at) => ({
  value: String(at + 1),
  text,
}))

/**
 * Longitude comes before latitude here and in cityAt, so take care when filling a Point.
 */
const PLACES: [city: string, address: string, longitude: number, latitude: number][] = [
  ['厦门', '厦门市湖里区高崎物流园', 118.1266, 24.5393],
  ['厦门', '厦门市集美区杏林湾路营运中心', 118.0521, 24.5912],
  ['厦门', '厦门市同安区工业集中区思明园', 118.1463, 24.7012],
  ['厦门', '厦门市海沧区东孚镇冷链仓', 117.9312, 24.5687],
  ['漳州', '漳州市龙文区小港北路批发市场', 117.7041, 24.5218],
  ['漳州', '漳州市龙海区角美镇工业园', 117.8954, 24.5306],
  ['泉州', '泉州市晋江市陆地港', 118.5746, 24.8198],
  ['泉州', '泉州市南安市水头镇石材城', 118.4137, 24.7069],
]
const CARGOES = ['瓶装啤酒', '纯净水', '休闲食品', '冷冻水产', '纸箱包装', '建材瓷砖']
const SHIPPERS = ['陈志明', '林丽华', '黄伟强', '吴美珍', '郑文龙', '蔡秀英']

const RADIUS = 6371
const radians = (degrees: number) => (degrees * Math.PI) / 180
/**
 * The haversine formula; the result is in the unit of RADIUS, kilometres.
 */
const kilometersBetween = (one: Point, other: Point) => {
  const [a, b] = [radians(one.latitude), radians(other.latitude)]
  const across = Math.sin((b - a) / 2) ** 2
  const along = Math.cos(a) * Math.cos(b) * Math.sin(radians(other.longitude - one.longitude) / 2) ** 2
  return 2 * RADIUS * Math.asin(Math.sqrt(across + along))
}
/** Roads are longer than the straight line. */
export function lengthOf(route: readonly Point[]): number {
  // A point without coordinates is skipped and its neighbours are joined directly. After slice(1)
  // the index lags by one, so known[at] is the point before. Fewer than two known points give 0.
  const known = route.filter(({ latitude, longitude }) => latitude && longitude)
  const straight = known.slice(1).reduce((sum, point, at) => sum + kilometersBetween(known[at]!, point), 0)
  // Adds 30 percent and keeps one decimal: 10 km give 130 / 10 = 13.
  return Math.round(straight * 13) / 10
}

/**
 * Picks the nearest entry of PLACES, so even a point far away gets one of these cities. On a tie
 * the earlier entry stays.
 */
export const cityAt = (longitude: number, latitude: number) =>
  PLACES.reduce((one, other) =>
    Math.hypot(other[2] - longitude, other[3] - latitude) < Math.hypot(one[2] - longitude, one[3] - latitude)
      ? other
      : one,
  )[0]

/** The board on which cargo and vehicles find each other, with what other companies of the region have on it. */
export class Freight {
  readonly orders: FreightOrder[]

  /**
   * The examples read company.today and company.staff at once, so both must be set before the
   * board is created.
   */
  constructor(
    private company: Company,
    random: Random,
  ) {
    this.orders = Array.from({ length: 60 }, (_, at) => this.example(random, at))
  }

  private example(random: Random, at: number): FreightOrder {
    const from = random.pick(PLACES)
    // Compares entries, not cities: a trip never ends where it starts, but both ends may lie in
    // one city.
    const to = random.pick(PLACES.filter((place) => place !== from))
    const locationList = [from, to].map(([, address, longitude, latitude], end) => ({
      typeName: end ? '目的地' : '始发地',
      address,
      latitude,
      longitude,
    }))
    const start = dayjs(this.company.today).add(random.int(1, 12), 'day').hour(random.int(6, 18))
    const type = at % 2 ? 1 : 2
    const who = random.int(0, SHIPPERS.length - 1)
    // Derived from who alone, so a shipper drawn twice keeps the same id, name and phone.
    const shipper = { id: `shipper${who}`, userName: SHIPPERS[who]!, phone: `1390592${1000 + who}` }
    const owner = this.ownerOf(at) ?? shipper
    return {
      id: String(at + 1),
      type,
      orderState: at < 48 ? 1 : at % 4 < 2 ? 2 : 0,
      ownerID: owner.id,
      city: from[0],
      locationList,
      expectedKilometers: lengthOf(locationList),
      goodsName: type === 1 ? random.pick(CARGOES) : '',
      packagingMethod: [],
      vehicleModel: type === 2 ? random.pick(VEHICLE_MODELS).value : '',
      bidPrice: type === 1 ? random.int(3, 24) * 50 : 0,
      totalWeight: random.int(1, 12),
      totalVolume: random.int(4, 40),
      loadingStartTime: start.format('YYYY-MM-DD HH:00'),
      unloadingStartTime: start.add(6, 'hour').format('YYYY-MM-DD HH:00'),
      contactsPerson: owner.userName,
      contactsPhone: owner.phone,
      remark: random.chance(0.2) ? '需要尾板' : '',
      goodsPicture: [],
      imgArr: [],
    }
  }

  /** The last ones are the company's own: one open order, a cancelled and a completed one for each of these. */
  private ownerOf(at: number): Staff | undefined {
    // 44 to 47 map to the four names in turn, and from 48 on three orders in a row share one: 48
    // to 50 the first, 57 to 59 the last. Below 44 the index is negative and finds no name, so
    // example falls back to a shipper.
    const name = ['boss', 'sales', 'driver', 'linsy'][at < 48 ? at - 44 : Math.floor((at - 48) / 3)]
    return this.company.staff.find(({ accountName }) => accountName === name)
  }

  with(type: FreightType, id: unknown): FreightOrder {
    // The type must match too: the id of a cargo order isn't found among vehicles.
    const order = this.orders.find((each) => each.type === type && each.id === String(id))
    if (!order) throw new Refusal('该单据已不存在')
    return order
  }

  publish(type: FreightType, user: Staff, body: Record<string, any>) {
    const [start, end] = [body.locationList?.[0], body.locationList?.at(-1)]
    if (!start?.latitude || !end?.latitude) throw new Refusal('请选择始发地和目的地')
    if (type === 1 ? !body.goodsName : !body.vehicleModel)
      throw new Refusal(type === 1 ? '请填写货物信息' : '请填写车辆信息')
    if (!body.loadingStartTime || !body.unloadingStartTime) throw new Refusal('请选择装卸货时间')
    // The body is spread first so that the fields after it win; otherwise a request could set its
    // own owner or state. The id is fresh as long as orders are never removed: after the 60
    // examples comes "61". Amounts that aren't numbers become 0.
    this.orders.unshift({
      ...(body as FreightOrder),
      id: String(this.orders.length + 1),
      type,
      orderState: 1,
      ownerID: user.id,
      city: cityAt(start.longitude, start.latitude),
      goodsName: body.goodsName ?? '',
      vehicleModel: body.vehicleModel ?? '',
      bidPrice: Number(body.bidPrice) || 0,
      totalWeight: Number(body.totalWeight) || 0,
      totalVolume: Number(body.totalVolume) || 0,
      imgArr: [],
    })
  }

  /** Only who has published it can end it, and only once. */
  end(type: FreightType, user: Staff, id: unknown, orderState: 0 | 2, imgArr: string[] = []) {
    const order = this.with(type, id)
    if (order.ownerID !== user.id) throw new Refusal('只能操作自己发布的单据')
    // 0 and 2 are final: nothing in this class opens an order again.
    if (order.orderState !== 1) throw new Refusal('该单据已取消或已完成')
    Object.assign(order, { orderState, imgArr })
  }
}
