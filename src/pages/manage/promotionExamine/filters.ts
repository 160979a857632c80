/*
 * Sets up the filters of an order list and builds the query from them. The period starts out as
 * one of 30 days reckoned from `now`, which a caller can pass in to fix the day. `orderQuery`
 * reads the fields in force, puts four kinds of ids into lists and sends the sync state just when
 * one is chosen.
 */
import { SOURCES } from '@/api/filterSources'
import { chooser, more, period, typed } from '@/components/filter/criteria'
import type { Choice } from '@/domain/choice'
import { withLists } from '@/domain/filterCriteria'
import { useFilters, type Filters } from '@/use/filters'

/** The bar and the panel both follow this order. */
export const useOrderFilters = (now = new Date()) =>
  useFilters({
    date: { ...period(30, now), title: '制单日期' },
    isSyncWms: chooser(
      '同步状态',
      {},
      {
        placement: 'out',
        isMultiple: false,
        hide: true,
        options: [
          { value: '', text: '全部' },
          { value: 'Y', text: '已同步' },
          { value: 'N', text: '未同步' },
        ],
        // 全部 has an empty value, so the title 同步状态 stands in its place, while 'Y' shows 已同步.
        selectFormatText: ({ value, text }: Choice) => (value ? text : '同步状态'),
      },
    ),
    billNo: typed('billNo', '单号'),
    warehouseID: chooser('仓库', SOURCES.warehouses),
    createUserId: chooser('制单人', SOURCES.users, { showSearch: true }),
    salesmanID: chooser('业务员', SOURCES.users, { showSearch: true, placement: 'out' }),
    customerID: chooser('客户', SOURCES.shops, { showSearch: true, placement: 'out' }),
    more,
    remark: typed('remark', '备注'),
  })

/** The filters in force as orders are asked for: ids stand in lists. */
export const orderQuery = ({ fields: { isSyncWms, ...fields } }: Pick<Filters, 'fields'>) => ({
  ...withLists(fields, 'customerID', 'createUserId', 'warehouseID', 'salesmanID'),
  ...(isSyncWms && { isSyncWms }),
})
