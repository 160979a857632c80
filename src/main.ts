import { createApp, type Component } from 'vue'
import { launch } from '@/app'
import App from '@/App.vue'
import { exitApp, onBackKey } from '@/platform/appLife'
import { isNative, loadDevice } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { loadStorage } from '@/platform/storage'
import { followBrowserHistory } from '@/runtime/browserHistory'
import { followKeys } from '@/runtime/keys'
import { navigateTo, pressBack, reLaunch, setUpNavigation } from '@/runtime/navigation'
import AdvertPage from '@/pages/login/ad/page.vue'
import { routes } from '@/routes'
import { handleAutoLogin, readRememberedLogin, startUp } from '@/store/session'
import '@/theme.css'

const FIRST_PAGE = 'pages/login/ad'
const pages = import.meta.glob<{ default: Component }>([
  './pages/**/page.vue',
  '!./pages/dev/**',
  '!./pages/login/ad/page.vue',
])
// Pages for developers and tests, which no user gets.
if (import.meta.env.DEV || import.meta.env.VITE_DEV_PAGES) {
  Object.assign(pages, import.meta.glob('./pages/dev/*/page.vue'))
  routes.push({ route: 'pages/dev/choosers', title: '选择与筛选' })
  // A walk begins where it wants to.
  Object.assign(window, { navigateTo })
}

setUpNavigation({
  routes,
  loaders: {
    ...Object.fromEntries(
      Object.entries(pages).map(([file, load]) => [file.replace(/^\.\/|\/page\.vue$/g, ''), load]),
    ),
    // It comes with the app: a start waits for no second answer.
    [FIRST_PAGE]: async () => ({ default: AdvertPage }),
  },
  onMissing: () => toast('该功能尚未开发，尽请期待'),
  onFailure(route, error) {
    console.error(`Code of ${route} could not be loaded`, error)
    toast('网络异常，请检查网络')
  },
})

const [remembered] = await Promise.all([readRememberedLogin(), loadStorage(), loadDevice()])
startUp.autoLogin = handleAutoLogin(remembered)
// Its request leaves first: what is drawn meanwhile lies under the start picture.
await new Promise((resolve) => setTimeout(resolve))
createApp(App).mount('#app')
followKeys()
if (isNative) onBackKey(() => pressBack() || exitApp())
else followBrowserHistory()
launch()
await reLaunch(FIRST_PAGE)
