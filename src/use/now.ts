import { onScopeDispose, ref } from 'vue'
import { getNowFormatDate } from '@/domain/dates'

/** Tells the time to what names days on the screen, and has it drawn anew when the day is over. */
export function useNow() {
  const today = () => getNowFormatDate(new Date())
  const day = ref(today())
  const timer = setInterval(() => (day.value = today()), 60_000)
  onScopeDispose(() => clearInterval(timer))
  return () => {
    void day.value
    return new Date()
  }
}
