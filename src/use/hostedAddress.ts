import { baseUrl } from '@/common/request'
import { appVersion, statusBarHeight } from '@/platform/device'
import { readStored } from '@/platform/storage'
import { readUser, readUserType } from '@/store/session'

type Fields = Record<string, string | number | undefined>

/** `path` ends where the fields begin: they belong to the hosted page's own route, mostly behind "#". */
const address = (path: string, fields: Fields) =>
  baseUrl() +
  path +
  Object.entries(fields)
    .map(([name, value = '']) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
    .join('&')

/** A new number each time keeps a page from being taken out of a cache. */
const anyNumber = () => Math.floor(Math.random() * 100)

export const mallAddress = () =>
  address('/korvimall/#/?', {
    kv: anyNumber(),
    userName: readUser()?.accountName,
    statusBarHeight: statusBarHeight(),
  })

export const microShopAddress = () =>
  address(`/korvimallsingle/?kv=${Date.now()}#/?`, {
    userName: readUser()?.accountName,
    statusBarHeight: statusBarHeight(),
  })

export const assistantAddress = () =>
  address('/erpReport/#/ai?', {
    navHeight: statusBarHeight(),
    userName: readUser()?.userName,
    appVersion: appVersion(),
    timestamp: Date.now(),
  })

export const schoolAddress = () =>
  address(`/korvischool/?kv=${Date.now()}#/?`, {
    userName: readUser()?.accountName,
    statusBarHeight: statusBarHeight(),
    appVersion: appVersion(),
  })

/** A page of the training site. */
export const lessonAddress = (name: 'videoList' | 'details' | 'poster', options: Fields) =>
  address(`/korvischool/#/pages/business/${name}?`, {
    kv: Date.now(),
    userName: readUser()?.accountName,
    statusBarHeight: statusBarHeight(),
    ...options,
  })

/** The report pages know the user by the uuid of his login. It is for our own server alone. */
const reportFields = () => ({
  kv: anyNumber(),
  uuid: readStored<{ uuid?: string }>('loginInfo')?.uuid,
  statusBarHeight: statusBarHeight(),
  appVersion: appVersion(),
})

export const chartsAddress = () => address('/erpReport/#/home?', reportFields())

export const visitTraceAddress = () =>
  address('/erpReport/#/visit/visitList?', { ...reportFields(), userTypeCode: readUserType() })

export const customerMapAddress = (options: Fields) =>
  address('/erpReport/#/home?', { ...reportFields(), timesTemp: Date.now(), ...options })

export const salesStatisticsAddress = (options: Fields) =>
  address('/erpReport/#/home?router=reportForms/product/list&', {
    ...reportFields(),
    timesTemp: Date.now(),
    from: 'menu',
    ...options,
  })
