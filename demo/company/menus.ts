import { hasMenuRights } from '../../src/domain/edition.ts'
import { Refusal, type UserCall } from '../route.ts'

/** Who sees a menu beside the owner, who sees them all: salesman, keeper, driver, office. */
const TYPES: Record<string, string> = { s: '004', k: '005', d: '003', o: '006' }

type Menu = [id: number, url: string, seenBy?: string]

// By group: files, operations, queries, reports, mall. Menus without a page are not here.
const GROUPS: Menu[][] = [
  [
    [6, '/pages/common/itemDetail?type=1', 'sko'],
    [7, '/pages/functions/customerProfile/customerList', 'so'],
    [8, '/pages/define/userList'],
    [9, '/pages/common/wareHouseDetail?type=3', 'k'],
    [10, '/pages/common/supplierListDetail?title=供应商列表&type=1', 'ko'],
    [11, '/pages/define/departmentDefine?title=部门列表&type=1'],
    [12, '/pages/functions/linePlan/linePlan', 's'],
    [44, '/pages/intention/intentionCustomerDetail', 's'],
    [55, '/pages/functions/lineAllot/lineAllot'],
    [56, '/pages/define/barcodeManagement', 'k'],
  ],
  [
    [24, '/pages/functions/signList', 's'],
    [63, '/pages/functions/entry/orderShopping', 's'],
    [13, '/pages/functions/signList?order=2', 's'],
    [84, '/pages/newEntry/promotion/promotionShopping?menuID=84', 'so'],
    [52, '/pages/functions/signList?order=6', 's'],
    [23, '/pages/functions/booking/orderFirst', 's'],
    [98, '/pages/newEntry/orderMeetBack/returnShopping', 's'],
    [14, '/pages/functions/collect/collectionBillList', 'sdo'],
    [49, '/pages/functions/advance/advanceDetail', 'so'],
    [64, '/pages/functions/collect/arrears', 'sdo'],
    [65, '/pages/functions/collect/advance', 'so'],
    [16, '/pages/functions/otherFees', 'sdo'],
    [34, '/pages/finance/paymentSettlement', 'sdo'],
    [18, '/pages/newEntry/allocate/allocateShopping', 'skd'],
    [20, '/pages/newEntry/allocate/allocateShopping?menuID=20', 'skd'],
    [21, '/pages/define/invMoveExamine', 'k'],
    [19, '/pages/functions/wareHouseListNew?menuID=19', 'sk'],
    [22, '/pages/newEntry/purchase/purchaseShopping', 'k'],
    [47, '/pages/newEntry/purchaseReturn/purchaseReturnShopping', 'k'],
    [50, '/pages/functions/delivery/deliveryList', 'd'],
    [91, '/pages/manage/orderReceipt?menuID=91', 'd'],
    [85, '/pages/manage/operate/outList?menuID=85', 'k'],
    [87, '/pages/manage/operate/inList?menuID=87', 'k'],
    [89, '/pages/manage/loadingList?menuID=89', 'kd'],
    [92, '/pages/manage/promotionExamine?menuID=92', 'o'],
    [38, '/pages/intention/intentionVisit', 's'],
    [59, '/pages/functions/inventoryReporting', 's'],
    [61, '/pages/functions/signList?order=12', 's'],
    [62, '/pages/functions/signList?order=13', 's'],
  ],
  [
    [29, '/pages/report/visitBillDetail?type=1&title=历史单据', 'skdo'],
    [30, '/pages/functions/orderManagement', 'so'],
    [33, '/pages/report/inventorySummary', 'sd'],
    [53, '/pages/functions/change/inventoryChange', 'k'],
    [86, '/pages/manage/operate/outBillList?menuID=86', 'k'],
    [88, '/pages/manage/operate/inBillList?menuID=88', 'k'],
    [90, '/pages/manage/loadingBillList?menuID=90', 'kd'],
    [48, '/pages/report/inventoryReport?type=1&title=盘点查询', 'k'],
    [32, '/pages/report/purchaseReport?type=1&title=采购管理', 'ko'],
    [66, '/pages/functions/surplus/surplusGoods', 's'],
    [96, '/pages/report/borrowReport', 'so'],
    [94, '/pages/web/korvivisit'],
  ],
  [
    [51, '/pages/report/salesReport?title=销售报表', 'so'],
    [36, '/pages/report/salesReport?title=商品销售汇总&type=2', 'so'],
    [95, '/pages/web/korviSaleReport', 's'],
    [37, '/pages/report/customerVisit?title=拜访分析', 's'],
    [41, '/pages/report/customerRecord', 'so'],
    [40, '/pages/report/invMoveReport?type=1&title=调拨报表', 'k'],
    [35, '/pages/report/inventorySummary?title=出入库汇总', 'k'],
    [60, '/pages/functions/businessProfit'],
  ],
  [
    [43, '/pages/mall/mallList', 's'],
    [46, '/pages/mall/orderList?mallType=2&type=-1'],
    [54, '/pages/web/korvi', 's'],
    [57, '/pages/web/korvimallsingle', 's'],
  ],
]

