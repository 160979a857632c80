import type { Ref } from 'vue'
import { findAddress } from '@/api/visits'
import type { RecordField } from '@/components/recordField'
import type { Point } from '@/platform/location'
import { markPlace } from '@/runtime/stack'
import { getLocationToGaode } from './location'

/** A point on the map as a record holds it. */
export interface Placed {
  longitude?: string | number
  latitude?: string | number
  /** "Y" tells the server that the point comes from this phone. */
  newLocation?: string
}

/**
 * The address of a record that is being filled in, with a button that finds it. What was typed stays when the point has
 * no address, and when `mayReplace` says no.
 */
export function useAddressField<K extends string, R extends Placed & Partial<Record<K, unknown>>>(
  record: Ref<R>,
  name: K,
  mayReplace?: () => Promise<boolean | undefined>,
) {
  // With what the user has typed meanwhile.
  const change = (fields: object) => (record.value = { ...record.value, ...fields })

  async function locate() {
    const isStillHere = markPlace()
    let address = ''
    await getLocationToGaode(async (fix: Point) => {
      change({ longitude: fix.lng, latitude: fix.lat, newLocation: 'Y' })
      address = await findAddress(fix).catch(() => '')
    })
    if (!address) return
    const isAsked = record.value[name] && mayReplace
    if (!isAsked || (isStillHere() && (await mayReplace()))) change({ [name]: address })
  }

  return {
    locate,
    /** Where an address counts with its point only: it stands there once there is one, and goes with it. */
    pointed: (
      empty: string,
    ): Pick<RecordField<string>, 'limit' | 'placeholder' | 'isHidden' | 'cleared' | 'button'> & {
      kind?: 'fixed'
    } => ({
      ...(record.value.longitude ? { limit: 200 } : { kind: 'fixed', isHidden: true, placeholder: empty }),
      cleared: () => change({ longitude: '', latitude: '' }),
      button: { text: '定位', run: locate },
    }),
  }
}
