import { ref, type Ref } from 'vue'
import { fetchHelpCode } from '@/api/suppliers'

/** The short code that the server makes of a name, as a field of the record that is being filled in. */
export function useHelpCode<R extends { customerName?: string; helpCode?: string }>(record: Ref<R>) {
  const isBusy = ref(false)
  let latest: Promise<unknown> = Promise.resolve()

  /** The user has left the name; where a code can be typed by hand, only if he has changed it. */
  function renew() {
    const name = record.value.customerName
    if (!name) return
    isBusy.value = true
    const mine = fetchHelpCode(name)
      .then(
        (helpCode) => {
          if (record.value.customerName === name) record.value = { ...record.value, helpCode }
        },
        () => {},
      )
      .finally(() => {
        if (mine === latest) isBusy.value = false
      })
    latest = mine
  }
  /** What is saved meanwhile waits for the code. */
  return { isBusy, renew, ready: () => latest }
}
