import { reactive, type Component } from 'vue'

export interface TabItem {
  route: string
  label: string
  icon: Component
  selectedIcon: Component
}

/** Visibility and marks live as long as the app runs; a restart shows every item again. */
export const tabBar = reactive({ shown: true, hidden: new Set<number>(), dots: new Set<number>() })

export function setTabVisible(index: number, visible: boolean) {
  if (visible) tabBar.hidden.delete(index)
  else tabBar.hidden.add(index)
}
export const showTabDot = (index: number) => void tabBar.dots.add(index)
export const clearTabDot = (index: number) => void tabBar.dots.delete(index)
export const setTabBarShown = (shown: boolean) => void (tabBar.shown = shown)
