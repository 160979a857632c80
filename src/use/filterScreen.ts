import { readScreen, type ScreenField } from '@/domain/filterScreen'
import { toast } from '@/platform/feedback'
import { navigateTo } from '@/runtime/navigation'

/** The filter page of a file of records, and the request fields for what was chosen there. */
export function useFilterScreen(route: string) {
  let screen: ReturnType<typeof readScreen> = { fields: {}, chosen: {} }

  async function open(apply: () => void) {
    const page = await navigateTo(
      route,
      {},
      {
        itemScreen({ data }: { data: Record<string, ScreenField> }) {
          try {
            screen = readScreen(data)
          } catch {
            return toast('所选内容无法用于筛选')
          }
          apply()
        },
      },
    )
    page.emit('defaultParams', screen.chosen)
  }
  return { fields: () => screen.fields, open }
}
