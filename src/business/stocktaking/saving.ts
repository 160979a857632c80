import { fetchCount, type SavedCount, type SavedCountLine } from '@/api/stocktaking'
import { ServerFailure } from '@/common/request'
import { countsOf, isSaid, mergedCounts, type CountLine, type Counts } from '@/domain/stocktaking'
import { confirm } from '@/runtime/modal'
import { writeDraft } from '@/store/drafts'
import { readPower } from '@/store/session'

/** What the phone has of a count. */
export interface OwnCount {
  warehouseName?: string
  /** Empty until the count is open on the server. */
  billNo?: string
  billType?: string
  remark?: string
  list?: readonly CountLine[]
  /** What the server had of it when the phone began with it; never sent. */
  known?: { remark: string; lines: Counts }
}

/** Hours of work lie here: its user finds them again, even after somebody else has used the phone. */
export const keepCount = (key: string, count: OwnCount) => writeDraft(key, count, 'waits')

/** What is counted after the save stands beside all that the server has by then. */
export const nextCount = <C extends OwnCount>(count: C): C => ({ ...count, known: undefined })

type LineOf = (line: SavedCountLine) => CountLine

const MOST = 3
/** Both have counted the same goods, and not alike: whose lines hold? */
function prefersSaved(disputed: ReturnType<typeof mergedCounts>['disputed']) {
  const told = disputed.slice(0, MOST).map(({ own, saved }) => {
    const name = [own.itemName, own.productionDate].filter(Boolean).join(' ')
    return `${name}：已保存${saved.realQtyFormat}，本机${own.realQtyFormat}`
  })
  const more = disputed.length > MOST ? [`等${disputed.length}行`] : []
  const text = [...told, ...more, '与已保存的盘点不同，使用哪一份？'].join('\n')
  const [confirmText, cancelText] = ['已保存的', '本机的']
  return confirm({ title: '提示', text, confirmText, cancelText, closeOnOverlay: false })
}

/**
 * The phone's count together with what others have saved of it since. Undefined: the user wants to look at his lines
 * first.
 */
export async function withSaved<C extends OwnCount>(
  own: C,
  { detailList, remark }: Partial<SavedCount>,
  lineOf: LineOf,
): Promise<C | undefined> {
  const saved = (detailList ?? []).map(lineOf)
  const { lines, disputed } = mergedCounts(own.list ?? [], saved, own.known?.lines)
  const isTheirs = disputed.length > 0 && (await prefersSaved(disputed))
  if (isTheirs === undefined) return undefined
  const theirs = new Map(disputed.map((each) => [each.own, each.saved]))
  const isRemarked = (own.remark ?? '') !== (own.known?.remark ?? '')
  return {
    ...own,
    remark: isRemarked ? own.remark : (remark ?? ''),
    list: isTheirs ? lines.map((line) => theirs.get(line) ?? line) : lines,
    known: { remark: remark ?? '', lines: countsOf(saved) },
  }
}

const fetchSaved = ({ billNo = '', billType = 'PKD' }: OwnCount) =>
  fetchCount({ billNo, billType }).catch((error): Partial<SavedCount> => {
    // The server may have deleted what was given up.
    if (error instanceof ServerFailure) return {}
    throw error
  })

/** The same right before it is sent. "ended": a colleague has completed the count, or given it up. */
export async function withOthers<C extends OwnCount>(
  own: C,
  lineOf: LineOf,
): Promise<C | 'ended' | undefined> {
  const saved = await fetchSaved(own)
  return saved.billStatus === 'A' ? withSaved(own, saved, lineOf) : 'ended'
}

/** The lines of an ended count that never came into the books. */
export async function leftOver(own: OwnCount): Promise<CountLine[]> {
  const { billStatus, detailList } = await fetchSaved(own)
  const booked = billStatus === 'B' ? countsOf(detailList ?? []) : {}
  return (own.list ?? []).filter((line) => !isSaid(booked, line))
}
/** Whether they go on in another count; undefined when the user can't say yet. */
export const asksToGoOn = ({ warehouseName = '' }: OwnCount, left: readonly CountLine[]) =>
  confirm({
    title: '提示',
    text: `${warehouseName}的盘点已经结束，本机还有${left.length}行没有保存。是否转入新的盘点？`,
    confirmText: '转入新盘点',
    cancelText: '不转入',
    closeOnOverlay: false,
  })

/** What becomes of goods that nobody has counted. */
const UNCOUNTED: Partial<Record<string, string>> = { B: '盘空', C: '未盘' }
/** What the user should know before the books follow his count. */
export function bookingText(lines: readonly CountLine[]) {
  const outdated = lines.filter(({ isOutdated }) => isOutdated).length
  const text = `未加载商品默认${UNCOUNTED[String(readPower().unCheckItem)] ?? '盘平'}`
  return outdated ? `${text}\n有${outdated}行商品的账面数在盘点后有变动，请先核对` : text
}
