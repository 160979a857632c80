import type { Component } from 'vue'
import IconArrowsExchange from '~icons/tabler/arrows-exchange'
import IconArrowsLeftRight from '~icons/tabler/arrows-left-right'
import IconArrowsTransferUpDown from '~icons/tabler/arrows-transfer-up-down'
import IconBarcode from '~icons/tabler/barcode'
import IconBasket from '~icons/tabler/basket'
import IconBuildingFactory2 from '~icons/tabler/building-factory-2'
import IconBuildingStore from '~icons/tabler/building-store'
import IconBuildingWarehouse from '~icons/tabler/building-warehouse'
import IconCalculator from '~icons/tabler/calculator'
import IconCalendarCog from '~icons/tabler/calendar-cog'
import IconCalendarEvent from '~icons/tabler/calendar-event'
import IconCalendarRepeat from '~icons/tabler/calendar-repeat'
import IconCar from '~icons/tabler/car'
import IconCash from '~icons/tabler/cash'
import IconCashBanknote from '~icons/tabler/cash-banknote'
import IconChartBar from '~icons/tabler/chart-bar'
import IconChartDots from '~icons/tabler/chart-dots'
import IconChartHistogram from '~icons/tabler/chart-histogram'
import IconCheckupList from '~icons/tabler/checkup-list'
import IconClipboardCheck from '~icons/tabler/clipboard-check'
import IconClipboardList from '~icons/tabler/clipboard-list'
import IconClipboardText from '~icons/tabler/clipboard-text'
import IconClock from '~icons/tabler/clock'
import IconClockCheck from '~icons/tabler/clock-check'
import IconDeviceMobile from '~icons/tabler/device-mobile'
import IconFileExport from '~icons/tabler/file-export'
import IconFileImport from '~icons/tabler/file-import'
import IconFileInvoice from '~icons/tabler/file-invoice'
import IconFilePlus from '~icons/tabler/file-plus'
import IconFileSearch from '~icons/tabler/file-search'
import IconFileUpload from '~icons/tabler/file-upload'
import IconForklift from '~icons/tabler/forklift'
import IconLayoutBoard from '~icons/tabler/layout-board'
import IconListSearch from '~icons/tabler/list-search'
import IconMapPinCheck from '~icons/tabler/map-pin-check'
import IconMapRoute from '~icons/tabler/map-route'
import IconPackage from '~icons/tabler/package'
import IconPackageExport from '~icons/tabler/package-export'
import IconPackageImport from '~icons/tabler/package-import'
import IconPercentage from '~icons/tabler/percentage'
import IconReceipt from '~icons/tabler/receipt'
import IconReceipt2 from '~icons/tabler/receipt-2'
import IconRecycle from '~icons/tabler/recycle'
import IconReportMoney from '~icons/tabler/report-money'
import IconRoute from '~icons/tabler/route'
import IconRoute2 from '~icons/tabler/route-2'
import IconRubberStamp from '~icons/tabler/rubber-stamp'
import IconScale from '~icons/tabler/scale'
import IconShoppingBag from '~icons/tabler/shopping-bag'
import IconShoppingCartCog from '~icons/tabler/shopping-cart-cog'
import IconShoppingCartMinus from '~icons/tabler/shopping-cart-minus'
import IconShoppingCartPlus from '~icons/tabler/shopping-cart-plus'
import IconSignature from '~icons/tabler/signature'
import IconSitemap from '~icons/tabler/sitemap'
import IconTrendingUp from '~icons/tabler/trending-up'
import IconTruck from '~icons/tabler/truck'
import IconTruckDelivery from '~icons/tabler/truck-delivery'
import IconTruckLoading from '~icons/tabler/truck-loading'
import IconTruckReturn from '~icons/tabler/truck-return'
import IconUserCircle from '~icons/tabler/user-circle'
import IconUserSearch from '~icons/tabler/user-search'
import IconUserStar from '~icons/tabler/user-star'
import IconUsersGroup from '~icons/tabler/users-group'
import IconWallet from '~icons/tabler/wallet'