const isSeen = (seenBy: string, userTypeCode: string) =>
  userTypeCode === '001' || [...seenBy].some((letter) => TYPES[letter] === userTypeCode)

/** Whether one of these menus is his. */
export const seesMenu = (userTypeCode: string, menuIDs: readonly number[]) =>
  GROUPS.flat().some(([id, , seenBy = '']) => menuIDs.includes(id) && isSeen(seenBy, userTypeCode))

/** Companies with the older pages for the hand-in are known by this address. */
const OLDER_HAND_IN = '/pages/functions/paymentDetail'
/** Salesmen count and load their vehicles on the older pages. */
const OLDER_PAGES: Partial<Record<number, string>> = {
  18: '/pages/functions/allocation/allotWareHouse',
  19: '/pages/functions/inventory/chooseInventory',
  20: '/pages/functions/allocation/allotWareHouse',
}

/** So are those with the older file of customers. */
const OLDER_CUSTOMERS = '/pages/common/customerDetail?type=1'
/** Who keeps the goods has the newer file of them. */
const NEWER_GOODS = '/pages/functions/goodsProfile/goodsList'

interface Edition {
  isNewCheckout: string
  enterpriseVersion: number
}
function urlOf(
  menuID: number,
  url: string,
  userTypeCode: string,
  { isNewCheckout, enterpriseVersion }: Edition,
) {
  if (menuID === 6 && userTypeCode === '001') return NEWER_GOODS
  if (menuID === 7 && enterpriseVersion <= 99) return OLDER_CUSTOMERS
  if (menuID === 34 && isNewCheckout === 'N') return OLDER_HAND_IN
  return (userTypeCode === TYPES.s && OLDER_PAGES[menuID]) || url
}

export const menuRights = (userTypeCode: string, edition: Edition) =>
  GROUPS.flatMap((menus, group) =>
    menus.map(([menuID, menuURL, seenBy = '']) => ({
      menuID,
      menuURL: urlOf(menuID, menuURL, userTypeCode, edition),
      parentMenuID: String(group + 1),
      isSelected: isSeen(seenBy, userTypeCode) ? 'Y' : 'N',
    })),
  )

const NUMBERED = [
  '添加 编辑 复制 作废 红冲 提交审核 终止还货 接单 打印 终止 回访 保存 删除 卸货清单打印 车销打印',
  '添加片区 添加类别 添加品牌 添加多口味 调拨清单打印 综合开单打印 - 结账',
]
  .join(' ')
  .split(' ')
  .flatMap((buttonDesc, index) => (buttonDesc === '-' ? [] : [{ buttonID: String(index + 1), buttonDesc }]))
const STEPS_BACK = '撤销审核 撤销出库 撤销装车 撤销签收 同步WMS 撤销同步WMS'
  .split(' ')
  .map((buttonDesc, at) => ({ buttonID: String(39 + at), buttonDesc }))
const DELIVERING = '指定车辆 现金发货 挂账发货 发货 拒收 转单 撤销配送'
  .split(' ')
  .map((buttonDesc, at) => ({ buttonID: String(49 + at), buttonDesc }))
