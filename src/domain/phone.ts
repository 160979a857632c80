/** A mobile number: 11 digits beginning with 1. */
export const isPhone = (text: string) => /^1\d{10}$/.test(text)
