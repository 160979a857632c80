export interface Order {
  sortField: '' | 'arrearTotalAmt' | 'prePayTotalAmt'
  sortBy: '' | 'ASC' | 'DESC'
}

/** One tap after the other: upwards, downwards, as it was. */
export function sortedBy({ sortField, sortBy }: Order, field: Order['sortField']): Order {
  if (sortField !== field) return { sortField: field, sortBy: 'ASC' }
  return sortBy === 'ASC' ? { sortField, sortBy: 'DESC' } : { sortField: '', sortBy: '' }
}
