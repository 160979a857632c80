/*
 * Sends the app the kinds of photo a shop visit can have and takes in the photos uploaded for it.
 * One table serves both, so the kinds marked as required are the ones an upload is checked
 * against.
 */
import { BUSINESS, fromJson, Refusal, signedIn, type Area, type UserCall } from '../route.ts'

const KINDS = [
  { id: 1, picType: '门头', isRequired: 'Y' },
  { id: 2, picType: '主货架', isRequired: 'Y' },
  { id: 3, picType: '堆头', isRequired: 'N' },
  { id: 4, picType: '冰柜', isRequired: 'N' },
  { id: 5, picType: '竞品陈列', isRequired: 'N' },
]

function addPhotos({ company, user, body }: UserCall) {
  const photos = fromJson<{ picType: string; picURL: string }[]>(body.picStr)
  // With several required kinds missing, the first in table order is named, and nothing is stored.
  const missing = KINDS.find(
    ({ picType, isRequired }) => isRequired === 'Y' && !photos.some((photo) => photo.picType === picType),
  )
  if (missing) throw new Refusal(`请上传${missing.picType}照片`)
  const { customerID } = company.customerWith(body.customerID)
  // Without a visit there is no record to keep them with.
  if (!body.shopSalesBillNo) return
  const visit = company.openVisits.at(user, body.shopSalesBillNo, customerID)
  // Adds to earlier uploads; only the URLs are kept, not the kinds.
  visit.photos = [...visit.photos, ...photos.map(({ picURL }) => picURL)]
}

export default {
  [`${BUSINESS}mobile/enterSearch/selectStorestatusPicTypeList.html`]: signedIn(({ company }) =>
    KINDS.map((kind) => ({ ...kind, enterpriseCode: company.enterpriseCode })),
  ),
  '/Account/storeStatusMobile/addStoreStatusPic.html': signedIn(addPhotos),
} satisfies Area
