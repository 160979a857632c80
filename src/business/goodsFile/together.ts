/** What counts as one value of a goods when somebody else has changed it, too. */
export const TOGETHER = [
  ['itemBrandID', 'itemBrandName'],
  ['brandID', 'brandName', 'itemTypeID', 'itemTypeName'],
  ['itemWeight', 'weightUnitCode'],
  ['validDays', 'validName'],
] as const
