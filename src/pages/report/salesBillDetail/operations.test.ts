/*
 * Guards the link between menus and operations, which are joined only by their words. A word that
 * a menu offers without an operation behind it makes the test fail.
 */
import { expect, test } from 'vitest'
import { billMenu } from '@/domain/bill/billMenu'
import { BILL_TYPES } from '@/domain/bill/billType'
import { orderMenu } from '@/domain/bill/orderMenu'
import { operationsOf } from './operations'

/** Without rights by button every word is offered. */
const everybody = { rights: [], power: {}, user: { userTypeCode: '001' } }
const STATES = ['A', 'B', 'C', 'D', 'E', 'RED']

/**
 * Each gap is told as type and word, so that a failure names what is missing.
 */
const undone = (billType: string, from: string, words: readonly string[]) => {
  const operations = operationsOf({ billNo: '1', billType }, { billNo: '1', billType, from })
  return words.filter((word) => !operations[word]).map((word) => `${billType}: ${word}`)
}

test('whatever a menu offers for a bill of any type and state can be done', () => {
  const bills = BILL_TYPES.flatMap((billType) =>
    STATES.flatMap((billStatus) => {
      const { from, operationMenu } = billMenu({ billNo: '1', billType, billStatus }, everybody)
      // Types without a family have pages of their own, or no words.
      return from ? undone(billType, from, operationMenu) : []
    }),
  )
  // The list's name serves twice: it chooses the menu and, as `from`, the family of operations.
  const orders = ['XSY', 'XTY', 'HDD', 'CHDD', 'JOD', 'FOD'].flatMap((billType) =>
    STATES.flatMap((billStatus) =>
      (['manage', 'delivery'] as const).flatMap((list) =>
        undone(billType, list, orderMenu({ billType, billStatus }, list, everybody)),
      ),
    ),
  )
  // The same gap can turn up in several states; the set names it once.
  expect([...new Set([...bills, ...orders])]).toEqual([])
})
