import { ask, post } from '@/common/request'

export type YesNo = 'Y' | 'N'

/** The switches and limits of the enterprise and of its signed-in user; each page reads the few it needs. */
export interface Power {
  /** Above 99, button rights and the cost-price right are asked from the server for each menu. */
  enterpriseVersion?: number
  isOpenOrderDelivery?: YesNo
  isOrderNew?: YesNo
  isMaterialManage?: YesNo
  /** Other than "N": who isn't the owner sees his own bills only. */
  isOnlyOneselfBill?: YesNo
  isOpenAIHelp?: YesNo
  isStrikePerOrder?: YesNo
  isNewCheckout?: YesNo
  /** "A": sales and returns of a composite bill are settled apart; "B": together. */
  isSynthesizePaymentType?: string
  /** Whether customers may pay online, and "D" when through the bank. */
  isPayModular?: YesNo
  payBank?: string
  allowCostPrice?: YesNo
  isShowItemPic?: YesNo
  /** "N": stock figures are not for this user. */
  isAllowShowVehicleInv?: YesNo
  /** "N": no reference price, "A": the defined one, else the last one. */
  diffReferencePrice?: string
  isAllowGiveaway?: YesNo
  isReturnAllowGiveaway?: YesNo
  isSalOrderAllowGiveaway?: YesNo
  isReturnReason?: YesNo
  isEnableProductDate?: YesNo
  /** Counts can be posted at once; saved ones go on on the newer pages; what becomes of uncounted goods. */
  isRecordInvCheck?: YesNo
  checkOptimize?: YesNo
  unCheckItem?: string
  /** Whether the prices of normal lines may be changed: sales (spelt so), orders, returns, returned orders. */
  isUpdatePirce?: YesNo
  isUpdateSalOrderPrice?: YesNo
  isUpdateReturnPrice?: YesNo
  isUpdateOrderReturnOrderPrice?: YesNo
  /** The same at the customer's door. */
  isUpdateDeliveryPrice?: YesNo
  isPrintPreview?: YesNo | 'A'
  /** A warehouse system receives the goods and sends them out. */
  isOpenWms?: YesNo
  /** What stands on receipts besides the bill. */
  isPrintBalance?: YesNo
  isPrintOfficialSeal?: YesNo
  officialSealUrl?: string
  /** A code that leads to where the goods come from; it needs all three numbers. */
  isTrace?: YesNo
  isPrintTraceQR?: YesNo
  enterpriseCode?: string
  qualityEnterpriseCode?: string
  traceCustomerNo?: string
  /** What editions without rights for each menu let their users do with saved bills. */
  isAllowRed?: YesNo
  isControlRoleMenuView?: YesNo
  isOrderInvalid?: YesNo
  /** Drivers take orders themselves. */
  isAllowOrderTaking?: YesNo
  isOpenPromotionSale?: YesNo
  /** Staff see only their own sales in the history and in the summary of goods. */
  isQueryOwnBillForZH?: YesNo
  /** How far from a shop its visitor may sign in, in metres; 0 or not "Y": anywhere. */
  offsetDistance?: number | string
  isAllowOffsetDistance?: YesNo
  /** Signing in takes a photo. */
  isPhotoSignIn?: YesNo
  isOpenVisitRating?: YesNo
  /** How customers pay at first ("C" from their advances, "D" on account), and the most that a user may let them off. */
  payMethod?: string
  maxDiscountAmt?: number | string
  /** Debts and advances of a bill can be moved between the financial brands, or stand on the general one. */
  brandArrear?: YesNo
  isArrearDefaultSynthesis?: YesNo
  isPrePayDefaultSynthesis?: YesNo
  /** The account beside the cash that is chosen at first. */
  isDefaultCollectionMethod?: string
  /** A list of the goods to unload can be printed; newer editions have a right for it. */
  isPrintList?: YesNo
  /** Transfers have their newer page, and show what they are worth. */
  isOpenNewInvMove?: YesNo
  isShowMoveTotalAmt?: YesNo
  /** The list of goods on the older page can be printed; newer editions have a right for it. */
  isPrint?: YesNo
  /** Whether drivers move goods from vehicle to vehicle; newer editions don't ask. */
  isAllowVehicleMove?: YesNo
  /** Goods need a standard price. */
  itemRetailPriceIsMust?: YesNo
  /** Units of goods may hold broken numbers of smaller ones. */
  isDoubleConversion?: YesNo
  /** Customers pay through the one that settles for them. */
  isSettlementCustomer?: YesNo
  isUpdateSettlementCustomer?: YesNo
  /** What may be changed of a customer: its place, its name, and whether it settles monthly. */
  isModifyLocation?: YesNo
  isModifyCustomerName?: YesNo
  isModifyMonthCheck?: YesNo
  /** Customers are visited like prospects, too. */
  isFireFeast?: YesNo
}

export const fetchPower = () => post<Power>('/erpnew/account/c/wkxgl31jfc/common/getUserEnterpriseAuth.html')

export interface VersionAnswer {
  isUpdate?: YesNo
  isWgt?: YesNo
  isForceUpdate?: YesNo
}

export const askForVersion = (version: string) =>
  ask<VersionAnswer>('/erpnew/account/c/wkxgl31jfc/customer/mobileUpdateByVersion.html', { version })
