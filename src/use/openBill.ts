import { billMenu, typeHas, type BillRef, type MenuContext } from '@/domain/bill/billMenu'
import { hasMenuRights } from '@/domain/edition'
import { showLoading } from '@/platform/feedback'
import { navigateTo, pageStack, type Query } from '@/runtime/navigation'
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
  general?: readonly string[]
  closed?: readonly string[]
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
  /** The row of a fee; for a delivery who takes it. */
  params?: Record<string, unknown>
  isCanPrint?: boolean
}

interface Target {
  /** The whole code, or what the type contains. */
  is?: readonly string[]
  has?: readonly string[]
  /** Without a page nothing opens. */
  page?(bill: BillRef): string | undefined
  query?(bill: BillRef, options: Options): Query
  /** What the page hears: the number of a vehicle run; number and type; title and menu as well; or the menu alone. */
  tells?: 'run' | 'number' | 'title' | 'menu' | 'menuOnly'
}

const GENERAL = '/pages/report/salesBillDetail'
const to = (page: string) => () => page
const byPayType =
  (pages: Record<string, string>, otherwise?: string) =>
  ({ payType = '' }: BillRef) =>
    pages[payType] ?? otherwise

/** The first row that fits a bill decides. */
const TARGETS: readonly Target[] = [
  {
    has: ['JRD', 'JOD'],
    page: to('/pages/functions/borrow/returnBillDetail'),
    query: ({ id }) => ({ id }),
    tells: 'menuOnly',
  },
  {
    has: ['FHD', 'FOD'],
    page: to('/pages/functions/contract/cashBillDetail'),
    query: ({ billNo }) => ({ billNo }),
    tells: 'menuOnly',
  },
  {
    has: ['WLTF', 'WLHS'],
    page: ({ billType, billStatus }) =>
      billType !== 'WLTF'
        ? '/pages/material/recyclingRecord/recyclingRecordIndex'
        : billStatus === 'A'
          ? '/pages/material/placement/placementIndex'
          : '/pages/material/placement/placementBillDetail',
    query: ({ billNo }) => ({ billNo, type: 2, from: 'history' }),
  },
  { is: ['DBD'], page: to(GENERAL), tells: 'menu' },
  { is: ['PKD'], page: to('/pages/report/inventoryBillDetail'), tells: 'title' },
  { is: ['TZD'] },
  { is: ['CXD'], page: to('/pages/report/exhibitionBillDetail'), tells: 'run' },
  { is: ['ZHD'], page: to('/pages/report/compositeBillDetail'), tells: 'number' },
  { is: ['FX', 'DH'], page: to('/pages/report/promotionBillDetail'), tells: 'number' },
  {
    has: ['SKD'],
    page: byPayType(
      {
        A: '/pages/report/paymentDetailAdvance',
        B: '/pages/report/paymentDetail',
        C: '/pages/report/paymentDetail',
      },
      GENERAL,
    ),
    query: (_, { menuID, preName }) => ({ menuID, preName }),
    tells: 'menu',
  },
  {
    has: ['SKJ'],
    page: byPayType({
      A: '/pages/functions/collect/advanceDetails',
      B: '/pages/functions/collect/arrearsDetails',
      C: '/pages/functions/collect/arrearsDetails',
    }),
    query: ({ settlementCustomerBillNo }, { preName }) => ({ billNo: settlementCustomerBillNo, preName }),
  },
  // An order for a meeting of the other kind has nothing to show.
  { is: ['DHD'], page: ({ orderMeetType }) => (orderMeetType === 'B' ? undefined : GENERAL), tells: 'menu' },
]
const OTHERS: Target = { page: to(GENERAL), tells: 'menu' }

const fits = ({ billType }: BillRef, { is, has }: Target) =>
  is?.includes(billType) || has?.some((part) => typeHas(billType, part))

let isOpening = false

/** Opens the page of any saved bill with all that its user may do there. */
export async function openBill(bill: BillRef, options: Options = {}) {
  const { general, closed, changed } = options
  if (isOpening || closed?.includes(bill.billType)) return
  const target = general?.includes(bill.billType) ? undefined : TARGETS.find((each) => fits(bill, each))
  const { page, query, tells } = target ?? OTHERS
  const route = page?.(bill)
  if (!route) return

  // The rights take a moment: a second tap opens nothing, and who has gone on is not followed.
  isOpening = true
  const opener = pageStack().at(-1)
  try {
    const payload = tells && (await payloadFor(bill, tells, options))
    if (pageStack().at(-1) !== opener) return
    const answers = changed && { uploadPage: changed, updateBorrow: changed }
    const channel = await navigateTo(route, query?.(bill, options), answers)
    if (payload) channel.emit(tells === 'menuOnly' ? 'defaultParams' : 'billDetail', payload)
  } finally {
    isOpening = false
  }
}

async function payloadFor(bill: BillRef, tells: Target['tells'], options: Options): Promise<object> {
  const { billNo, billType, billTypeName: title } = bill
  if (tells === 'run') return { vehicleNo: billNo }
  if (tells === 'number') return { billNo, billType }
  if (tells === 'title') return { billNo, billType, title, from: 'inventory' }

  const menu = options.readOnly ? {} : await menuFor(bill, options)
  if (tells === 'menuOnly') return menu.operationMenu?.length ? { operationMenu: menu.operationMenu } : {}
  const params = typeHas(billType, 'FYD') ? { params: { ...bill } } : {}
  return { billNo, billType, title, ...params, ...menu } satisfies BillPayload
}

async function menuFor(
  bill: BillRef,
  { menuID, isHistory, general, menu: ownMenu }: Options,
): Promise<Partial<BillPayload>> {
  const power = readPower()
  let rights: string[] = []
  // In older editions a list with words of its own needs none.
  if (!ownMenu || hasMenuRights(power)) {
    const closeLoading = showLoading()
    rights = await getBtnPower(1, menuID, bill.billType).finally(closeLoading)
  }
  const context = { rights, power, user: { id: readUser()?.id, userTypeCode: readUserType() } }
  if (ownMenu) return ownMenu(context)
  // Without its own page a bill has no family either.
  const billType = general?.includes(bill.billType) ? '' : bill.billType
  const menu = billMenu({ ...bill, billType }, context)
  return isHistory ? { ...menu, isCanPrint: !hasMenuRights(power) || rights.includes('打印') } : menu
}