const BUTTONS = [
  ...NUMBERED,
  { buttonID: '24', buttonDesc: '启用' },
  { buttonID: '36', buttonDesc: '修改成本价' },
  { buttonID: '37', buttonDesc: '添加订货会' },
  ...STEPS_BACK,
  { buttonID: '45', buttonDesc: '重置密码' },
  { buttonID: '46', buttonDesc: '审核' },
  { buttonID: '47', buttonDesc: '追加备注' },
  { buttonID: '48', buttonDesc: '追加附件' },
  { buttonID: '56', buttonDesc: '修改' },
  ...DELIVERING,
]
/** Keepers and the office approve, and take it back. */
const APPROVERS = ['005', '006']
const APPROVING = ['46', ...STEPS_BACK.map(({ buttonID }) => buttonID)]
/** Deposits for display materials change hands in the shop, so salesmen approve these bills themselves. */
const AT_ONCE = [61, 62, 77, 78]

/** What a shop has in stock, counted from the work-bench or on a visit: who was wrong counts again. */
const STOCK_REPORTS = [59, 80]

/** What staff may not do: undo what is booked and, in the company's files, anything but add customers. */
const FILE_MENUS = GROUPS[0]!.map(([id]) => id)
function isDenied(userTypeCode: string, menuID: number, buttonID: string): boolean {
  if (userTypeCode === '001') return false
  const menu = GROUPS.flat().find(([id]) => id === menuID)
  if (menu && !isSeen(menu[2] ?? '', userTypeCode)) return true
  if (buttonID === '46' && userTypeCode === TYPES.s && AT_ONCE.includes(menuID)) return false
  if (buttonID === '13' && STOCK_REPORTS.includes(menuID)) return false
  if (APPROVING.includes(buttonID)) return !APPROVERS.includes(userTypeCode)
  // What they load or bring back is a draft until the keeper has seen it.
  if (menuID === 18 || menuID === 20) return buttonID === '6' && ['003', '004'].includes(userTypeCode)
  if (menuID === 7) return !['1', '2', '9'].includes(buttonID)
  if (menuID === 6 && userTypeCode === TYPES.k) return !['1', '2', '9', '17'].includes(buttonID)
  return FILE_MENUS.includes(menuID) ? buttonID !== '9' : ['4', '5', '13'].includes(buttonID)
}

export const buttonRights = (userTypeCode: string, menuID: number) =>
  BUTTONS.map((button) => ({
    ...button,
    isEnabled: isDenied(userTypeCode, menuID, button.buttonID) ? 'N' : 'Y',
  }))

type Actor = Pick<UserCall, 'company' | 'user'>

export function mayPress({ company, user: { userTypeCode } }: Actor, menuID: number, button: string) {
  // In older editions the pages of a file ask for their rights without saying which file it is.
  const isNamed = hasMenuRights(company.settings) || !FILE_MENUS.includes(menuID)
  const isOpen = isNamed || seesMenu(userTypeCode, [menuID])
  const rights = buttonRights(userTypeCode, isNamed ? menuID : 0)
  return isOpen && rights.some(({ buttonDesc, isEnabled }) => buttonDesc === button && isEnabled === 'Y')
}

export type ButtonSwitch = 'isAllowRed' | 'isAllowOrderTaking'

/**
 * Refuses who may press a button of a bill under none of these menus. In older editions whoever is offered one may press
 * it, unless a switch forbids it to everybody.
 */
export function checkRight(
  call: Actor,
  menuIDs: readonly number[],
  button: string,
  switchName?: ButtonSwitch,
) {
  const { settings } = call.company
  const isAllowed = hasMenuRights(settings)
    ? menuIDs.some((menuID) => mayPress(call, menuID, button))
    : !switchName || settings[switchName] !== 'N'
  if (!isAllowed) throw new Refusal(`您没有${button}的权限`)
}

/** Where visit-sale orders are found again, written, and approved. */
export const ORDER_MENUS = [29, 84, 92]
