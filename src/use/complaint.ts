import { inject, provide, shallowRef, type InjectionKey, type ShallowRef } from 'vue'
import { toast } from '@/platform/feedback'

/** What stands against sending a form, with the field that it is about. */
export type Complaint<K extends string = string> = readonly [field: K, text: string]

const latestKey: InjectionKey<Readonly<ShallowRef<Complaint | undefined>>> = Symbol()

/** For a page with a form: tells the user what is wrong, and the form goes to its field. */
export function useComplaints() {
  const latest = shallowRef<Complaint>()
  provide(latestKey, latest)
  return (complaint: Complaint | string) => {
    const isText = typeof complaint === 'string'
    toast(isText ? complaint : complaint[1])
    latest.value = isText ? undefined : complaint
  }
}

/** What the page has complained about last. */
export const useLatestComplaint = () => inject(latestKey, undefined)
