import type { Directive } from 'vue'

/**
 * Selects the whole text of an input as it gets the focus: the first key replaces the old value.
 * Works on the input itself and on whatever it lies in.
 */
export const vSelectOnFocus: Directive<HTMLElement> = {
  mounted(element) {
    element.addEventListener('focusin', ({ target }) => {
      // The tap that brought the focus sets the cursor first.
      if (target instanceof HTMLInputElement)
        setTimeout(() => target === document.activeElement && target.select())
    })
  },
}
