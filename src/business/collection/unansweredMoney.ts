import { useUnansweredIn } from '@/use/unanswered'

/**
 * Money that was sent and had no answer, by its kind and by who paid it. Forms for money are kept nowhere, but who fills
 * in the same one again, after a killed app or another day, has to be asked.
 */
export const useUnansweredMoney = (id: () => string) => useUnansweredIn('unansweredMoney', id)
