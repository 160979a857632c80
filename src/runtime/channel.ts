export type Listener = (value: any) => void

/** One end of the line between a page and the page that opened it. */
export interface Channel {
  emit(event: string, value?: unknown): void
  /** Hears what the other end sends, and what it sent before anybody listened. */
  on(event: string, listener: Listener): void
  /** When the page at the other end has closed, answered or not. */
  onClose(listener: () => void): void
}

class End implements Channel {
  private listeners = new Map<string, Listener[]>()
  private unheard = new Map<string, unknown[]>()
  private closeListeners: (() => void)[] = []
  private isClosed = false
  other!: End
  /** Whether the page needs its opener: something came from it, or it waits for answers. */
  isUsed = false

  emit(event: string, value?: unknown) {
    this.other.isUsed = true
    this.other.receive(event, value)
  }

  on(event: string, listener: Listener) {
    this.listeners.set(event, [...(this.listeners.get(event) ?? []), listener])
    const early = this.unheard.get(event)
    if (!early) return
    this.unheard.delete(event)
    // A page listens while it is being set up, and the listener may use what is declared further down.
    queueMicrotask(() => early.forEach((value) => listener(value)))
  }

  onClose(listener: () => void) {
    if (this.isClosed) listener()
    else this.closeListeners.push(listener)
  }

  close() {
    this.other.isClosed = true
    for (const listener of this.other.closeListeners) listener()
  }

  private receive(event: string, value: unknown) {
    const listeners = this.listeners.get(event)
    if (listeners) listeners.forEach((listener) => listener(value))
    else this.unheard.set(event, [...(this.unheard.get(event) ?? []), value])
  }
}

export type { End as ChannelEnd }

/** Two connected ends: the opener's and the opened page's. */
export function makeChannel(answers: Record<string, Listener> = {}): { opener: End; page: End } {
  const opener = new End()
  const page = new End()
  opener.other = page
  page.other = opener
  for (const [event, listener] of Object.entries(answers)) {
    opener.on(event, listener)
    page.isUsed = true
  }
  return { opener, page }
}
