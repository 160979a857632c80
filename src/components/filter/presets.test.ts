/*
 * Feeds criteria through `completeCriterion` row by row and checks which catalogue entry fills
 * them and which side wins, the page or the catalogue.
 */
import { expect, test } from 'vitest'
import type { Criterion } from '@/domain/filterCriteria'
import { completeCriterion } from './presets'

const options = [{ value: 'X', text: '自有' }]
/**
 * Ties an expectation to the last part of the path only, whatever stands before the slash.
 */
const path = (end: string) => expect.stringMatching(new RegExp(`/${end}$`))

// Each row holds a title, the key, the page's criterion and the part of the result that matters.
// None of the criteria has a `prop`, so the key is what the catalogue is searched by.
test.each<[string, string, Criterion, object]>([
  [
    'an id goes before a family',
    'salesman',
    { type: 'select', commonName: 'salesman' },
    { url: path('selectUserListForVue'), isNewQuery: true },
  ],
  [
    'a family serves other ids',
    'handle',
    { type: 'select-radio', commonName: 'salesman' },
    { url: path('selectUserInfoComboListWithPage.html'), submitText: '业务员' },
  ],
  [
    'stock is taken in one warehouse',
    'inventWarehouse',
    { type: 'select', commonName: 'warehouse', isMultiple: true },
    { isMultiple: false },
  ],
  [
    'the page keeps its label, not its path',
    'customerClassify',
    { type: 'select', submitText: '类别', url: '/own' },
    { submitText: '类别', url: path('selectCustomerTypeComboList.html') },
  ],
  [
    'areas are a list or a tree',
    'domainList',
    { type: 'tree-select', isMultiple: true },
    { url: path('selectDomainTreeList'), isMultiple: false, checkStrictly: true },
  ],
  [
    'any other tree is all the page’s own',
    'salesman',
    { type: 'tree-select', url: '/own' },
    { url: '/own', submitText: '' },
  ],
  ['own options win', 'clearStatus', { type: 'radio', options }, { options, submitText: '清欠状态' }],
  [
    'but not over the print states',
    'isPrintEd',
    { type: 'radio', options },
    { options: [{ text: '全部' }, { text: '已打印' }, { text: '未打印' }] },
  ],
])('%s', (_, key, criterion, expected) => {
  // Properties not named are ignored, but arrays must agree in length: the print states have to be
  // exactly three.
  expect(completeCriterion(criterion, key)).toMatchObject(expected)
})
