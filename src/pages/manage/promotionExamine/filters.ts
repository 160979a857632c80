import { SOURCES } from '@/api/filterSources'
import { dates, more, typed } from '@/components/filter/criteria'
import type { Choice } from '@/domain/choice'
import { datePresets, type ChooserOptions, type Criterion } from '@/domain/filterCriteria'
import { useFilters, type Filters } from '@/use/filters'

const chooser = (label: string, source: ChooserOptions, options?: Criterion): Criterion => ({
  type: 'select',
  placement: 'in',
  submitText: label,
  title: `选择${label}`,
  ...source,
  ...options,
})

/** On the first of a month "本月" is told rather than "今天": the last that fits comes first. */
const periods = (now: Date) => [
  ...datePresets(now).reverse(),
  { text: '范围', beginDate: 'other', endDate: 'other' },
]

/** The bar and the panel both follow this order. */
export const useOrderFilters = (now = new Date()) =>
  useFilters({
    date: {
      ...dates(30, now),
      nextLimit: 0,
      submitText: '请选择',
      title: '制单日期',
      pickerList: periods(now),
    },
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

const LISTS = ['customerID', 'createUserId', 'warehouseID', 'salesmanID']

/** The filters in force as orders are asked for: ids stand in lists. */
export const orderQuery = ({ fields: { isSyncWms, ...fields } }: Pick<Filters, 'fields'>) => ({
  ...fields,
  ...Object.fromEntries(LISTS.map((name) => [name, String(fields[name]).split(',').filter(Boolean)])),
  ...(isSyncWms && { isSyncWms }),
})