/** The picture of each menu. The names are stored with the shortcuts on the server. */
export const menuIcons: Record<string, Component> = {
  'icon-shangpindangan': IconPackage,
  'icon-kehudangan': IconBuildingStore,
  'icon-yonghudangan': IconUserCircle,
  'icon-kufangdangan': IconBuildingWarehouse,
  'icon-gongyingshangdangan': IconBuildingFactory2,
  'icon-bumendangan': IconSitemap,
  'icon-xianluguihua1': IconRoute,
  'icon-dingdan': IconClipboardText,
  'icon-shoukuan': IconCash,
  'icon-mendianfeiyong': IconReceipt2,
  'icon-qitafeiyong': IconReceipt,
  'icon-zhuangchetiaobodan': IconTruckLoading,
  'icon-kufangpandian': IconClipboardCheck,
  'icon-huikutiaobodan': IconTruckReturn,
  'icon-tiaoboshenhe': IconCheckupList,
  'icon-caigoujinhuo2': IconShoppingCartPlus,
  'icon-caigoutuihuo2': IconShoppingCartMinus,
  'icon-dinghuo': IconCalendarEvent,
  'icon-qiandao': IconMapPinCheck,
  'icon-kaoqin': IconClockCheck,
  'icon-jiezhang': IconCalculator,
  'icon-chexiao': IconCar,
  'icon-danjuchaxun': IconFileSearch,
  'icon-dingdanguanli': IconClipboardList,
  'icon-dinghuoguanli': IconCalendarCog,
  'icon-caigouguanli': IconShoppingCartCog,
  'icon-cheliangkucun': IconTruck,
  'icon-woderibao': IconCashBanknote,
  'icon-churukuhuizong': IconArrowsExchange,
  'icon-xiaoshoufenxi': IconChartBar,
  'icon-baifangfenxi1': IconChartDots,
  'icon-yixiangkehubaifang': IconUserSearch,
  'icon-wodekaoqin': IconClock,
  'icon-kehuduizhang': IconScale,
  'icon-woyaodinghuo': IconShoppingBag,
  'icon-yixiangkehudangan': IconUserStar,
  'icon-wodeticheng': IconPercentage,
  'icon-shangchengdingdan': IconBasket,
  'icon-kucunpandian': IconListSearch,
  'icon-shouyushou': IconWallet,
  'icon-jiedanpeisong': IconTruckDelivery,
  'icon-lishixiaoshoujilu': IconReportMoney,
  'icon-kaidan1': IconFilePlus,
  'icon-kucunbiandong': IconArrowsTransferUpDown,
  'icon-luxuanshangcheng': IconUsersGroup,
  'icon-xianlufenpei': IconRoute2,
  'icon-tiaomaguanli': IconBarcode,
  'icon-weishangcheng-90': IconDeviceMobile,
  'icon-kucunshangbao': IconFileUpload,
  'icon-qiyejingyinglirun': IconTrendingUp,
  'icon-ICONyouhua-97': IconLayoutBoard,
  'icon-ICONyouhua-96': IconRecycle,
  'icon-a-zhuandanqianshouwancheng': IconFileInvoice,
  'icon-chukukufang': IconPackageExport,
  'icon-chukudan': IconFileExport,
  'icon-rukukufang': IconPackageImport,
  'icon-rukudan': IconFileImport,
  'icon-zhuangche': IconForklift,
  'icon-dingdanqianshou': IconSignature,
  'icon-fangxiaoshenhe': IconRubberStamp,
  'icon-baifangguiji': IconMapRoute,
  'icon-xiaoshoutongji': IconChartHistogram,
  'icon-jiehuanhuo': IconArrowsLeftRight,
  'icon-dinghuohuanhuo': IconCalendarRepeat,
}
