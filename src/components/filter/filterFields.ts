import type { Choice } from '@/domain/choice'
import { getAddDate, getNowFormatDate, type DateRange } from '@/domain/dates'
import { quotedIdsOf } from '@/domain/quotedIds'
import { pick, pickSeveral } from '@/use/picker'
import type { FilterField } from './FilterPage.vue'

/**
 * The fields that filter pages and filter drawers share, by name. Those of the bar above a list are in `criteria.ts`:
 * they choose in a sheet.
 */

export const lastDays = (): DateRange => [getAddDate(-3, new Date()), getNowFormatDate(new Date())]
export const periodField: FilterField<'range'> = {
  name: 'range',
  label: '日期',
  kind: 'range',
  usual: lastDays,
}

/** Some openers read the chosen records themselves, not their names. */
export const asRecords = (list: readonly Choice[]) => ({ selected: list.length ? list : '', list })

export const goodsField: FilterField<'itemID'> = {
  name: 'itemID',
  label: '商品名称',
  choose: pickSeveral('item'),
}
export const goodsTypesField: FilterField<'brandID'> = {
  name: 'brandID',
  label: '商品大类',
  choose: pickSeveral('itemType'),
}
/** Of the big categories that are chosen, if there are some. */
export const goodsSubtypesField: FilterField<'itemTypeID'> = {
  name: 'itemTypeID',
  label: '商品小类',
  choose(list, { brandID }) {
    const big = (brandID ?? []) as readonly Choice[]
    return pick('itemSmallType', {
      ...(list.length && { list }),
      ...(big.length && { parentItemTypeID: quotedIdsOf(big) }),
    })
  },
}

export const customersField: FilterField<'customerID'> = {
  name: 'customerID',
  label: '客户名称',
  choose: pickSeveral('customer'),
}
export const customerTypesField: FilterField<'classifyID'> = {
  name: 'classifyID',
  label: '客户类别',
  choose: pickSeveral('customerType'),
}
export const customerLabelsField: FilterField<'labelID'> = {
  name: 'labelID',
  label: '客户标签',
  choose: pickSeveral('label'),
}

export const staffField = <K extends string = 'salesmanID'>(
  name = 'salesmanID' as K,
  label = '业务员',
): FilterField<K> => ({
  name,
  label,
  choose: pickSeveral('user', { title: label }),
})
export const departmentsField: FilterField<'departmentID'> = {
  name: 'departmentID',
  label: '部门',
  choose: (list) => pick('department', { ...(list.length && { list }), isSingle: false }),
}
/** Those of a promotion are told apart by it. */
export const saleTypesField: FilterField<'saleType'> = {
  name: 'saleType',
  label: '销售形式',
  choose: pickSeveral('saleType', { type: 1 }),
}
