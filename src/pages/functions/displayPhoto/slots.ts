import type { PhotoKind } from '@/api/visitPhotos'
import type { PhotoDraft } from '@/business/visit/drafts'
import { EMPTY_IMAGE, type ImageRecord } from '@/domain/imageRecord'

/** The places for photos. */
export interface Slots {
  /** Of the kinds that must be there. */
  list: ImageRecord[]
  /** Each for a photo of any kind; the first ones begin with the other kinds of the enterprise. */
  other: ImageRecord[]
}

/** So many places there are at first, and one more at a time after that. */
const USUAL = 9

export const slotsOf = ({ list, other }: Slots) => [...list, ...other]
export const isRequired = ({ isRequired: answer }: { isRequired?: string }) => answer === 'Y'

const freeSlot = (lineNum: number): ImageRecord => ({ ...EMPTY_IMAGE, lineNum })
/** `count` numbers that follow on another. */
const after = (last: number, count: number) => Array.from({ length: count }, (_, at) => last + at + 1)

/** A place for each kind, some free ones, and in them what was taken before. */
export function buildSlots(kinds: readonly PhotoKind[], { list = [], other = [] }: PhotoDraft): Slots {
  const ofKinds = kinds.map((kind, at) => ({
    ...EMPTY_IMAGE,
    enterpriseCode: null,
    ...kind,
    isRequired: kind.isRequired ?? 'N',
    lineNum: at + 1,
  }))
  const optional = ofKinds.filter((slot) => !isRequired(slot))
  const usual = kinds.length < USUAL ? USUAL - kinds.length : kinds.length - USUAL + 1
  const free = Math.max(usual, other.length - optional.length)

  const slots = {
    list: ofKinds.filter(isRequired).map((slot) => ({
      ...slot,
      ...list.find(
        ({ lineNum, picType, url }) => url && lineNum === slot.lineNum && picType === slot.picType,
      ),
    })),
    other: [...optional, ...after(kinds.length, free).map(freeSlot)].map((slot) => ({
      ...slot,
      ...other.find(({ lineNum, picType, url }) => (url || picType) && lineNum === slot.lineNum),
    })),
  }
  grow(slots)
  return slots
}

/** There is always a place for one more photo. */
export function grow(slots: Slots) {
  const all = slotsOf(slots)
  if (all.length >= USUAL && all.every(({ url }) => url))
    slots.other.push(freeSlot(Math.max(...all.map(({ lineNum }) => lineNum)) + 1))
}
