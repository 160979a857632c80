import { records } from './masterRecords'

export const listUsers = records('common/selectUserInfoComboListWithPage.html')

export const listDepartments = records('common/selectDepartmentInfoComboList.html')
