/** Cleans what is typed into a field at once: what stands there counts, however soon the page goes on. */
export function cleanField(event: Event, clean: (text: string) => string): string {
  const field = event.target as HTMLInputElement
  // Half a word of a Chinese keyboard has to stay.
  if ((event as InputEvent).isComposing) return field.value
  const text = clean(field.value)
  if (text === field.value) return text
  const caret = clean(field.value.slice(0, field.selectionStart!)).length
  field.value = text
  field.setSelectionRange(caret, caret)
  return text
}
