/** How long the user sees an amount that isn't what he typed before it can be submitted. */
const TO_READ = 1000

/**
 * The tap that submits may be the one that left a field. Where an amount was taken otherwise than it was typed, the user has
 * to see that first.
 */
export function useCorrections() {
  let latest = { text: '', time: 0 }
  return {
    correct: (text = '金额有变化，请核对后再提交') => void (latest = { text, time: Date.now() }),
    /** What he can't have read yet. */
    unread: () => (Date.now() - latest.time > TO_READ ? undefined : latest.text),
  }
}
