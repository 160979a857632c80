import { hasMenuRights } from '@/domain/edition'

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

interface Family {
  /** The type of its bills contains one of these. */
  types: readonly string[]
  isMeant?(bill: BillRef): boolean
  /** What the bill's page calls the family. */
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

/** The first family that fits a bill decides what can be done with it. */
const FAMILIES: readonly Family[] = [
  {
    types: ['JRD', 'JOD'],
    isMeant: ({ billType }) => billType === 'JOD',
    words: { D: ['红冲'] },
    switches: ['isAllowRed'],
    isClosed: true,
  },
  { types: ['JRD', 'JOD'], words: { B: ['红冲'] }, switches: ['isAllowRed'], isClosed: true },
  {
    types: ['FHD', 'FOD'],
    isMeant: ({ billType }) => billType === 'FOD',
    words: { D: ['红冲'] },
    isClosed: true,
  },
  { types: ['FHD', 'FOD'], words: { B: ['红冲'] }, isClosed: true },
  { types: ['DBD'], from: 'invMove', words: { A: ['复制', '作废'] }, otherwise: COPY, isClosed: true },
  {
    types: ['XSD', 'XST', 'CHD', 'HHD'],
    from: 'exhibition',
    words: { B: STRIKE },
    otherwise: COPY,
    isOwn: true,
    switches: ['isAllowRed', 'isControlRoleMenuView'],
  },
  {
    types: ['CGD', 'CGT'],
    from: 'purchase',
    words: { A: ['复制', '审核', '作废', '作废并复制'], B: STRIKE },
    otherwise: COPY,
    switches: ['isAllowRed'],
  },
  {
    types: ['XSY', 'XTY'],
    from: 'order',
    words: { A: VOID },
    otherwise: COPY,
    isOwn: true,
    switches: ['isControlRoleMenuView'],
  },
  {
    types: ['DHD'],
    isMeant: ({ meetType }) => meetType === 'A',
    from: 'book',
    words: { B: STRIKE },
    otherwise: COPY,
    isOwn: true,
    switches: ['isAllowRed', 'isControlRoleMenuView'],
  },
  { types: ['DHD'], from: 'book', words: { B: ['红冲'] }, isOwn: true, switches: ['isAllowRed'] },
  {
    types: ['FYD'],
    isMeant: ({ payType, agreementUrl }) => payType === 'A' && !!agreementUrl,
    from: 'cost',
    words: {},
  },
  { types: ['FYD'], from: 'cost', words: { B: STRIKE, C: STRIKE }, otherwise: COPY, isOwn: true },
]

export const typeHas = (billType: string, part: string) => billType.toUpperCase().includes(part)

const familyOf = (bill: BillRef) =>
  FAMILIES.find(
    ({ types, isMeant }) => types.some((type) => typeHas(bill.billType, type)) && (isMeant?.(bill) ?? true),
  )

/** What the user can do with a bill: the words of its menu, and the family that carries them out. */
export function billMenu(bill: BillRef, context: MenuContext) {
  const { rights, power, user } = context
  const family = familyOf(bill)
  const isOwn = user.userTypeCode === '001' || (!!user.id && bill.salesmanID === user.id)

  // Rights are given for each bill; without them its salesman and the owner decide.
  const isMine = hasMenuRights(power) || !family?.isOwn || isOwn
  const isAllowed = (word: string) => isMine && mayDo(word, context, family?.switches)

  const words = family?.words[bill.billStatus ?? ''] ?? family?.otherwise ?? []
  const notes = family?.isClosed ? [] : ['追加备注', '追加附件'].filter((word) => rights.includes(word))
  return { from: family?.from, operationMenu: [...words.filter(isAllowed), ...notes] }
}
