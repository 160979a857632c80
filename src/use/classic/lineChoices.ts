/*
 * Works out which fields of a bill line can be chosen, and opens the sheet or page for each. A
 * choice is undefined where the kind or the line doesn't have it. Choosing waits for the user,
 * lays the answer over the line as subject() gives it by then, and hands the result to `change`;
 * nothing is stored here. Leaving a chooser without an answer changes nothing.
 */
import { computed } from 'vue'
import type { SaleTypeQuery } from '@/api/classicGoods'
import ChoiceSheet from '@/components/ChoiceSheet.vue'
import DatedStockSheet from '@/components/classic/DatedStockSheet.vue'
import { hasGifts, isPriceFixed, type ClassicKind } from '@/domain/classic/kind'
import {
  noQuantities,
  settledLine,
  stockOfDay,
  withDate,
  withOffer,
  type ClassicLine,
  type DatedStock,
  type OfferedLine,
} from '@/domain/classic/line'
import { openOverlay } from '@/runtime/overlay'
import { readPower } from '@/store/session'
import { askDay } from '../askDay'
import { pickRow } from './pickRow'

/** Something of a line that is chosen rather than typed. */
export interface LineChoice {
  label: string
  value?: string
  choose(): unknown
  clear?(): unknown
  /**
   * A mark for whoever shows the choice: choose() can still be called and doesn't refuse because
   * of it.
   */
  isFixed?: boolean
}

/**
 * Handed over as a function, since it is asked again after each wait; a subject kept from before
 * would undo what was changed meanwhile.
 */
interface Subject {
  line: ClassicLine
  kind: ClassicKind
  customerID: string
  isInCart: boolean
  /** All its flavours are entered at once. */
  isByFlavour?: boolean
}

/**
 * Any other value, undefined included, means that the choice isn't offered. Flavours and types
 * share this rule.
 */
const isOffered = (place: ClassicKind['types'], isInCart: boolean) =>
  place === 'always' || (place === 'inCart' && isInCart)

/**
 * What can be chosen for a line; each choice there only where the line has it. `change` is also told whether the goods
 * are now sold in another way, for which their quantities have to be entered anew.
 */
