import IconReport from '~icons/tabler/chart-bar'
import IconReportOn from '~icons/tabler/chart-bar-popular'
import IconHome from '~icons/tabler/home'
import IconHomeOn from '~icons/tabler/home-filled'
import IconFunctions from '~icons/tabler/layout-grid'
import IconFunctionsOn from '~icons/tabler/layout-grid-filled'
import IconSchool from '~icons/tabler/school'
import IconDelivery from '~icons/tabler/truck'
import IconDeliveryOn from '~icons/tabler/truck-filled'
import IconMy from '~icons/tabler/user'
import IconMyOn from '~icons/tabler/user-filled'
import type { TabItem } from '@/runtime/tabBar'

/** The tab bar. An item's position is the index by which it is shown, hidden and marked. */
export const tabs: TabItem[] = [
  { route: 'pages/index/index', label: '首页', icon: IconHome, selectedIcon: IconHomeOn },
  { route: 'pages/index/saleIndex', label: '首页', icon: IconHome, selectedIcon: IconHomeOn },
  { route: 'pages/index/message', label: '商学院', icon: IconSchool, selectedIcon: IconSchool },
  { route: 'pages/index/functions', label: '工作台', icon: IconFunctions, selectedIcon: IconFunctionsOn },
  { route: 'pages/index/report', label: '经营', icon: IconReport, selectedIcon: IconReportOn },
  { route: 'pages/index/set', label: '我的', icon: IconMy, selectedIcon: IconMyOn },
  { route: 'pages/index/delivery', label: '共配', icon: IconDelivery, selectedIcon: IconDeliveryOn },
]
