import { num, type Figure } from '@/domain/bill/units'
import { isSet, setCount, type CartEntry } from './cart'
import { fieldsOf, handedOver, settledLine, type ClassicLine } from './line'
import { withSavedMaterials } from './materials'
import { setsOf } from './sets'

/** A line of a saved bill: one goods, or a promotion with the goods of one set. */
export interface SavedRow extends Partial<ClassicLine> {
  planID?: string
  planDesc?: string
  /** Price of one set, and how many were sold. */
  planTotalAmt?: Figure
  groupCount?: Figure
  itemList?: ClassicLine[] | null
}

/** What a cart makes of saved lines, to order them again or to deliver them. Those without goods are left out. */
export const entriesOf = (rows: readonly SavedRow[], { isDelivery = false } = {}): CartEntry[] =>
  rows.flatMap(({ planTotalAmt, groupCount, ...row }): CartEntry[] => {
    const { planID, planDesc = '', itemList } = row
    if (row.isLargess === 'C' && planID) {
      const ordered = isDelivery && { totalNum: num(groupCount), isDelivery, isOldBill: true }
      const plan = { planID, planDesc, totalAmt: planTotalAmt, itemList, ...ordered }
      const sets = setsOf(plan, num(groupCount))
      return [{ ...sets, itemList: sets.itemList.map(withSavedMaterials) }]
    }
    if (!row.itemID) return []
    return [withSavedMaterials((isDelivery ? handedOver : settledLine)(row as ClassicLine))]
  })

/** Display materials that were set by hand. Others follow from the quantities. */
const byHand = ({ materialDetail }: ClassicLine) =>
  (materialDetail ?? [])
    .filter(({ materialNum, materialNumRel }) => num(materialNum) !== num(materialNumRel))
    .map(({ materialID, materialNum }) => [materialID, num(materialNum)])

/** All that a driver can say about an order, as one text: it differs once he has changed something. */
export const notesOf = (entries: readonly CartEntry[]) =>
  JSON.stringify(
    entries.map((entry) => {
      const { remark } = entry
      if (isSet(entry)) return [entry.planID, setCount(entry), remark || '', ...entry.itemList.map(byHand)]
      const { itemID, isLargess, salOrderMeetID, productionDate, flavorID, causeID } = entry
      const figures = fieldsOf(entry).flatMap(({ qty, price }) => [num(entry[qty]), num(entry[price])])
      const chosen = [itemID, isLargess, salOrderMeetID, productionDate, flavorID, causeID, remark]
      return [...figures, ...chosen.map((value) => value || ''), byHand(entry)]
    }),
  )
