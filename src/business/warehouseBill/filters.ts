/*
 * Sets up the filter bars for the keeper's bills, the loading bills and what can still be loaded.
 * Each exported function gives its criteria to `useFilters` and returns them with a `query`
 * function, so that the filters are read when a list asks and not when the page is set up. All
 * three queries go through `asked`, which picks the criteria whose type contains "select" and
 * passes their submit names to `withLists`; a criterion of another type keeps its plain value.
 */
import { SOURCES } from '@/api/filterSources'
import { chooser, more, period, typed } from '@/components/filter/criteria'
import { withLists, type ChooserOptions, type Criterion } from '@/domain/filterCriteria'
import { useFilters, type Filters } from '@/use/filters'
import type { WarehouseKind } from './kinds'

/** Where the orders come from whose goods are moved. */
const SOURCE_TYPES = [
  { value: 'FX', text: '访销单' },
  { value: 'HDD', text: '还货订单' },
  { value: 'JOD', text: '借还货单' },
  { value: 'FOD', text: '协议兑付' },
]

const withSearch = { showSearch: true }
const customers = SOURCES.shops
/** The last thirty days, which "重置" brings back, too. */
const date = (title: string): Criterion => ({ ...period(30), isKept: false, title })
const number = (submitText: string): Criterion => ({ type: 'input-search', placement: 'out', submitText })

/** The keeper's bills. Those that wait to come in are looked for by the vehicle that they lie on. */
export function useBillFilters({ way, word }: WarehouseKind, isWaiting: boolean) {
  const goods = way === 'O' ? '出货' : '入货'
  // Only inbound bills that wait are looked for by vehicle. The flag decides the key that is
  // submitted and the label together, so both must change at once: `vehicleID` goes with "出货仓库",
  // although the bill number beside it still says "入货单号".
  const isByVehicle = way === 'I' && isWaiting
  // The label comes after `options`, so it wins over a title given there.
  const named = (label: string, source: ChooserOptions, options?: Criterion) =>
    chooser(label, source, { ...options, title: label })
  const house = isByVehicle ? '出货仓库' : `${goods}仓库`
  const filters = useFilters({
    date: date(`${word}单据日期`),
    billNo: number(`${goods}单号`),
    [isByVehicle ? 'vehicleID' : 'warehouseID']: named(house, SOURCES.warehouses, {
      ...withSearch,
      placement: 'out',
    }),
    more,
    customerID: named('客户', customers, withSearch),
    salesmanID: named('业务员', SOURCES.users, withSearch),
    sourceBillNo: typed('sourceBillNo', '原单据号'),
    sourceBillType: named('原单据类型', {}, { options: SOURCE_TYPES }),
    sourceRemark: typed('sourceRemark', '原单据备注'),
  })
  return { filters, query: () => asked(filters) }
}

export function useLoadingFilters() {
  const filters = useFilters({
    date: date('装车单据日期'),
    billNo: number('装车单号'),
    more,
    customerID: chooser('客户', customers, withSearch),
    vehicleID: chooser('配送车辆', SOURCES.warehouses),
    distributionLineID: chooser('配送线路', SOURCES.deliveryLines),
    deliverUserID: chooser('配送员', SOURCES.users, withSearch),
    assistedUserID: chooser('协送员', SOURCES.users, withSearch),
  })
  return { filters, query: () => asked(filters) }
}

/** What can be loaded, bill by bill or customer by customer. */
export function useLoadableFilters(isByCustomer: boolean) {
  // Both variants use this one: by customer it moves out in front of `more`, bill by bill it
  // stands behind it.
  const customer = chooser('客户', customers, withSearch)
  const filters = useFilters<string>({
    date: date('出库单据日期'),
    ...(isByCustomer
      ? { customerID: { ...customer, placement: 'out' as const }, more }
      : { billNo: number('出库单号'), more, customerID: customer }),
    classifID: chooser('客户类别', SOURCES.deliveryCustomerTypes),
    domainCustomerID: chooser('片区', SOURCES.deliveryAreas, { type: 'tree-select', emptyText: '请输入' }),
    distributionLineID: chooser('配送线路', SOURCES.deliveryLines),
    ...(!isByCustomer && {
      salesmanID: chooser('业务员', SOURCES.users, withSearch),
      sourceBillNo: typed('sourceBillNo', '原单据号'),
    }),
  })
  return {
    filters,
    // The empty values come first, so that a filter in force overwrites them. By customer there
    // are no criteria for these three, and the query still carries `[]` and `''` for them.
    query: () => ({ salesmanID: [], billNo: '', sourceBillNo: '', ...asked(filters) }),
  }
}

/** The filters in force as the keeper's lists are asked: chosen records stand in lists. */
const asked = ({ fields, criteria }: Pick<Filters, 'fields' | 'criteria'>) =>
  withLists(
    fields,
    ...Object.values(criteria).flatMap(({ type, submitName }) =>
      type?.includes('select') ? submitName : [],
    ),
  )
