import { renewing } from '@/common/request'
import { emitAppEvent, onAppEvent } from '@/runtime/appEvents'
import { onHide, onShow } from '@/runtime/page'

/** A bill was saved, or may have been: pages below show it, and what its customer owes. */
export const renewPages = () => renewing(() => emitAppEvent('updateSign', { msg: '页面更新' }))

/** More copies of saved bills were printed. */
export const tellPrinted = () => emitAppEvent('billsPrinted')

function renewAfter(event: string, renew: () => unknown) {
  let isShown = true
  let isOld = false

  function changed() {
    if (isShown) void renewing(renew)
    else isOld = true
  }
  onAppEvent(event, changed)
  onHide(() => void (isShown = false))
  onShow(() => {
    isShown = true
    if (!isOld) return
    isOld = false
    void renewing(renew)
  })
  return changed
}

/**
 * Brings a page up to date when saved bills have changed: at once while it is in sight, else when it is shown again.
 * Answers what to call when somebody tells the page itself of a change.
 */
export const useRenewal = (renew: () => unknown) => renewAfter('updateSign', renew)

/** The same for a page that says whether bills were printed. */
export const usePrintRenewal = (renew: () => unknown) => renewAfter('billsPrinted', renew)
