/*
 * Asks for permissions as on an Android phone, and reads the shared explanation at the very moment
 * of the question.
 */
import { expect, test, vi } from 'vitest'
import { askPermission, explainPermissions, explanation } from './permissions'

vi.mock('./device', () => ({ isNative: true, isIos: false }))

test('a permission is explained while the phone asks, unless the user has just refused it', async () => {
  explainPermissions({ camera: { title: '相机', text: '' }, location: { title: '位置', text: '' } })
  const told = async (name: string, state: string) => {
    let title: string | undefined
    await askPermission(name, async () => {
      title = explanation.value?.title
      return state
    })
    expect(explanation.value).toBeUndefined()
    return title
  }
  expect(await told('camera', 'denied')).toBe('相机')
  // Refused one line above, so nothing is shown now.
  expect(await told('camera', 'denied')).toBeUndefined()
  expect(await told('location', 'granted')).toBe('位置')
  // The location's answer has replaced the noted refusal, so the camera is explained again.
  expect(await told('camera', 'granted')).toBe('相机')
})
