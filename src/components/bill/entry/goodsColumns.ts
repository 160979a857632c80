import { shallowRef } from 'vue'
import { listColumns } from '@/api/saleEntry'
import { onAppEvent } from '@/runtime/appEvents'
import { goodsColumns, NO_COLUMNS } from '../columns'

/** Which details of its goods a cart shows. They are chosen where goods are picked. */
export function useGoodsColumns(funcCode: number) {
  const columns = shallowRef(NO_COLUMNS)
  async function load() {
    const found = await listColumns(funcCode).catch(() => undefined)
    if (found) columns.value = goodsColumns(found)
  }
  void load()
  onAppEvent('goodsColumns', load)
  return columns
}
