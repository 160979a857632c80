import { billMenu, type BillRef, type MenuContext } from '@/domain/bill/billMenu'
import { billTypeOf, type BillType } from '@/domain/bill/billType'
import { hasMenuRights } from '@/domain/edition'
import { navigateTo, type Query } from '@/runtime/navigation'
import { bring } from '@/runtime/waiting'
import { readPower, readUser, readUserType } from '@/store/session'
import { getBtnPower } from './rights'

interface Options {
  /** Only to look at: no rights are asked, and nothing can be done with it. */
  readOnly?: boolean
  /** From a list of old bills: whether it can be printed depends on the rights. */
  isHistory?: boolean
  /** Whose rights hold, in place of the menu that was entered. */
  menuID?: string
  /** What collections hear of where they are opened from. */
  preName?: string
  /** Types that have a page of their own, but open the general one here; and types that open nothing. */
  general?: readonly BillType[]
  closed?: readonly string[]
  /** Decides what opens in place of the bill's own type, which its page is told all the same. */
  type?: BillType
  /** A count that nobody has approved can go on from here. */
  canEditCount?: boolean
  /** A list with other words for its bills than everywhere else. */
  menu?(context: MenuContext): Partial<BillPayload>
  /** The bill is no longer what the list shows. */
  changed?(): void
}

/** What the page of a bill is told when it opens. */
export interface BillPayload {
  billNo: string
  billType: string
  title?: string
  /** The family of the bill, which decides what its words do. */
  from?: string
  operationMenu?: string[]
  /** In which state the menu was made. */
  billStatus?: string
  /** The row of a fee; for a delivery who takes it. */
  params?: Record<string, unknown>
  isCanPrint?: boolean
}

interface Target {
  /** Without a page nothing opens. */
  page?: string | ((bill: BillRef) => string | undefined)
  query?(bill: BillRef, options: Options): Query
  /** What the page hears: the number of a vehicle run; number and type; title and menu as well; or the menu alone. */
  tells?: 'run' | 'number' | 'title' | 'menu' | 'menuOnly'
}

/** The general page, which shows bills of any type. */
const GENERAL = '/pages/report/salesBillDetail'
const USUAL: Target = { page: GENERAL, tells: 'menu' }

const VISIT_ORDER: Target = { page: '/pages/report/promotionBillDetail', tells: 'number' }
const LENT_GOODS: Target = {
  page: '/pages/functions/borrow/returnBillDetail',
  // Not every list knows more than its number.
  query: ({ id, billNo }) => (id ? { id } : { billNo }),
  tells: 'menuOnly',
}
const PROMISED_GOODS: Target = {
  page: '/pages/functions/contract/cashBillDetail',
  query: ({ billNo }) => ({ billNo }),
  tells: 'menuOnly',
}
const materialQuery = ({ billNo }: BillRef) => ({ billNo, type: 2, from: 'history' })

const byPayType =
  (advance: string, debt: string, otherwise?: string) =>
  ({ payType = '' }: BillRef) =>
    payType === 'A' ? advance : payType === 'B' || payType === 'C' ? debt : otherwise

