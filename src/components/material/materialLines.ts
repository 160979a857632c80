import type { RecordField } from '@/components/recordField'
import type { Choice } from '@/domain/choice'
import {
  ATTRIBUTES,
  EXCHANGES,
  FOR_MONEY,
  PACKAGING,
  type ExchangedGoods,
  type MaterialLine,
  type RecyclingHead,
} from '@/domain/materials'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'
import { askPage } from '@/use/askPage'
import { chooseInSheet } from '@/use/chooseInSheet'

interface MaterialList {
  isRecycled: boolean
  lines(): readonly MaterialLine[]
  set(lines: readonly MaterialLine[]): void
  /** The bill: what can be taken back depends on it. */
  head(): RecyclingHead
}

/** What can be done with the materials of a bill. The same one may stand there twice: each is known by its place. */
export function materialLines({ isRecycled, lines, set, head }: MaterialList) {
  const change = (at: number, line: MaterialLine) =>
    set(lines().map((each, place) => (place === at ? line : each)))

  return {
    change,

    /** Answers whether the user came back with a choice. */
    async choose(more: object = {}, tag?: string): Promise<boolean> {
      const mixinParams = isRecycled
        ? { ...more, tag: 'recyclingRecord' }
        : { materialAttribute: ['MaterialAttribute_C', 'MaterialAttribute_D', 'MaterialAttribute_B'] }
      const chosen = await askPage(
        '/pages/material/addMaterial',
        { type: isRecycled ? 2 : 1, tag },
        { materialInfo: ({ data }: { data: MaterialLine[] }) => data },
        ['selectedMaterial', { list: [...lines()], mixinParams }],
      )
      if (!chosen) return false
      const { convertType } = head()
      set(
        isRecycled
          ? chosen.map((line) => ({ ...line, convertType: line.convertType ?? convertType }))
          : chosen,
      )
      return true
    },

    remove(at: number) {
      set(lines().filter((_, place) => place !== at))
      toast('删除成功')
    },

    async changeGoods(at: number) {
      const line = lines()[at]!
      const goods = await askPage(
        '/pages/material/recyclingRecord/redemptionContent',
        {},
        {
          uploadParams: (answer: { convertContent: string; convertContentList: ExchangedGoods[] }) => answer,
        },
        ['defaultParams', { data: line }],
      )
      if (goods) change(at, { ...line, ...goods })
    },
  }
}

/**
 * The head with what the user has chosen. Materials that no longer fit it go, but he is asked first; undefined when he
 * would rather keep them.
 */
export async function changeRecycling<H extends RecyclingHead>(
  former: H,
  next: H,
  lines: readonly MaterialLine[],
  what = '物料信息',
) {
  const isOther =
    next.materialAttribute !== former.materialAttribute || next.convertType !== former.convertType
  const text = `此操作将会清空${what}, 是否继续？`
  if (isOther && lines.length && !(await confirm({ title: '操作', text, closeOnOverlay: false })))
    return undefined
  // Only packaging is exchanged for goods.
  const isForMoneyOnly = next.materialAttribute && next.materialAttribute !== PACKAGING
  return {
    head: isForMoneyOnly ? { ...next, convertType: FOR_MONEY, convertTypeName: EXCHANGES[FOR_MONEY] } : next,
    lines: isOther ? [] : lines,
  }
}

const choices = (words: Record<string, string>) =>
  Object.entries(words).map(([value, text]): Choice => ({ value, text }))
const choose = (title: string, tableData: Choice[]) => (list: readonly Choice[]) =>
  chooseInSheet({ title, tableData, selectDataList: [...list] })
const common = { isRequired: true, isKept: true }

/** What is taken back, and what the shop gets for it; gifts stay there. */
export const recyclingFields = ({ materialAttribute }: RecyclingHead): RecordField<any>[] => [
  {
    ...{ name: 'materialAttribute', label: '物料属性', ...common },
    choose: choose('物料属性', choices(ATTRIBUTES).slice(0, 3)),
    into: [['materialAttribute', 'materialAttributeName']],
  },
  {
    ...{ name: 'convertType', label: '兑换形式', ...common },
    choose: choose('兑换形式', choices(EXCHANGES)),
    into: [['convertType', 'convertTypeName']],
    locked: materialAttribute === PACKAGING ? undefined : '',
  },
]
