import { hasMenuRights } from '@/domain/edition'
import { isSameId } from '@/domain/values'
import { billTypeOf, type BillType } from './billType'

/** A saved bill as a list knows it. Lists name some of these differently, and map them first. */
export interface BillRef {
  billNo: string
  billType: string
  billTypeName?: string
  billStatus?: string
  salesmanID?: string
  /** The kind of a collection or a fee. */
  payType?: string
  /** A fee that an agreement with the customer asks for. */
  agreementUrl?: string
  /** The kinds of an order from an order meeting. */
  meetType?: string
  orderMeetType?: string
  /** Of goods lent and brought back. */
  id?: string
  settlementCustomerBillNo?: string
}

export interface MenuContext {
  /** The names of the buttons that the user may use. */
  rights: readonly string[]
  power: { enterpriseVersion?: number } & { [name in Switch]?: string }
  user: { id?: string; userTypeCode?: string }
}

/** A setting of older editions that takes words away when it is "N". */
const SWITCHES = { isAllowRed: '红冲', isControlRoleMenuView: '复制', isOrderInvalid: '作废' } as const
export type Switch = keyof typeof SWITCHES

/** Whether the user may do what a word says; "红冲并复制" needs both rights. */
export function mayDo(
  word: string,
  { rights, power }: Pick<MenuContext, 'rights' | 'power'>,
  switches: readonly Switch[] = [],
) {
  if (hasMenuRights(power)) return word.split('并').every((part) => rights.includes(part))
  return !switches.some((name) => power[name] === 'N' && word.includes(SWITCHES[name]))
}

interface Menu {
  /** What the bill's page calls the family of the bill. */
  from?: string
  /** The words of each status, and those of all others. */
  words: Record<string, readonly string[]>
  otherwise?: readonly string[]
  /** In older editions only the bill's salesman and the owner get a menu. */
  isOwn?: boolean
  switches?: readonly Switch[]
  /** No remark and no pictures can be added later. */
  isClosed?: boolean
}

const COPY = ['复制']
const STRIKE = ['复制', '红冲', '红冲并复制']
const VOID = ['复制', '作废', '作废并复制']

/** Remarks and pictures can be added, and that is all. */
const USUAL: Menu = { words: {} }
const SALE: Menu = {
  from: 'exhibition',
  words: { B: STRIKE },
  otherwise: COPY,
  isOwn: true,
  switches: ['isAllowRed', 'isControlRoleMenuView'],
}
const ORDER: Menu = {
  from: 'order',
  words: { A: VOID },
  otherwise: COPY,
  isOwn: true,
  switches: ['isControlRoleMenuView'],
}
const PURCHASE: Menu = {
  from: 'purchase',
  words: { A: ['复制', '审核', '作废', '作废并复制'], B: STRIKE },
  otherwise: COPY,
  switches: ['isAllowRed'],
}
const MEETING_ORDER: Menu = { ...SALE, from: 'book' }
const FEE: Menu = { from: 'cost', words: { B: STRIKE, C: STRIKE }, otherwise: COPY, isOwn: true }

const MENUS: Record<BillType, Menu | ((bill: BillRef) => Menu)> = {
  XSD: SALE,
  XST: SALE,
  CHD: SALE,
  HHD: SALE,
  CHDD: SALE,
  XSY: ORDER,
  XTY: ORDER,
  HDD: USUAL,
  CGD: PURCHASE,
  CGT: PURCHASE,
  DHD: ({ meetType }) =>
    meetType === 'A'
      ? MEETING_ORDER
      : { from: 'book', words: { B: ['红冲'] }, isOwn: true, switches: ['isAllowRed'] },
  FYD: ({ payType, agreementUrl }) => (payType === 'A' && agreementUrl ? { from: 'cost', words: {} } : FEE),
  DBD: { from: 'invMove', words: { A: ['复制', '作废'] }, otherwise: COPY, isClosed: true },
  JRD: { words: { B: ['红冲'] }, switches: ['isAllowRed'], isClosed: true },
  JOD: { words: { D: ['红冲'] }, switches: ['isAllowRed'], isClosed: true },
  FHD: { words: { B: ['红冲'] }, isClosed: true },
  FOD: { words: { D: ['红冲'] }, isClosed: true },
  SKD: USUAL,
  SKJ: USUAL,
  ZHD: USUAL,
  FX: USUAL,
  DH: USUAL,
  PKD: USUAL,
  TZD: USUAL,
  JHD: USUAL,
  CXD: USUAL,
  WLTF: USUAL,
  WLHS: USUAL,
}

function menuOf(bill: BillRef): Menu {
  const type = billTypeOf(bill.billType)
  const menu = type ? MENUS[type] : USUAL
  return typeof menu === 'function' ? menu(bill) : menu
}

/** What the user can do with a bill: the words of its menu, and the family that carries them out. */
export function billMenu(bill: BillRef, context: MenuContext) {
  const { rights, power, user } = context
  const menu = menuOf(bill)
  const isOwn = user.userTypeCode === '001' || (!!user.id && isSameId(bill.salesmanID, user.id))

  // Rights are given for each bill; without them its salesman and the owner decide.
  const isMine = hasMenuRights(power) || !menu.isOwn || isOwn
  const isAllowed = (word: string) => isMine && mayDo(word, context, menu.switches)

  const words = menu.words[bill.billStatus ?? ''] ?? menu.otherwise ?? []
  const notes = menu.isClosed ? [] : ['追加备注', '追加附件'].filter((word) => rights.includes(word))
  return { from: menu.from, operationMenu: [...words.filter(isAllowed), ...notes] }
}

/**
 * Whether a return of borrowed goods, or a paid period, was struck or voided. Their states are words; an order reads
 * "RED" once it has been delivered.
 */
export const isUndone = ({ billType, billStatus }: Pick<BillRef, 'billType' | 'billStatus'>) =>
  billStatus === 'CANCEL' || (billStatus === 'RED' && billType !== 'JOD' && billType !== 'FOD')
