import type { LineMaterial, Wording } from '@/domain/lineMaterials'
import type { Attribute } from '@/domain/materials'

/** What can be changed of a material that goes along with goods. */
export interface Editing {
  /** Seen only, or typed. */
  price?: 'text' | 'field'
  number?: boolean
  /** It can be taken away, */
  canGo?: boolean
  /** or another one taken for it. */
  isChosen?: boolean
}

/** How the materials of goods are gone through, before a bill is settled. */
export interface MaterialsEditor {
  /** Those that the goods bring, beside what the user added. */
  isFixed(material: LineMaterial): boolean
  /** They stand together by their attribute; others stay, but aren't seen. */
  groups: readonly (Editing & { attribute: Attribute })[]
  /** What can be added. */
  attributes: readonly Attribute[]
  /** What the goods bring anyway can't be added. */
  isFixedTaken?: boolean
  /** Also rows without a number are answered; one with a number needs its material. */
  keepsAll?: boolean
  wording: Wording
}
