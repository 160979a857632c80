import { shallowRef } from 'vue'
import { isIos, isNative } from './device'

export interface Explanation {
  title: string
  text: string
}

let all: Record<string, Explanation> = {}
let denied: string | undefined

/** Drawn by FeedbackLayer while Android asks. */
export const explanation = shallowRef<Explanation>()

/** What to tell the user for each Android permission while the phone asks for it. */
export function explainPermissions(table: Record<string, Explanation>) {
  all = table
}

/** Lets a plugin ask for a permission, and explains meanwhile what it is for. iOS words its own questions. */
export async function askPermission<S extends string>(name: string, ask: () => Promise<S>): Promise<S> {
  // Who has just said no to it is not told again, until something else has been asked for.
  if (isNative && !isIos && name !== denied) explanation.value = all[name]
  try {
    const state = await ask()
    denied = state === 'denied' ? name : undefined
    return state
  } finally {
    explanation.value = undefined
  }
}
