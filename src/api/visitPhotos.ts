import { ask } from '@/common/request'
import { busy, ERP } from './calls'
import type { YesNo } from './enterprise'

/** What photos of a shop's display can show. */
export interface PhotoKind {
  id: number | string
  picType: string
  /** Without such a photo the others can't be sent. */
  isRequired?: YesNo
  enterpriseCode?: string
}

export const listPhotoKinds = () =>
  ask<PhotoKind[]>(`${ERP}mobile/enterSearch/selectStorestatusPicTypeList.html`, {}, busy)

export interface DisplayPhoto {
  picType: string
  picURL: string
}

export const sendDisplayPhotos = ({
  photos,
  ...shop
}: {
  photos: DisplayPhoto[]
  remark: string
  customerID?: string
  customerName?: string
  /** The open visit, if the photos are taken on one. */
  shopSalesBillNo?: string
}) =>
  ask(
    '/Account/storeStatusMobile/addStoreStatusPic.html',
    { ...shop, picStr: JSON.stringify(photos) },
    { formEncoded: true },
  )
