import { isNative } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { confirm } from '@/runtime/modal'

/** After a refused permission: says what it is for, and opens the app's page in the phone's settings. */
export async function offerSettings(text: string): Promise<void> {
  if (!(await confirm({ text, confirmText: '前往开启' }))) return
  if (!isNative) return toast('请在浏览器的网站设置中允许该权限，然后重试', 3000)
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  await NativeSettings.open({
    optionAndroid: AndroidSettings.ApplicationDetails,
    optionIOS: IOSSettings.App,
  })
}
