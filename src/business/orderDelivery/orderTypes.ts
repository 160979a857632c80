import type { Choice } from '@/domain/choice'

/** What is brought to customers, or fetched from them, on an order. */
export const ORDER_TYPES: readonly Choice[] = [
  { text: '销售订单', value: 'XSY' },
  { text: '退货订单', value: 'XTY' },
  { text: '还货订单', value: 'HDD' },
  { text: '换货订单', value: 'CHDD' },
  { text: '借还货订单', value: 'JOD' },
  { text: '协议兑付订单', value: 'FOD' },
]
