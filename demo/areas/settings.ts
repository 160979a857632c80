import { anyone, BUSINESS, signedIn, type Area } from '../route.ts'

const seesCosts = (userTypeCode: string) => (userTypeCode === '001' || userTypeCode === '006' ? 'Y' : 'N')

export const settings: Area = {
  [`${BUSINESS}common/getUserEnterpriseAuth.html`]: signedIn(({ company, user }) => ({
    ...company.settings,
    ...user.mobileSettings,
    allowCostPrice: seesCosts(user.userTypeCode),
  })),
  [`${BUSINESS}common/getUserAllowCostPrice.html`]: signedIn(({ user }) => ({
    allowCostPrice: seesCosts(user.userTypeCode),
  })),

  [`${BUSINESS}mobile/sysUserSetting/selectMobileSetting`]: signedIn(({ user }) => user.mobileSettings),
  [`${BUSINESS}mobile/sysUserSetting/updateMobileSetting`]: signedIn(({ user, body }) => {
    const { isShowItemPic, isPrintPreview } = { ...user.mobileSettings, ...body }
    user.mobileSettings = { isShowItemPic, isPrintPreview }
  }),

  [`${BUSINESS}customer/mobileUpdateByVersion.html`]: anyone(() => ({
    isUpdate: 'N',
    isWgt: 'N',
    isForceUpdate: 'N',
  })),
}
