import { ask } from '@/common/request'
import { askString, busy } from './calls'
import type { YesNo } from './enterprise'

const CRM = '/mall-crm/crm/myCustomer/'

/** A company to which the user has recommended the service. */
export interface ReferredCompany {
  enterpriseName?: string
  /** Whether it has signed a contract; its fields then tell more. */
  sign?: YesNo
  fzrName?: string
  fzrPhone?: string
  referrerName?: string
  referrerPhone?: string
  signDateFormat?: string
  numberOfPort?: number
  lastTime?: string
  overTime?: string
  collectionDate?: string
  remark?: string
}

export const listReferredCompanies = (query: { signStatus: 0 | 1; page: number; size: number }) =>
  ask<{ list?: ReferredCompany[] | null }>(`${CRM}sso/intentionList`, query, {
    formEncoded: true,
    showLoading: true,
  }).then(({ list }) => list ?? [])

/** The ground of a poster, and where the QR code goes on it, in pixels of the poster. */
export interface PosterGround {
  url: string
  x: number | string
  y: number | string
  w: number | string
  h: number | string
}

export const listPosterGrounds = () => ask<PosterGround[]>(`${CRM}picListOss`, {}, busy)

/** The user's QR code: an address or picture data; empty when there is none. */
export const findQrCode = () => askString(`${CRM}sso/getQRCode`)

export const findPromoter = () => ask<{ fzrName?: string }>(`${CRM}sso/promoterInfo`, {}, busy)

/** Picture data of an address, for a canvas, which lets go of nothing that came from another host. */
export const toPictureData = (imgUrl: string) =>
  askString('/mall-app/app/imageToBase64', { imgUrl }, { formEncoded: true })
