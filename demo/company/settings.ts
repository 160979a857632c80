/** The switches and limits of the enterprise; with the user's own settings the client stores them as `power`. */
export const createSettings = () => ({
  enterpriseVersion: 100,
  isOpenOrderDelivery: 'N',
  isOrderNew: 'Y',
  isMaterialManage: 'N',
  isPayModular: 'N',
  diffReferencePrice: 'N',
  isAllowGiveaway: 'Y',
  isSalOrderAllowGiveaway: 'Y',
  isOrderReturnAllowGiveaway: 'Y',
  isOrderMeetAllowGiveaway: 'Y',
  isEnableProductDate: 'Y',
  isSynthesizePaymentType: 'B',
  isNewCheckout: 'Y',
  isStrikePerOrder: 'Y',
  /** Whether staff see the bills that they had no part in. */
  isOnlyOneselfBill: 'N',
  isOpenAIHelp: 'Y',
  /** How many metres from a shop its visitor may be when he signs in, and whether that matters. */
  offsetDistance: 500,
  isAllowOffsetDistance: 'Y',
  isPhotoSignIn: 'N',
  isOpenVisitRating: 'Y',
  isPrintOfficialSeal: 'Y',
})
