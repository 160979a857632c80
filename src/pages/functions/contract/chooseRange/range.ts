/*
 * Gathers a range of brands and of large and small categories, counts the goods in it, and answers
 * it over the channel. Lists come in with 'selectedItem' or from the page that choose opens; both
 * go through change, which counts anew. submit emits 'info' before it closes the page.
 */
import { computed, shallowRef } from 'vue'
import { countGoods } from '@/api/agreements'
import { ERP } from '@/api/calls'
import type { Choice } from '@/domain/choice'
import { toast } from '@/platform/feedback'
import { usePage } from '@/runtime/page'
import { askPage } from '@/use/askPage'
import { useLoaded } from '@/use/loaded'

/** Brands, large categories and small ones; the small ones are chosen with the large. */
const KINDS = {
  brand: {
    title: '品牌选择',
    source: { url: `${ERP}common/selectFinancialBrandComboList.html`, params: { isPage: 'N' } },
  },
  type: {
    title: '类别选择',
    source: { url: `${ERP}common/selectItemTypeTreeComboNewList.html`, params: { isShowAll: 'N' } },
  },
  small: { title: '', source: {} },
}
type Kind = keyof typeof KINDS
type Range = Record<Kind, readonly Choice[]>

const idsOf = (list: readonly Choice[]) => list.map(({ value }) => value)
const namesOf = (list: readonly Choice[]) => list.map(({ text }) => text).join(',')

/** The brands and categories from whose goods a shop may take what a period gives it. */
export function useRange() {
  const { channel, close } = usePage()
  const range = shallowRef<Range>({ brand: [], type: [], small: [] })
  const count = useLoaded<number | undefined>(
    () => {
      // The names cross over here: brand is sent as itemBrandID, while the large categories go as
      // brandID.
      const { brand, type, small } = range.value
      return countGoods({ itemBrandID: idsOf(brand), brandID: idsOf(type), itemTypeID: idsOf(small) })
    },
    0,
    { start: 'manual' },
  )
  function countAnew() {
    // The count of another range must not stand here when this one's doesn't come.
    count.value = undefined
    void count.reload()
  }
  function change(lists: Partial<Range>) {
    // Lists that are given replace the earlier ones and the rest stay. The object must be a new
    // one, since a shallowRef doesn't notice changes inside its value.
    range.value = { ...range.value, ...lists }
    countAnew()
  }

  // An empty message changes nothing and starts no count.
  channel.on('selectedItem', ({ list = [] }: { list?: { type: Kind; list: Choice[] }[] }) => {
    if (list.length) change(Object.fromEntries(list.map(({ type, list: chosen }) => [type, chosen])))
  })

  return {
    count,
    countAnew,
    names: computed(() => {
      const { brand, type, small } = range.value
      return { brand: namesOf(brand), type: namesOf(type), small: namesOf(small) }
    }),

    async choose(kind: 'brand' | 'type') {
      const { title, source } = KINDS[kind]
      // Small categories go along only when the large ones are chosen, and are replaced only if
      // the answer brings some list of them, even an empty one.
      const { [kind]: list, small } = range.value
      const answer = await askPage(
        '/pages/functions/contract/chooseType',
        { title },
        { info: (chosen: { list: Choice[]; small?: Choice[] }) => chosen },
        ['defaultParams', { ...source, list, small: kind === 'type' ? small : [] }],
      )
      if (answer) change({ [kind]: answer.list, ...(answer.small && { small: answer.small }) })
    },

    submit() {
      const { brand, type } = range.value
      // Small categories alone are not enough.
      if (!brand.length && !type.length) return toast('请选择类别或品牌')
      // Every kind gets an entry, even with an empty list, so the receiver can read the ids of
      // each without looking whether it is there.
      const answer = Object.entries(range.value).map(([kind, list]) => [
        kind,
        { ...KINDS[kind as Kind].source, submitName: kind, list, ids: idsOf(list), selected: namesOf(list) },
      ])
      channel.emit('info', Object.fromEntries(answer))
      return close()
    },
  }
}
