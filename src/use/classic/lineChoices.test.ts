/*
 * Checks when useLineChoices offers prices and when they can merely be looked at. The chooser page
 * is mocked: it answers undefined, so choosing ends after the query, and the tests examine that
 * query instead of a changed line.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BEER } from '@/domain/classic/beer.fixture'
import { CLASSIC_KINDS } from '@/domain/classic/kinds'
import { writeStored } from '@/platform/storage'
import { useLineChoices } from './lineChoices'
import { pickRow } from './pickRow'

vi.mock('./pickRow')

beforeEach(() => vi.mocked(pickRow).mockReset())

test.each([
  ['an order', { isUpdateSalOrderPrice: 'N' }, {}],
  ['a delivery', { isUpdateDeliveryPrice: 'N' }, { isDelivery: true }],
])(
  'who may not change the prices of %s gets no others from a grade, nor from history',
  async (_, rights, line) => {
    const kind = CLASSIC_KINDS.salesOrder[0]!
    // Builds the choices anew at each call, so they are worked out with the rights stored just
    // before.
    const choicesOf = (isInCart: boolean) =>
      useLineChoices(
        () => ({ line: { ...BEER, isLargess: 'Z', ...line }, kind, customerID: '1', isInCart }),
        vi.fn(),
      )
    writeStored('power', {})
    expect(choicesOf(false).price.value).toMatchObject({ isFixed: false })
    await choicesOf(true).history.value!.choose()
    expect(vi.mocked(pickRow).mock.lastCall![1]).toMatchObject({ isViewOnly: undefined })

    writeStored('power', rights)
    // With fixed prices the grade disappears in the cart, while outside it stays and is marked as
    // fixed. History can still be opened, but its query says isViewOnly.
    expect([choicesOf(true).price.value, choicesOf(false).price.value]).toMatchObject([
      undefined,
      { isFixed: true },
    ])
    await choicesOf(true).history.value!.choose()
    expect(vi.mocked(pickRow).mock.lastCall![1]).toMatchObject({ isViewOnly: 'Y' })
  },
)

// The pairs are for goods entered alone, where the grade needs 'Z', and by flavour, where anything
// but 'F' will do.
test.each([
  ['S', [false, true]],
  ['Z', [true, true]],
  ['F', [false, false]],
])('goods sold as "%s" have grades to choose, alone and by flavour: %j', (isLargess, expected) => {
  const line = { ...BEER, isLargess }
  const hasGrades = (isByFlavour: boolean) => {
    const subject = {
      line,
      kind: CLASSIC_KINDS.salesOrder[0]!,
      customerID: '1',
      isInCart: false,
      isByFlavour,
    }
    return !!useLineChoices(() => subject, vi.fn()).price.value
  }
  expect([hasGrades(false), hasGrades(true)]).toEqual(expected)
})