export function useLineChoices(
  subject: () => Subject,
  change: (line: ClassicLine, isSoldAnew?: boolean) => void,
) {
  // A chooser takes its time, and the line may have changed meanwhile.
  const merge = (fields: Partial<ClassicLine>) => change({ ...subject().line, ...fields })

  const date = computed<LineChoice | undefined>(() => {
    const { line, kind } = subject()
    if (!kind.hasDate) return
    const stocks = line.itemProductDateList ?? []
    return {
      label: '生产日期',
      value: line.productionDate,
      async choose() {
        const isInStock = kind.hasStockDate || readPower().isEnableProductDate === 'Y'
        // A free date wins over both reasons for the sheet: with hasFreeDate the user picks any
        // day, even where stock is kept by date.
        if (isInStock && !kind.hasFreeDate) {
          const stock = await openOverlay<DatedStock>(DatedStockSheet, { stocks, line, kind })
          if (stock) change(withDate(subject().line, stock))
        } else {
          const productionDate = await askDay(line.productionDate ?? '')
          if (!productionDate) return
          // With hasStockByDate the day is first turned into a stock, so that withDate() handles
          // it like one from the sheet. Otherwise the date alone is written and the rest of the
          // line stays.
          if (kind.hasStockByDate) change(withDate(subject().line, stockOfDay(line, productionDate)))
          else merge({ productionDate })
        }
      },
      clear() {
        // Goods may have a stock without a date. Clearing then moves the line to that stock, as if
        // it had been picked; merely blanking the date is for lines that have none.
        const undated = stocks.find(({ productionDate }) => !productionDate)
        if (undated) change(withDate(subject().line, undated))
        else merge({ productionDate: '' })
      },
    }
  })

  const flavour = computed<LineChoice | undefined>(() => {
    const { line, kind, isInCart } = subject()
    const { flavorList, flavorDesc } = line
    if (!flavorList?.length || !isOffered(kind.flavours, isInCart)) return
    return {
      label: '口味',
      value: flavorDesc,
      async choose() {
        const choices = flavorList.map(({ text }) => text)
        const text = await openOverlay<string>(ChoiceSheet, { title: '口味', choices })
        // The sheet answers with the text, which is looked up again to get the ID. Of two flavours
        // with the same text the first is taken.
        const chosen = flavorList.find((each) => each.text === text)
        if (chosen) merge({ flavorID: chosen.value, flavorDesc: chosen.text })
      },
    }
  })

  const cause = computed<LineChoice | undefined>(() => {
    const { line, kind } = subject()
    if (!kind.cause) return
    return {
      label: kind.cause,
      value: line.causeDesc,
      async choose() {
        const title = kind.cause === '借货原因' ? kind.cause : ''
        const chosen = await pickRow('cause', { type: kind.tab, title })
        // The fields of the answer go into the line under their own names, so a field the line
        // already has is overwritten.
        if (chosen) merge(chosen)
      },
    }
  })

  const type = computed<LineChoice | undefined>(() => {
    const { line, kind, customerID, isInCart } = subject()
    if (!isOffered(kind.types, isInCart)) return
    const { itemID, salUnitName, midUnitName, invUnitName, billType = '' } = line
    return {
      label: '销售形式',
      value: line.isLargessFormat,
      isFixed: !!kind.isPrize || line.isLargess === 'F' || !!line.isOldBill,
      async choose() {
        const chosen = await pickRow('saleType', { order: kind.order }, {
          ...{ customerID, itemID, salUnitName, midUnitName, invUnitName, billType },
          isShowGiveaway: isInCart ? 'Y' : 'N',
          forMobileSearch: 'Y',
          onlyShowNormalAndLargess: kind.hasFewTypes ? 'Y' : 'N',
        } satisfies SaleTypeQuery)
        // The `true` tells the caller that quantities have to be entered anew, as they do after a
        // new price or meeting. A date, flavour or cause leaves it out.
        if (chosen) change(settledLine({ ...subject().line, ...chosen }), true)
      },
    }
  })

  /** What the choosers of prices are told. */
  const goods = () => {
    const { line, customerID } = subject()
    const { itemID, salUnitName, midUnitName, invUnitName } = line
    return { customerID, itemID, salUnitName, midUnitName, invUnitName }
  }
  const isFixed = () => isPriceFixed(subject().line, subject().kind, readPower())
  // Grades and history share one page. In the cart isRead tells them apart, 0 for grades and 1 for
  // history, and the order goes along; outside the cart neither is sent.
  async function choosePrices(isRead: 0 | 1) {
    const { kind, isInCart } = subject()
    const isViewOnly = isFixed() ? 'Y' : undefined
    const query = { type: kind.tab, ...(isInCart && { isRead, order: kind.order }), isViewOnly }
    const chosen = await pickRow<OfferedLine>('price', query, goods())
    if (!chosen) return
    // Read again because the page may have been open for long; the offer has to meet the present
    // line.
    const { line } = subject()
    const changed = withOffer(line, chosen, { mayBeGift: hasGifts(line, kind, readPower()) })
    // Compared by identity: when withOffer() hands back the very same object, nothing was taken
    // over, and the quantities needn't be entered again.
    if (changed !== line) change(changed, true)
  }

  const price = computed<LineChoice | undefined>(() => {
    const { line, kind, isInCart, isByFlavour } = subject()
    const hasGrades = isByFlavour ? line.isLargess !== 'F' : line.isLargess === 'Z'
    // In the cart its prices stand beside the quantities.
    if (kind.priceLine !== 'grade' || !hasGrades || (isInCart && isFixed())) return
    return {
      label: '价格等级',
      value: line.priceType,
      isFixed: isFixed(),
      choose: () => choosePrices(0),
    }
  })

  // Unlike the grade, this stays in the cart when prices are fixed; the page is then opened for
  // viewing.
  const history = computed<LineChoice | undefined>(() => {
    const { line, kind } = subject()
    return kind.history && line.isLargess !== 'F'
      ? { label: '历史', choose: () => choosePrices(1) }
      : undefined
  })

  const meeting = computed<LineChoice | undefined>(() => {
    const { line, kind } = subject()
    if (!kind.isOwed) return
    return {
      label: '订货会',
      value: line.salOrderMeetName,
      async choose() {
        const chosen = await pickRow<OfferedLine>('orderMeeting', { type: 1 }, goods())
        if (!chosen) return
        const { line } = subject()
        // The meeting knows nothing of the warehouse that the goods come from.
        const { availableQty, availableQtyFormat } = line
        const stock = { availableQty, availableQtyFormat }
        // The order of the spreads decides. If the line has 20 available and the meeting says 50,
        // `stock` comes later and 20 stays; noQuantities() comes last, so quantities in the answer
        // don't get through either.
        change(settledLine({ ...line, ...chosen, ...stock, ...noQuantities(line) }), true)
      },
    }
  })

  return { date, flavour, cause, type, price, history, meeting }
}
