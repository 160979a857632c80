import { removeSavedFiles } from '@/platform/savedFiles'
import { readStored, removeStored, writeEntry, writeStored } from '@/platform/storage'

/**
 * How long the phone keeps something unfinished: until the logout, until somebody else signs in, or as long as it takes.
 * What waits is put away while others use the phone, and only its user finds it again. `goesTo` ends with the session,
 * too, but a bill with lines is first put among the drafts of its customers.
 */
export type DraftLife = 'untilLogout' | 'untilNextUser' | 'waits' | { goesTo: string }

/** Beside the drafts, so that they end in time even though the code of their pages isn't loaded. */
const LIVES = 'draftLives'
type Lives = Record<string, DraftLife>

/** Drafts of versions that noted nothing. New ones are not added here: `writeDraft` notes them. */
const WITHOUT_NOTE: Lives = {
  entryInfo: { goesTo: 'outStoreBillInfo' },
  inStoreEntry: { goesTo: 'inStoreBillInfo' },
  promotionInfo: { goesTo: 'outStorePromotionInfo' },
  inStorePromotion: { goesTo: 'inStorePromotionInfo' },
  ...livingFor('untilLogout', 'invInfo allocateInfo sale reject exchange still saleUnanswered'),
  ...livingFor('untilLogout', 'displayPhotoList visitRatingList'),
  ...livingFor('untilNextUser', 'intentionCustomerDraft intentionVisitDraft customerVisitDraft'),
  ...livingFor('waits', 'outStoreBillInfo inStoreBillInfo outStorePromotionInfo inStorePromotionInfo'),
  ...livingFor('waits', 'orderMeetBackInfo inStoreCarInfo halfSettledBills unansweredReceipts'),
  ...livingFor('waits', 'cartList variable textData cartListUnanswered storeList storeListUnanswered'),
}
function livingFor(life: DraftLife, keys: string): Lives {
  return Object.fromEntries(keys.split(' ').map((key) => [key, life]))
}

const readNoted = () => readStored<Lives>(LIVES) ?? {}

/** Stores something unfinished, and how long it is kept. It is read and removed like any other record. */
export function writeDraft(key: string, value: unknown, life: DraftLife) {
  noteLife(key, life)
  writeStored(key, value)
}

/** The same for one of many that lie together, each under an id of its own; without a draft it is forgotten. */
export function writeDraftIn(key: string, id: string, draft: unknown, life: DraftLife) {
  noteLife(key, life)
  writeEntry(key, id, draft)
}

function noteLife(key: string, life: DraftLife) {
  if (JSON.stringify(readNoted()[key]) !== JSON.stringify(life)) writeEntry(LIVES, key, life)
}

interface Bill {
  customerID?: string | number
  /** A saved bill that is edited; what it took the place of lies in `former`. */
  billNo?: string
  former?: Bill
}
const hasLines = (bill: Bill) =>
  Object.entries(bill).some(([field, list]) => field.endsWith('ItemList') && (list as unknown[])?.length)

/** A closed page does the same; after a killed app the bill lies only where it was written. */
function putAmongDrafts(key: string, drafts: string) {
  const open = readStored<Bill>(key)
  const begun = open?.billNo ? open.former : open
  if (begun?.customerID && hasLines(begun))
    writeDraft(drafts, { ...readStored<object>(drafts), [begun.customerID]: begun }, 'waits')
}

const keysOf = (wanted: DraftLife) =>
  Object.entries({ ...WITHOUT_NOTE, ...readNoted() }).flatMap(([key, life]) => (life === wanted ? [key] : []))

/** The user logs out, or somebody else signs in. */
export function endDrafts() {
  for (const [key, life] of Object.entries({ ...WITHOUT_NOTE, ...readNoted() })) {
    if (typeof life !== 'object') continue
    putAmongDrafts(key, life.goesTo)
    removeStored(key)
  }
  removeStored(...keysOf('untilLogout'))
  void removeSavedFiles()
}

/** What waits for its user while others use the phone, by his id. */
const WAITING = 'waitingDrafts'
type Drafts = Record<string, unknown>
const readWaiting = () => readStored<Record<string, Drafts>>(WAITING) ?? {}

function putAway(user: string, keys: readonly string[]) {
  const begun = keys.filter((key) => readStored(key) !== undefined)
  if (begun.length) writeEntry(WAITING, user, Object.fromEntries(begun.map((key) => [key, readStored(key)])))
  removeStored(...begun)
}

function takeBack(user: string, usual?: DraftLife) {
  const { [LIVES]: lives = {}, ...drafts } = readWaiting()[user] ?? {}
  for (const [key, value] of Object.entries(drafts)) {
    const life = (lives as Lives)[key] ?? usual
    if (life) writeDraft(key, value, life)
    else writeStored(key, value)
  }
  writeEntry(WAITING, user, undefined)
}

/** Somebody else signs in: he finds his own drafts, and none of the former user's. */
export function changeDrafts(former: string, next: string) {
  endDrafts()
  removeStored(...keysOf('untilNextUser'))
  putAway(former, keysOf('waits'))
  takeBack(next, 'waits')
}

/** Unfinished purchases pass from user to user, but not to a trial user, who belongs to no enterprise. */
const SHARED = ['purchaseAllInfo', 'purchaseReturnAllInfo']
const EVERYBODY = ''

/** A trial user gets the phone for a while: all that is unfinished waits as `owner` has left it. */
export function lendPhone(owner: string) {
  const lives = { ...WITHOUT_NOTE, ...readNoted() }
  writeStored(LIVES, lives)
  putAway(owner, [...Object.keys(lives), LIVES])
  putAway(EVERYBODY, SHARED)
}

/** A trial user leaves nothing behind. */
export const forgetTrial = () =>
  removeStored(...Object.keys({ ...WITHOUT_NOTE, ...readNoted() }), ...SHARED, LIVES)

/** The next formal user signs in. */
export function returnPhone(next: string) {
  forgetTrial()
  takeBack(EVERYBODY)
  takeBack(next, 'waits')
}
