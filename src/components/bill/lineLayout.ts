/** A detail under the name of a goods; a tag stands out. */
export type Mark = string | { tag: string }

/** Words that say by their colour what they mean. */
export type Word = string | { text: string; color: 'red' | 'green' | 'blue' }

export interface LineColumn<L> {
  title: string
  /** In small print behind the title. */
  unit?: string
  /** In letters. */
  width: number
  isBold?: boolean
  /** Several texts stand under each other. */
  cell(line: L): Word | readonly Word[]
}

/** What the table of a bill's goods shows. */
export interface LineLayout<L> {
  columns: readonly LineColumn<L>[]
  name(line: L): string
  /** A word before the name, red unless it has a colour. */
  tag?(line: L): Word | undefined
  marks(line: L): readonly Mark[]
  /** Rows of their own below the figures. */
  notes?(line: L): readonly string[]
}
