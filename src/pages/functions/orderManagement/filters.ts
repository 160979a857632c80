/*
 * Sets up the criteria by which orders are filtered, and turns a chosen area into the fields of
 * the request. The tree gives one choice, whose parents decide how it is shown and sent.
 */
import { ORDER_TYPES } from '@/business/orderDelivery/orderTypes'
import { customers, dates, goods, more, several, vehicles } from '@/components/filter/criteria'
import type { Choice } from '@/domain/choice'
import type { FilterEntry } from '@/domain/filterCriteria'
import { useFilters } from '@/use/filters'

/** An area with the one above it. */
function areaName({ text, parents = [] }: Choice) {
  // With a parent 思明区 the part 中华街道 reads "思明区/中华街道"; an area without parents shows its own text.
  const [top] = parents as { domainDesc?: string }[]
  return top ? `${top.domainDesc}/${text}` : text
}

export const useOrderFilters = () =>
  useFilters({
    range: dates(3),
    item: { ...goods('itemID', '商品名称'), placement: 'out' },
    customer: customers(),
    more,
    salesman: several('salesmanID', '业务员', { commonName: 'salesman' }),
    billType: {
      prop: 'orderBillType',
      type: 'select',
      submitName: 'billType',
      submitText: '单据类型',
      options: [...ORDER_TYPES],
    },
    domainList: { type: 'tree-select', submitName: 'domainID', selectFormatText: areaName },
    deliverUser: several('deliverUserID', '配送员', { commonName: 'salesman' }),
    vehicle: vehicles(),
  })

/** A part of an area is asked for together with the whole. */
export function areaFields({ list: [area] }: Pick<FilterEntry, 'list'>) {
  // The first parent counts: value "1001" under ["10"] gives "10" and "1001", while "10" without
  // parents is itself the `domainID`.
  const [domainID] = (area?.parentId ?? []) as string[]
  return domainID
    ? { domainID, smallDomainID: area!.value }
    : { domainID: area?.value ?? '', smallDomainID: '' }
}
