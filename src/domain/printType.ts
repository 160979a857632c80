import type { ByBillType } from './bill/billType'

/**
 * The server's print template family of each bill type that can be printed remotely or on a dot-matrix printer; the
 * others go only to the receipt printer.
 */
const PRINT_TYPES: ByBillType<string | undefined> = {
  CGD: 'PIN',
  CGT: 'PON',
  XSD: 'SIN',
  HHD: 'HH',
  HDD: 'HHD',
  DHD: 'DH',
  XSY: 'OI',
  XST: 'SON',
  XTY: 'OO',
  PKD: 'CK',
  DBD: 'MV',
  CHDD: 'EHD',
  CHD: 'CHDN',
  ZHD: 'ZHLD',
  JHD: 'JHD',
  JRD: 'JRD',
  FX: 'FX',
  DH: undefined,
  FYD: undefined,
  JOD: undefined,
  FHD: undefined,
  FOD: undefined,
  TZD: undefined,
  CXD: undefined,
  WLTF: undefined,
  WLHS: undefined,
  // Collections are printed by their kind: money in advance, or for a debt.
  SKD: undefined,
  SKJ: undefined,
  SYSD: 'SKD',
  SQKD: 'SKDN',
  // Orders of a brand, and goods lost or spoilt.
  PHD: 'PPDH',
  BSD: 'BSD',
}

export const getPrintType = (billType = ''): string | undefined =>
  Object.hasOwn(PRINT_TYPES, billType) ? PRINT_TYPES[billType] : undefined
