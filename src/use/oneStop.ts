import type { Directive } from 'vue'

const settle = (row: HTMLElement) => {
  const text = row.querySelector<HTMLInputElement>('input[readonly], textarea[readonly]')
  if (!text) return
  text.tabIndex = row.hasAttribute('tabindex') ? -1 : 0
  // Vant gives the focus away again, and nobody could press what has no focus. A tap needs none.
  text.blur = () => {
    if (!text.readOnly || text.matches(':active')) HTMLElement.prototype.blur.call(text)
  }
}

/**
 * Makes a field that can't be typed in one stop for the Tab key: its row where that is a button, else its text, as beside
 * a button that clears it.
 */
export const vOneStop: Directive<HTMLElement> = { mounted: settle, updated: settle }
