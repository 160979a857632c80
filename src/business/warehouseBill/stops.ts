import type { Stop, WarehouseBill } from '@/api/warehouseBills'
import { sumOf } from '@/domain/settlement/amounts'

/** The customers of some bills, in the order of their first ones. */
export function stopsOf(bills: readonly WarehouseBill[]): Stop[] {
  const stops = new Map<string, Stop>()
  for (const bill of bills) {
    const { customerID: value, customerName: text, address, phoneNumber, longitude, latitude } = bill
    const children = [...(stops.get(value)?.children ?? []), bill]
    stops.set(value, { value, text, address, phoneNumber, longitude, latitude, children })
  }
  return [...stops.values()]
}

/** More bills for the vehicle: who is on the list already keeps his place. */
export function withStops(stops: readonly Stop[], more: readonly Stop[]): Stop[] {
  const added = new Map(more.map((stop) => [stop.value, stop]))
  const listed = new Set(stops.map(({ value }) => value))
  return [
    ...stops.map((stop) => ({
      ...stop,
      children: [...stop.children, ...(added.get(stop.value)?.children ?? [])],
    })),
    ...more.filter(({ value }) => !listed.has(value)),
  ]
}

/** Without a bill; a customer goes with his last one. */
export const withoutBill = (stops: readonly Stop[], billNo: string): Stop[] =>
  stops
    .map((stop) => ({ ...stop, children: stop.children.filter((bill) => bill.billNo !== billNo) }))
    .filter(({ children }) => children.length)

/** In the order of the stops. */
export const billNosOf = (stops: readonly Stop[]) =>
  stops.flatMap(({ children }) => children.map(({ billNo }) => billNo))

type Load = Pick<WarehouseBill, 'billSalQty' | 'billMidQty' | 'billInvQty' | 'weight' | 'volume'>

/** What several bills come to: "3大5小", and how heavy and large that is. */
export function loadOf(rows: readonly Load[]) {
  const quantities = [
    [sumOf(rows, (row) => row.billSalQty), '大'],
    [sumOf(rows, (row) => row.billMidQty), '中'],
    [sumOf(rows, (row) => row.billInvQty), '小'],
  ] as const
  return {
    billQtyStr: quantities.map(([qty, size]) => (qty > 0 ? qty + size : '')).join(''),
    weight: sumOf(rows, (row) => row.weight),
    volume: sumOf(rows, (row) => row.volume),
  }
}
