import type { InjectionKey, Ref } from 'vue'

/** The scrolling element of the page, for what has to know its place in it. */
export const scrollerKey: InjectionKey<Readonly<Ref<HTMLElement | undefined>>> = Symbol('scroller')
