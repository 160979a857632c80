import { computed, toRef } from 'vue'
import { listColumns, saveColumns, type Column } from '@/api/saleEntry'
import { goodsColumns } from '@/components/bill/columns'
import { toast } from '@/platform/feedback'
import { useLoaded } from './loaded'

/** What a page shows of its lines, as the user has chosen it. Without an answer it shows what it must. */
export function useColumnSettings(funcCode: number) {
  const settings = useLoaded<readonly Column[]>(() => listColumns(funcCode), [], {
    start: 'manual',
    name: '展示设置',
  })
  const columns = toRef(settings, 'value')
  const isShown = computed(() => {
    const shown = new Set(columns.value.filter(({ isShow }) => isShow === 'Y').map(({ prop }) => prop))
    return (prop: string) => shown.has(prop)
  })
  return {
    columns,
    load: settings.reload,
    /** Before anything depends on them. */
    whenRead: settings.whenRead,
    /** The page follows at once, whatever becomes of the saving. Tells whether it was saved. */
    async save(changed: readonly Column[]) {
      settings.set(changed)
      const isSaved = await saveColumns(funcCode, changed).then(
        () => true,
        () => false,
      )
      if (isSaved) toast('保存成功')
      return isSaved
    },
    isShown,
    /** For the rows of bills whose goods are handed over. */
    moved: computed(() => {
      const { showAvailable, barIndex } = goodsColumns(columns.value)
      return {
        ...{ stock: showAvailable, dates: isShown.value('productionDate'), barCode: barIndex },
        placing: isShown.value('materialPut'),
        recycling: isShown.value('materialRetrieve'),
      }
    }),
  }
}
