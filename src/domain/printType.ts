/** The server's print template family of each bill type that can be printed remotely or on a dot-matrix printer. */
const PRINT_TYPES: Record<string, string> = {
  CGD: 'PIN',
  CGT: 'PON',
  XSD: 'SIN',
  HHD: 'HH',
  HDD: 'HHD',
  DHD: 'DH',
  PHD: 'PPDH',
  XSY: 'OI',
  XST: 'SON',
  XTY: 'OO',
  PKD: 'CK',
  DBD: 'MV',
  CHDD: 'EHD',
  CHD: 'CHDN',
  ZHD: 'ZHLD',
  BSD: 'BSD',
  JHD: 'JHD',
  JRD: 'JRD',
  SYSD: 'SKD',
  SQKD: 'SKDN',
  FX: 'FX',
}

export const getPrintType = (billType = ''): string | undefined =>
  Object.hasOwn(PRINT_TYPES, billType) ? PRINT_TYPES[billType] : undefined
