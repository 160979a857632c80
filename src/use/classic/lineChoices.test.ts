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
    expect([choicesOf(true).price.value, choicesOf(false).price.value]).toMatchObject([
      undefined,
      { isFixed: true },
    ])
    await choicesOf(true).history.value!.choose()
    expect(vi.mocked(pickRow).mock.lastCall![1]).toMatchObject({ isViewOnly: 'Y' })
  },
)
