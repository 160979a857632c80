import type { UserCall } from '../route.ts'

/** The switches and limits of the enterprise; with the user's own settings the client stores them as `power`. */
export const createSettings = () => ({
  enterpriseVersion: 100,
  isOrderNew: 'Y',
  isMaterialManage: 'Y',
  isPayModular: 'N',
  diffReferencePrice: 'N',
  isAllowGiveaway: 'Y',
  isSalOrderAllowGiveaway: 'Y',
  isOrderReturnAllowGiveaway: 'Y',
  isOrderMeetAllowGiveaway: 'Y',
  isEnableProductDate: 'Y',
  payMethod: 'A',
  maxDiscountAmt: 0,
  brandArrear: 'Y',
  isArrearDefaultSynthesis: 'N',
  isPrePayDefaultSynthesis: 'N',
  isReturnReason: 'N',
  isSynthesizePaymentType: 'B',
  isNewCheckout: 'Y',
  /** In the evening the money of a sale comes from who wrote it ("A"), or from who delivered it. */
  checkOutPersonType: 'B',
  isStrikePerOrder: 'Y',
  /** Orders on their way to a shop are those of visits. */
  isOpenPromotionSale: 'N',
  /** Whether staff see the bills that they had no part in. */
  isOnlyOneselfBill: 'N',
  isOpenAIHelp: 'Y',
  /** How many metres from a shop its visitor may be when he signs in, and whether that matters. */
  offsetDistance: 500,
  isAllowOffsetDistance: 'Y',
  isPhotoSignIn: 'N',
  isOpenVisitRating: 'Y',
  isPrintOfficialSeal: 'Y',
  isOpenWms: 'N',
  isOpenNewInvMove: 'Y',
  /** Counts are posted from the phone, and drafts go on on the newer pages. */
  isRecordInvCheck: 'Y',
  checkOptimize: 'Y',
  /** Goods that nobody has counted: "B" they are gone, "C" nothing is said of them, else all are there. */
  unCheckItem: 'C',
  isShowMoveTotalAmt: 'Y',
  /** Whether staff see how much lies somewhere. */
  isAllowShowVehicleInv: 'Y',
  isSettlementCustomer: 'N',
  isUpdateSettlementCustomer: 'Y',
  /** What may be changed of a customer. */
  isModifyLocation: 'Y',
  isModifyCustomerName: 'Y',
  isModifyMonthCheck: 'Y',
  /** Customers are visited like prospects, too. */
  isFireFeast: 'N',
  /** What editions without rights for each menu let everybody do. */
  isAllowRed: 'Y',
  isAllowOrderTaking: 'Y',
  isPrint: 'Y',
  isPrintList: 'Y',
})

/** Whether a user finds only the bills that he had a part in. */
export const findsOwnBills = ({ company, user }: Pick<UserCall, 'company' | 'user'>) =>
  company.settings.isOnlyOneselfBill !== 'N' && user.userTypeCode !== '001'
