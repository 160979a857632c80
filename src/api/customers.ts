import { records } from './masterRecords'

export const listLabels = records('common/selectLabelList.html')
