import type { Shop } from '@/api/entryChoosers'

/** How long ago somebody was in the shop; undefined when nobody ever was. */
export function visitText({ lastVisitTime, lastVisitDays }: Shop) {
  if (!lastVisitTime) return undefined
  const days = Number(lastVisitDays ?? 0)
  if (days > 30) return { text: '超过31天未拜访', isLate: true }
  return { text: days ? `${days}天前拜访` : '今天已拜访', isLate: false }
}
