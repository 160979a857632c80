/** A detail under the name of a goods; a tag stands out. */
export type Mark = string | { tag: string }

export interface LineColumn<L> {
  title: string
  /** In small print behind the title. */
  unit?: string
  /** In letters. */
  width: number
  isBold?: boolean
  /** Several texts stand under each other. */
  cell(line: L): string | readonly string[]
}

/** What the table of a bill's goods shows. */
export interface LineLayout<L> {
  columns: readonly LineColumn<L>[]
  name(line: L): string
  /** A red word before the name. */
  tag?(line: L): string | undefined
  marks(line: L): readonly Mark[]
  /** Rows of their own below the figures. */
  notes?(line: L): readonly string[]
}
