/*
 * Runs unitComplaint over sets of units and compares the message alone, not the field it names,
 * then checks what usedUnits fills in and empties.
 */
import { expect, test } from 'vitest'
import { unitComplaint, usedUnits } from './goodsUnits'

const of = (unit: string, inv: string, sal = '', conversion = '', mid = '', midConversion = '') => ({
  ...{ unit, invUnitName: inv, salUnitName: sal, conversion, midUnitName: mid, midConversion },
})

// The first check that fails gives the message. Three units with an empty large conversion have no
// message of their own: 6 is then not below the large one, which brings up the same words as 24
// against 24.
test.each([
  [of('2', '瓶', '箱', '24'), undefined],
  [of('3', '瓶', '箱', '24', '提', '6'), undefined],
  [of('2', '瓶', '瓶', '24'), '大小单位名称一样时,转换比必须为1'],
  [of('2', '瓶', '箱', '1'), '转换比为1时,大小单位名称必须一样'],
  [of('2', '瓶', '箱', '0'), '请输入单位转换比'],
  [of('2', '瓶', '箱 1', '24'), '请输入正确的单位名称'],
  [of('3', '瓶', '箱', '24', '提', '24'), '中单位转换比不能大于大单位转换比'],
  [of('3', '瓶', '箱', '', '提', '6'), '中单位转换比不能大于大单位转换比'],
  [of('3', '瓶', '箱', '24', '提', '1'), '中单位转换比必须大于1且不能大于大单位转换比的正整数'],
  // A middle unit that nobody sees any more stops nothing.
  [of('2', '瓶', '箱', '24', '瓶', '99'), undefined],
])('%j', (units, complaint) => expect(unitComplaint(units)?.[1]).toBe(complaint))

test('a single unit is the large one, too, and leaves no other', () => {
  expect(usedUnits(of('1', '瓶', '箱', '24', '提', '6'))).toEqual({
    ...{ unit: '1', invUnitName: '瓶', salUnitName: '瓶', conversion: 1, midUnitName: '', midConversion: '' },
  })
})
