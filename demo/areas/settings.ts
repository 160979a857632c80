/*
 * Tells the app what a user may see and keeps the user's own display settings. powerOf layers the
 * user's settings, the rights derived from the user type and the company's settings in that order,
 * so on a shared name the company's value wins.
 */
import { anyone, BUSINESS, signedIn, type Area, type UserCall } from '../route.ts'

export const seesCosts = (userTypeCode: string) =>
  userTypeCode === '001' || userTypeCode === '006' ? 'Y' : 'N'

/** Drivers and the office look for cargo and for vehicles. */
const sharesVehicles = (userTypeCode: string) => (['003', '006'].includes(userTypeCode) ? 'Y' : 'N')

/** What the enterprise sets goes for all its users. */
const powerOf = ({ company, user, origin }: UserCall) => ({
  ...user.mobileSettings,
  allowCostPrice: seesCosts(user.userTypeCode),
  isOpenOrderDelivery: sharesVehicles(user.userTypeCode),
  officialSealUrl: `${origin}${company.files.named('seal')[0]}`,
  ...company.settings,
})

/**
 * The cost price route reads its flag from powerOf as well, so a company setting affects both
 * answers alike.
 */
export default {
  [`${BUSINESS}common/getUserEnterpriseAuth.html`]: signedIn(powerOf),
  [`${BUSINESS}common/getUserAllowCostPrice.html`]: signedIn((call) => ({
    allowCostPrice: powerOf(call).allowCostPrice,
  })),

  [`${BUSINESS}mobile/sysUserSetting/selectMobileSetting`]: signedIn(({ user }) => user.mobileSettings),
  [`${BUSINESS}mobile/sysUserSetting/updateMobileSetting`]: signedIn(({ user, body }) => {
    // Fields not sent keep their stored value, and other fields in the body are dropped.
    const { isShowItemPic, isPrintPreview } = { ...user.mobileSettings, ...body }
    user.mobileSettings = { isShowItemPic, isPrintPreview }
  }),

  [`${BUSINESS}customer/mobileUpdateByVersion.html`]: anyone(() => ({
    isUpdate: 'N',
    isWgt: 'N',
    isForceUpdate: 'N',
  })),
} satisfies Area
