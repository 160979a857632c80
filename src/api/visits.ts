import { ask } from '@/common/request'
import type { Point } from '@/platform/location'
import { askString, busy, ERP } from './calls'
import type { YesNo } from './enterprise'

const VISITS = '/Account/signMobile/'
const form = { formEncoded: true }

/** A point as the server counts the places of shops. */
export interface VisitPoint {
  singeLongitude?: number | string
  singeLatitude?: number | string
}

export interface OpenVisit extends VisitPoint {
  /** The number under which the bills of the visit are filed. */
  billNo: string
  customerID: string
  customerName: string
  userID: string
}

/** The visit that the user has begun and not ended. */
export async function findOpenVisit(
  options: { showLoading?: boolean } = busy,
): Promise<OpenVisit | undefined> {
  const visit = await ask<OpenVisit | []>(`${VISITS}selectSignOutCustomer.html`, {}, { ...form, ...options })
  return Array.isArray(visit) || !visit.billNo ? undefined : visit
}

export interface VisitBegun extends VisitPoint {
  vehicleNo: string
  userID: string
}

export interface SigningIn extends VisitPoint {
  id: string
  customerID: string
  customerName: string
  /** In metres. */
  offsetDistance?: number
  /** The address of the photo that some enterprises want. */
  image?: string
}

export const signIn = (visit: SigningIn) => ask<VisitBegun>(`${VISITS}signSubmitMobile.html`, visit, form)

export const signOut = (billNo: string) => ask(`${VISITS}signOutMobile.html`, { billNo }, form)

/** A shop as its visitor sees it. */
export interface VisitedShop {
  id: string
  customerName: string
  boss?: string
  phoneNumber?: string
  entryDate?: string
  labelArr?: string[] | null
  address?: string
  latitude?: number | string
  longitude?: number | string
  lastVisit?: string
  arrearAmt?: number | string
  prePayAmt?: number | string
  /** Orders on their way, sales of the last 60 days, orders at meetings, kinds of display materials. */
  orderCount?: number | string
  salCount?: number | string
  orderMeetCount?: number | string
  materialCount?: number | string
  /** Below 0 it has never been rated. */
  lastVisitRatingScore?: number | string
  lastVisitRatingID?: string
  /** Whether the user is signed in here, and whether somebody was today. */
  isSigned?: YesNo
  isTodayVisited?: YesNo
  enterpriseName?: string
  enterpriseCode?: string
  /** Who gets its bills in the chat app, since when, and who invited him; empty while nobody does. */
  openID?: string
  openDate?: string
  inviterName?: string
}

export const fetchVisitedShop = (query: { id: string }, showLoading: boolean) =>
  ask<VisitedShop>(`${ERP}mobile/selectCustomerDetailByID.html`, query, { showLoading })

/** The address of a point on Chinese maps. */
export const findAddress = ({ lng, lat }: Point) =>
  askString(`${ERP}common/getAddressByCoordinate.html`, {
    coordinateType: 2,
    longitude: lng,
    latitude: lat,
  })

/** The same point as the server counts the places of shops. */
export const toShopPoint = ({ lng, lat }: Point) =>
  ask<{ longitude: number | string; latitude: number | string }>(`${ERP}common/convertCoordinate.html`, {
    convertType: 2,
    latitude: lat,
    longitude: lng,
  })

export interface TaskRight {
  menuID: number | string
  isSelected?: YesNo
  parentMenuID?: number | string
}

/** What the user may do on a visit. */
export const listTaskRights = () => ask<TaskRight[]>('/erpnew/c/wkxgl31jfc/getVisitMenuAuth.html')

/** The picture of a code that opens the mall for one customer. */
export const createMallCode = (query: {
  customerId: string
  userId?: string
  userName?: string
  enterpriseCode?: string
}) =>
  askString(
    '/mall-app-single/appSingle/createAppletQRCodeForAPP',
    { ...query, pageUrl: 'pages/product-list/index' },
    busy,
  )
