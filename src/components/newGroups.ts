/** What the two levels of a tree are called, and how new records of them may be named. */
export interface GroupWords {
  /** "大片区", "小片区" and "片区" in front of what is said of a name. */
  big: string
  small: string
  /** The link that adds a row for a small one. */
  more: string
  twice: string
  /** Names may be equal unless they stand next to each other. */
  isNeighbourOnly?: boolean
}

export const MOST = 10

/** A name as it is typed, and what is wrong with it. */
export interface TypedName {
  name: string
  error: string
}

/** The small records, each checked against those before it. Marks the first that can't stay and tells why. */
export function findFault(
  rows: TypedName[],
  { small, twice, isNeighbourOnly }: GroupWords,
): string | undefined {
  for (const [at, row] of rows.entries()) {
    const before = rows.slice(isNeighbourOnly ? Math.max(0, at - 1) : 0, at)
    if (!row.name) row.error = `请输入${small}`
    else if (before.some(({ name }) => name === row.name)) row.error = twice
    else continue
    return row.error
  }
}

/** Why a record wasn't added. */
export interface GroupRefusal {
  isBig: boolean
  name?: string
  msg: string
}
