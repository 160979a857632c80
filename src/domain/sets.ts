/** A set with the operations that sets of older phones lack. Results are new sets, in order of insertion. */
export class XSet<T> extends Set<T> {
  union(...others: Set<T>[]): XSet<T> {
    return new XSet([this, ...others].flatMap((set) => [...set]))
  }
  intersection(...others: Set<T>[]): XSet<T> {
    return new XSet([...this].filter((member) => others.every((set) => set.has(member))))
  }
  difference(other: Set<T>): XSet<T> {
    return new XSet([...this].filter((member) => !other.has(member)))
  }
  symmetricDifference(other: Set<T>): XSet<T> {
    return this.union(other).difference(this.intersection(other))
  }
  cartesianProduct<U>(other: Set<U>): XSet<[T, U]> {
    return new XSet([...this].flatMap((mine) => [...other].map((its): [T, U] => [mine, its])))
  }
  powerSet(): XSet<XSet<T>> {
    let sets = [new XSet<T>()]
    for (const member of this) sets = [...sets, ...sets.map((set) => new XSet([...set, member]))]
    return new XSet(sets)
  }

  static union = <T>(set: Set<T>, ...others: Set<T>[]) => new XSet(set).union(...others)
  static intersection = <T>(set: Set<T>, ...others: Set<T>[]) => new XSet(set).intersection(...others)
  static difference = <T>(set: Set<T>, other: Set<T>) => new XSet(set).difference(other)
  static symmetricDifference = <T>(set: Set<T>, other: Set<T>) => new XSet(set).symmetricDifference(other)
  static cartesianProduct = <T, U>(set: Set<T>, other: Set<U>) => new XSet(set).cartesianProduct(other)
  static powerSet = <T>(set: Set<T>) => new XSet(set).powerSet()
}

const OPERATIONS = { u: 'union', i: 'intersection', d: 'difference' } as const

/**
 * Two lists of records compared by a key: all of them (u), those in both (i), or those only in the first (d).
 * Each key gives one record, the first that has it.
 */
export function getResultArray<T>(
  key: keyof T | ((record: T) => unknown),
  operation: keyof typeof OPERATIONS,
  first: T[],
  second: T[],
): T[] {
  const keyOf = typeof key === 'function' ? key : (record: T) => record[key]
  const keysOf = (list: T[]) => new XSet(list.map((record) => keyOf(record)))
  const records = new Map([...first, ...second].reverse().map((record) => [keyOf(record), record]))
  return [...keysOf(first)[OPERATIONS[operation]](keysOf(second))].map((found) => records.get(found)!)
}
