import { ask } from '@/common/request'
import type { Choice } from '@/domain/choice'
import type { FreightOrder, FreightType, RoutePoint } from '@/domain/freight'
import type { Paging } from '@/domain/paging'
import { askString, busy, ERP, firstPageBusy } from './calls'

/** How the paths call the two kinds. */
const NAMES = { 1: 'ShippingOrder', 2: 'VehicleOrder' }

/** An order in a list. */
export interface FreightRow {
  id: string | number
  type: number | string
  /** 0 cancelled, 1 open, 2 completed. */
  orderState: number | string
  loadingStartTime: string
  bidPrice?: number
  goodsName?: string
  vehicleModelDesc?: string
  totalWeight?: number
  totalVolume?: number
  origin: string
  destination: string
  contactsPhone?: string
  contactsPerson?: string
}

export interface FreightQuery {
  cityName: string
  keyWords: string
  vehicleModel?: Choice['value'][] | null
  /** From this day on, and up to that one. */
  loadingStartTime: string | null
  loadingEndTime: string | null
  /** "Y": only what others offer. */
  isMate?: 'Y'
}

const list = async (name: string, query: FreightQuery, paging: Paging) => {
  const { page: current, size } = paging
  const path = `${ERP}select${name}List`
  const answer = ask<{ records?: FreightRow[] }>(path, { current, size, ...query }, firstPageBusy(paging))
  return (await answer).records ?? []
}
/** The open orders of one kind. */
export const listFreightOffers = (type: FreightType, query: FreightQuery, paging: Paging) =>
  list(NAMES[type], query, paging)
/** What the user's own side has published, of both kinds. */
export const listPublished = (query: FreightQuery, paging: Paging) => list('PublishOrder', query, paging)

export const publishOrder = (type: FreightType, order: FreightOrder) =>
  ask(`${ERP}release${NAMES[type]}`, order, busy)

export interface FreightDetail extends Omit<FreightRow, 'origin' | 'destination'> {
  locationList: RoutePoint[]
  unloadingStartTime: string
  remark: string
  goodsPicture: string[]
  /** Taken when it was completed. */
  imgArr?: string[] | null
  /** "Y": the user has published it himself. */
  isMe: string
}

export async function readOrder(type: FreightType, id: string): Promise<FreightDetail> {
  const { goodsPicture, ...order } = await ask<
    Omit<FreightDetail, 'goodsPicture'> & { goodsPicture: string }
  >(`${ERP}get${NAMES[type]}Detail`, { id }, busy)
  return { ...order, goodsPicture: goodsPicture ? JSON.parse(goodsPicture) : [] }
}
export const cancelOrder = (type: FreightType, id: string) => ask(`${ERP}cancel${NAMES[type]}`, { id }, busy)
export const completeOrder = (type: FreightType, id: string, imgArr: string[]) =>
  ask(`${ERP}complete${NAMES[type]}`, { id, imgArr }, busy)

export const VEHICLE_MODELS = `${ERP}selectVehicleModelList`
export interface VehicleModel extends Choice {
  value: string
  /** Shorter than its text. */
  name: string
}
export const listVehicleModels = () => ask<VehicleModel[]>(VEHICLE_MODELS, {}, busy)
export const listPackagingMethods = () =>
  ask<(Choice & { value: string })[]>(`${ERP}selectPackagingMethodList`, {}, busy)

/** The city at a point: 1 for the board, 2 where the user asks for it in the list of cities. */
export const findCity = ({ lng, lat }: { lng: number; lat: number }, coordinateType: 1 | 2) =>
  askString(`${ERP}getAddressByCoordinate`, { coordinateType, longitude: lng, latitude: lat })

/** The length of a route in kilometres. */
export const measureRoute = (locationList: RoutePoint[]) =>
  ask<number>(`${ERP}getDistanceByCoordinate`, { locationList })

export const sendContactCode = (contactsPhone: string) =>
  ask(`${ERP}getVerificationCodeByOrderDelivery`, { contactsPhone })
export const checkContactCode = (contactsPhone: string, verificationCode?: string) =>
  ask(`${ERP}verificationPhoneCodeByOrderDelivery`, { contactsPhone, verificationCode })
