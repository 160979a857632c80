/*
 * Checks that toFile compares the given licence with the one among the papers, not with the form's
 * own field, and makes a new list only when they differ.
 */
import { expect, test } from 'vitest'
import { toFile, type CustomerForm } from './form'

const licence = { typeCode: '001', typeName: '营业执照', image: 'old' }
const permit = { typeCode: '002', typeName: '食品经营许可证', image: 'permit' }
const form = { customerName: '海湾', imageArrayList: [licence, permit], image: '', licence: 'old' }

test.each([
  ['the same licence leaves the papers alone', 'old', [licence, permit]],
  ['another one takes their place', 'new', [{ ...licence, image: 'new' }]],
  ['none empties them', '', []],
])('%s', (_, address, imageArrayList) => {
  // `licence` belongs to the form alone and must not reach the file.
  expect(toFile(form as CustomerForm, 'front', address)).toEqual({
    customerName: '海湾',
    image: 'front',
    imageArrayList,
  })
})
