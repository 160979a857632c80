import { getCurrentScope, onScopeDispose } from 'vue'

const listeners = new Map<string, Set<(value: any) => void>>()

/** Hears an app-wide event until the calling page or component ends (outside of one: for the whole run). */
export function onAppEvent(event: string, listener: (value: any) => void) {
  const heard = listeners.get(event) ?? new Set()
  listeners.set(event, heard.add(listener))
  if (getCurrentScope()) onScopeDispose(() => heard.delete(listener))
}

export function emitAppEvent(event: string, value?: unknown) {
  for (const listener of [...(listeners.get(event) ?? [])]) listener(value)
}
