/** The switches and limits of the enterprise; with the user's own settings the client stores them as `power`. */
export const createSettings = () => ({
  enterpriseVersion: 100,
  isOpenOrderDelivery: 'N',
  isOrderNew: 'Y',
  isMaterialManage: 'N',
  isPayModular: 'N',
  diffReferencePrice: 'N',
  isAllowGiveaway: 'Y',
  isEnableProductDate: 'Y',
  isSynthesizePaymentType: 'B',
  isNewCheckout: 'Y',
  isStrikePerOrder: 'Y',
  isOpenAIHelp: 'Y',
})
