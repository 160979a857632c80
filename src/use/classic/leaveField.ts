/** Quantities are taken when their field is left, which a tap on a button doesn't do on every phone. */
export const leaveField = () => (document.activeElement as HTMLElement | null)?.blur()
