import type { SavedLine } from '@/api/bills'
import type { LineLayout } from '@/components/bill/lineLayout'
import type { ByBillType } from '@/domain/bill/billType'
import {
  ADJUSTMENT,
  COUNT,
  DELIVERY,
  GENERAL,
  order,
  purchase,
  SALE,
  TRANSFER,
  type LineContext,
} from './lineLayouts'

/** How the bills of a type look here. */
interface SavedView {
  lines: LineLayout<SavedLine> | ((context: LineContext) => LineLayout<SavedLine>)
  /** What the warehouse is called that its goods left or went to; without a name it isn't shown. */
  warehouse: '出货仓库' | '入货仓库' | '仓库' | ''
  sums: 'money' | 'quantity' | 'order' | 'none'
  /** Whether a second tab tells how it was paid. */
  isPaid: 'always' | 'delivered' | 'never'
  canPrint: boolean
}

/** What nobody pays here, with its goods. */
const PLAIN: SavedView = { lines: GENERAL, warehouse: '', sums: 'none', isPaid: 'never', canPrint: false }
const SOLD: SavedView = {
  lines: SALE,
  warehouse: '出货仓库',
  sums: 'money',
  isPaid: 'always',
  canPrint: true,
}
const TO_DELIVER: SavedView = { ...PLAIN, lines: DELIVERY, warehouse: '出货仓库' }

const VIEWS: ByBillType<SavedView> = {
  XSD: SOLD,
  XST: { ...SOLD, warehouse: '入货仓库' },
  CHD: { ...SOLD, warehouse: '入货仓库', sums: 'none', isPaid: 'never' },
  HHD: { ...SOLD, sums: 'none', isPaid: 'never' },
  DHD: { ...SOLD, warehouse: '' },
  XSY: { ...SOLD, lines: order, sums: 'order', isPaid: 'delivered' },
  XTY: { ...PLAIN, warehouse: '入货仓库', canPrint: true },
  CHDD: { ...PLAIN, warehouse: '入货仓库', canPrint: true },
  HDD: { ...TO_DELIVER, canPrint: true },
  FOD: TO_DELIVER,
  JOD: TO_DELIVER,
  CGD: { ...PLAIN, lines: purchase, warehouse: '仓库', canPrint: true },
  CGT: { ...PLAIN, warehouse: '仓库', canPrint: true },
  FYD: { ...PLAIN, sums: 'money', isPaid: 'always', canPrint: true },
  DBD: { ...PLAIN, lines: TRANSFER, sums: 'quantity', canPrint: true },
  PKD: { ...PLAIN, lines: COUNT },
  TZD: { ...PLAIN, lines: ADJUSTMENT },
  // These have pages of their own, but some lists open them here.
  ZHD: PLAIN,
  FX: PLAIN,
  DH: PLAIN,
  SKD: PLAIN,
  SKJ: PLAIN,
  JHD: PLAIN,
  JRD: PLAIN,
  FHD: PLAIN,
  CXD: PLAIN,
  WLTF: PLAIN,
  WLHS: PLAIN,
}

/** Bills of the online shop have no type here, and the server knows further ones. */
export const viewOf = (billType: string): SavedView => VIEWS[billType] ?? PLAIN

export function lineLayout(billType: string, context: LineContext): LineLayout<SavedLine> {
  const { lines } = viewOf(billType)
  return typeof lines === 'function' ? lines(context) : lines
}
