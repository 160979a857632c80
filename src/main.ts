import { createApp, type Component } from 'vue'
import { launch } from '@/app'
import App from '@/App.vue'
import { exitApp, onBackKey } from '@/platform/appLife'
import { isNative, loadDevice } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { loadStorage } from '@/platform/storage'
import { followBrowserHistory } from '@/runtime/browserHistory'
import { navigateTo, pressBack, reLaunch, setUpNavigation } from '@/runtime/navigation'
import { routes } from '@/routes'
import '@/theme.css'

const pages = import.meta.glob<{ default: Component }>(['./pages/**/page.vue', '!./pages/dev/**'])
// Pages for developers and tests, which no user gets.
if (import.meta.env.DEV || import.meta.env.VITE_DEV_PAGES) {
  Object.assign(pages, import.meta.glob('./pages/dev/*/page.vue'))
  routes.push({ route: 'pages/dev/choosers', title: '选择与筛选' })
  // A walk begins where it wants to.
  Object.assign(window, { navigateTo })
}

setUpNavigation({
  routes,
  loaders: Object.fromEntries(
    Object.entries(pages).map(([file, load]) => [file.replace(/^\.\/|\/page\.vue$/g, ''), load]),
  ),
  onMissing: () => toast('该功能尚未开发，尽请期待'),
  onFailure(route, error) {
    console.error(`Code of ${route} could not be loaded`, error)
    toast('网络异常，请检查网络')
  },
})

await Promise.all([loadStorage(), loadDevice()])
createApp(App).mount('#app')
if (isNative) onBackKey(() => pressBack() || exitApp())
else followBrowserHistory()
launch()
await reLaunch('pages/login/ad')