const TARGETS: Record<BillType, Target> = {
  XSD: USUAL,
  XST: USUAL,
  CHD: USUAL,
  HHD: USUAL,
  XSY: USUAL,
  XTY: USUAL,
  CHDD: USUAL,
  HDD: USUAL,
  CGD: USUAL,
  CGT: USUAL,
  DBD: USUAL,
  FYD: USUAL,
  JHD: USUAL,
  // An order for a meeting of the other kind has nothing to show.
  DHD: { ...USUAL, page: ({ orderMeetType }) => (orderMeetType === 'B' ? undefined : GENERAL) },
  TZD: {},
  PKD: { page: '/pages/report/inventoryBillDetail', tells: 'title' },
  CXD: { page: '/pages/report/exhibitionBillDetail', tells: 'run' },
  ZHD: { page: '/pages/report/compositeBillDetail', tells: 'number' },
  FX: VISIT_ORDER,
  DH: VISIT_ORDER,
  JRD: LENT_GOODS,
  JOD: LENT_GOODS,
  FHD: PROMISED_GOODS,
  FOD: PROMISED_GOODS,
  WLTF: {
    page: ({ billStatus }) =>
      billStatus === 'A'
        ? '/pages/material/placement/placementIndex'
        : '/pages/material/placement/placementBillDetail',
    query: materialQuery,
  },
  WLHS: { page: '/pages/material/recyclingRecord/recyclingRecordIndex', query: materialQuery },
  SKD: {
    page: byPayType('/pages/report/paymentDetailAdvance', '/pages/report/paymentDetail', GENERAL),
    query: (_, { menuID, preName }) => ({ menuID, preName }),
    tells: 'menu',
  },
  SKJ: {
    page: byPayType('/pages/functions/collect/advanceDetails', '/pages/functions/collect/arrearsDetails'),
    query: ({ settlementCustomerBillNo }, { preName }) => ({ billNo: settlementCustomerBillNo, preName }),
  },
}

const isOneOf = ({ billType }: BillRef, types: readonly string[] = []) => types.includes(billType)

/** The type that decides what opens and what can be done there. A bill without one has the general page and no family. */
const typeOf = (bill: BillRef, { general, type }: Options) =>
  isOneOf(bill, general) ? undefined : (type ?? billTypeOf(bill.billType))

/** Opens the page of any saved bill with all that its user may do there. */
export async function openBill(bill: BillRef, options: Options = {}) {
  const { closed, changed } = options
  if (isOneOf(bill, closed)) return
  const type = typeOf(bill, options)
  const { page, query, tells } = type ? TARGETS[type] : USUAL
  const route = typeof page === 'function' ? page(bill) : page
  if (!route) return

  const payload = tells ? await bring(payloadFor(bill, tells, options)) : {}
  if (!payload) return
  const answers = changed && { uploadPage: changed, updateBorrow: changed }
  const channel = await navigateTo(route, query?.(bill, options), answers)
  if (tells) channel.emit(tells === 'menuOnly' ? 'defaultParams' : 'billDetail', payload)
}

async function payloadFor(bill: BillRef, tells: Target['tells'], options: Options): Promise<object> {
  const { billNo, billType, billTypeName: title } = bill
  if (tells === 'run') return { vehicleNo: billNo }
  if (tells === 'number') return { billNo, billType }
  if (tells === 'title') {
    const operationMenu = bill.billStatus === 'A' ? ['编辑'] : []
    return { billNo, billType, title, from: 'inventory', ...(options.canEditCount && { operationMenu }) }
  }

  const menu = options.readOnly ? {} : await menuFor(bill, options)
  if (tells === 'menuOnly') return menu.operationMenu?.length ? { operationMenu: menu.operationMenu } : {}
  const params = billTypeOf(billType) === 'FYD' ? { params: { ...bill } } : {}
  return { billNo, billType, title, ...params, ...menu } satisfies BillPayload
}

async function menuFor(bill: BillRef, options: Options): Promise<Partial<BillPayload>> {
  const { menuID, isHistory, menu: ownMenu } = options
  const power = readPower()
  let rights: string[] = []
  // In older editions a list with words of its own needs none.
  if (!ownMenu || hasMenuRights(power)) rights = await getBtnPower(1, menuID, bill.billType)
  const context = { rights, power, user: { id: readUser()?.id, userTypeCode: readUserType() } }
  if (ownMenu) return ownMenu(context)
  const { billStatus } = bill
  const menu = { ...billMenu({ ...bill, billType: typeOf(bill, options) ?? '' }, context), billStatus }
  return isHistory ? { ...menu, isCanPrint: !hasMenuRights(power) || rights.includes('打印') } : menu
}
