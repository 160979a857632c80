import type { Complaint } from '@/use/complaint'
import { cutAmount } from './bill/typedNumber'

/** 1: cargo that looks for a vehicle. 2: a vehicle that looks for cargo. */
export type FreightType = 1 | 2

export interface RoutePoint {
  typeName: string
  address: string
  latitude: number | null
  longitude: number | null
  /** Stands there until a place is chosen. */
  defaultText: string
}
type Place = Pick<RoutePoint, 'address' | 'latitude' | 'longitude'>

/** An order as it is written and published. Numbers that were typed are texts. */
export interface FreightOrder {
  locationList: RoutePoint[]
  /** The length of the route; 0 while nobody knows it. */
  expectedKilometers: number
  totalWeight: number | string
  totalVolume: number | string
  loadingStartTime: string | null
  unloadingStartTime: string | null
  contactsPerson: string
  contactsPhone: string
  vcode: null
  /** The code that confirms the number. */
  vCode?: string
  goodsPicture: string[]
  remark: string

  // Cargo
  goodsName?: string
  packagingMethod?: string[]
  bidPrice?: number | string

  // A vehicle
  vehicleModel?: string | null
  vehicleText?: string
}

const point = (typeName: string, defaultText: string): RoutePoint => ({
  typeName,
  latitude: null,
  longitude: null,
  address: '',
  defaultText,
})
const blankRoute = () => [point('始发地', '请选择装货地'), point('目的地', '请选择卸货地')]

export const blankOrder = (type: FreightType): FreightOrder => ({
  locationList: blankRoute(),
  expectedKilometers: 0,
  ...(type === 1
    ? { goodsName: '', packagingMethod: [], bidPrice: 0 }
    : { vehicleModel: null, vehicleText: '' }),
  totalWeight: 0,
  totalVolume: 0,
  loadingStartTime: null,
  unloadingStartTime: null,
  contactsPerson: '',
  contactsPhone: '',
  vcode: null,
  goodsPicture: [],
  remark: '',
})

/** With one more stop before the last point. */
export const withStop = (route: RoutePoint[]) => [
  ...route.slice(0, -1),
  point('途径地', '请选择途径地'),
  ...route.slice(-1),
]
export const withoutStop = (route: RoutePoint[], at: number) => route.filter((_, index) => index !== at)

export const withPlace = (route: RoutePoint[], at: number, { address, latitude, longitude }: Place) =>
  route.map((each, index) => (index === at ? { ...each, address, latitude, longitude } : each))

/** This place and the next one change; what the points are called stays. */
export const withSwap = (route: RoutePoint[], at: number) =>
  withPlace(withPlace(route, at, route[at + 1]!), at + 1, route[at]!)

export const hasBothEnds = (route: RoutePoint[]) => !!route[0]!.latitude && !!route.at(-1)!.latitude

/** A number as it goes out once its field has been left: two decimals at most, and never below 0. */
export const typedNumber = (typed: unknown) => {
  const text = cutAmount(String(typed ?? ''), 2).replace(/\.$/, '')
  return Number(text) > 0 ? text : '0'
}

/** What is missing in an order before it can be published. */
export function missingIn(order: FreightOrder, type: FreightType): Complaint<keyof FreightOrder> | undefined {
  const isCargo = type === 1
  const questions: [answer: unknown, ...Complaint<keyof FreightOrder>][] = [
    isCargo
      ? [order.goodsName, 'goodsName', '请填写货物名称']
      : [order.vehicleModel, 'vehicleModel', '请选择车型'],
    [order.loadingStartTime, 'loadingStartTime', '请选择装货时间'],
    [order.unloadingStartTime, 'unloadingStartTime', '请选择卸货时间'],
    [!isCargo || Number(order.bidPrice), 'bidPrice', '请正确填写出价金额'],
    [order.contactsPerson, 'contactsPerson', '请填写联系人'],
    [order.contactsPhone, 'contactsPhone', '请填写联系电话'],
  ]
  const missing = questions.find(([answer]) => !answer)
  return missing && [missing[1], missing[2]]
}
