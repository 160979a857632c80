/*
 * Checks for each kind of master file that saving a form sends back only what its user changed and
 * doesn't overwrite newer values with those it was opened with. FILES tells how a file is opened,
 * read and updated, and one test runs through it step by step. Each step reads the file, opens its
 * form, changes the file behind the form's back, types one field and saves. The file read
 * afterwards must hold both changes. The direct calls borrow the session headers of the signed-in
 * page.
 */
import { expect, test } from './company'

/**
 * Hides the browser's own File type within this module; here it is a plain record of fields.
 */
type File = Record<string, unknown>
const ERP = '/erpnew/account/c/wkxgl31jfc/'
/**
 * Sent as JSON text within the file, not as a list.
 */
const PRICES = JSON.stringify([
  { isInvOrSal: 'I', SalPrice: 9 },
  { isInvOrSal: 'S', SalPrice: 99 },
  { isInvOrSal: 'M', SalPrice: 45 },
])

interface Shared {
  form: string
  /** By which the opener hands over the file. */
  event?: string
  /**
   * The first value of the query also serves as the file's id, so the order of its keys matters.
   */
  read: [path: string, query: File]
  update: string
  /** What somebody else changes while the form is open. */
  theirs: File
  /** What its user types, and where the file that is read has it. */
  label: string
  /**
   * Left out, the typed value isn't looked for in the file that is read back; the other person's
   * change still is.
   */
  name?: string
  typed: string
}

/**
 * What theirs holds must differ from the stored file, or the step fails before anything is typed.
 * It should also keep off the typed field, since a field changed by both couldn't show whose value
 * was kept.
 */
const FILES: Shared[] = [
  {
    form: 'functions/goodsProfile/addGoods?type=edit&id=200007',
    read: [`${ERP}item/selectItemMasterByID`, { id: '200007' }],
    update: `${ERP}item/updateItemMaster`,
    theirs: { priceInfo: PRICES, itemSpec: '新包装' },
    ...{ label: '商品编码', name: 'itemCode', typed: 'JIANG-7' },
  },
  {
    form: 'define/addItem?type=1',
    event: 'itemInfo',
    read: [`${ERP}pubitemMaster/selectItemMasterByID.html`, { id: '200008' }],
    update: `${ERP}pubitemMaster/updateItemMaster.html`,
    theirs: { priceInfo: PRICES, itemWeight: 2 },
    ...{ label: '商品编号', name: 'itemCode', typed: 'NAI-8' },
  },
  {
    form: 'functions/customerProfile/addCustomer?type=edit&id=300003',
    read: [`${ERP}customer/selectCustomerInfoById`, { id: '300003' }],
    update: `${ERP}customer/updateCustomerInfo`,
    theirs: { customerName: '海湾小店', phoneNumber: '13900001111' },
    ...{ label: '老板名称', name: 'boss', typed: '许老板' },
  },
  {
    form: 'define/addCustomer?type=1',
    event: 'customerInfo',
    read: [`${ERP}pubcustomer/selectCustomerInfoById.html`, { id: '300004' }],
    update: `${ERP}pubcustomer/updateCustomerInfo.html`,
    theirs: { customerName: '鹭岛小店', phoneNumber: '13900002222' },
    ...{ label: '老板名称', name: 'boss', typed: '许老板' },
  },
  {
    form: 'define/addWarehouse?type=1',
    event: 'defineDetail',
    read: [`${ERP}wareHouseDefineVue/wareHouseDetail.html`, { id: '401' }],
    update: `${ERP}wareHouseDefineVue/updateWareHouse.html`,
    theirs: { warehouseName: '新总仓', isOverOut: 'Y' },
    ...{ label: '备注', name: 'remark', typed: '周日不收货' },
  },
  {
    form: 'define/addSalesman?type=1',
    event: 'info',
    read: ['/Account/userDefineVue/selectUserByIDForNewMobile.html', { userID: '1002' }],
    update: '/Account/userDefineMobile/updateUserForNewMobile.html',
    theirs: { userName: '林新名', domainID: '14' },
    ...{ label: '电话', name: 'phone', typed: '13900003333' },
  },
  {
    form: 'define/addDepartment?type=1',
    event: 'defineDetail',
    read: [
      `${ERP}Account/departmentDefineVue/selectDepartmentUserAndBrands.html`,
      { departmentID: 'D1', departmentName: '业务部' },
    ],
    update: `${ERP}Account/departmentDefineVue/updateDepartment.html`,
    theirs: { brandID: '1002' },
    ...{ label: '部门名称', typed: '销售部' },
  },
  {
    form: 'define/supplierProfileDetail?type=1',
    event: 'defineDetail',
    read: [`${ERP}Account/supplierDefineVue/selectSupplierList.html`, { keyWords: '山泉里' }],
    update: `${ERP}Account/supplierDefineVue/updateSupplierInfo.html`,
    theirs: { customerName: '山泉里水业厦门公司', phoneNumber: '0592-5500000' },
    ...{ label: '联系人', name: 'boss', typed: '许经理' },
  },
  {
    form: 'intention/addIntentionCustomer?type=1',
    event: 'customerInfo',
    read: [`${ERP}intentioncustomer/selectIntentionCustomerDetail.html`, { id: '7001' }],
    update: `${ERP}intentioncustomer/updateIntentionCustomerInfo.html`,
    theirs: { remark: '周三再去', phoneNumber: '13900004444' },
    ...{ label: '职务', name: 'post', typed: '店长' },
  },
]

test('whoever saves a file leaves what somebody else has changed meanwhile', async ({ page, company }) => {
  // All the forms are gone through in a single test, hence the long limit.
  test.setTimeout(180_000)
  // Somebody else is played with the same session.
  let headers: Record<string, string> = {}
  // Must listen before the sign-in. Requests lacking either header are passed over, and later ones
  // replace the earlier values, so the newest session is used.
  page.on('request', (request) => {
    const { 'x-cookie': cookie, 'auth-uuid': uuid } = request.headers()
    if (cookie && uuid) headers = { 'x-cookie': cookie, 'auth-uuid': uuid }
  })
  await company.signIn(page, 'boss')
  // The path's leading slash is dropped before it is joined to company.url. The path is also given
  // to expect, so that a failure names the call.
  const call = async (path: string, data: File) => {
    const answer = await (await page.request.post(company.url + path.slice(1), { headers, data })).json()
    expect(answer, path).toMatchObject({ code: 0 })
    return answer.data
  }

  for (const { form, event, read, update, theirs, label, name, typed } of FILES)
    await test.step(form, async () => {
      const [path, query] = read
      const fetchFile = async () => {
        // The answer may be one file or a list of them: flat() makes [file] of both, and the first
        // is taken.
        const [file] = [await call(path, query)].flat()
        // Later parts win: the id from the query is only a fallback for files that bring none. For
        // { userID: '1002' } it is '1002'.
        return { id: Object.values(query)[0], ...query, ...file }
      }
      const opened = await fetchFile()
      // The fields are given twice, at the top and under info, so that one payload suits openers
      // of either shape.
      const payload = JSON.stringify({ ...opened, info: opened })
      // Runs as text inside the page, where navigateTo exists. The file is emitted once the new
      // page is there, as its opener would do.
      await page.evaluate(`navigateTo('/pages/${form}').then((page) => page.emit('${event}', ${payload}))`)
      const view = page.locator(`[data-route="pages/${form.split('?')[0]}"]`)
      // The form has to be open before the file changes, or it could start from the new values and
      // the test would prove nothing.
      await view.getByLabel(label).waitFor()

      await call(update, { ...opened, supplierId: opened.id, ...theirs })
      const changed = await fetchFile()
      // Makes sure that the other change really arrived; without it the last comparison would pass
      // for a form that overwrites nothing new.
      expect(changed).not.toEqual(opened)

      await view.getByLabel(label).fill(typed)
      // The wait is set up before the tap, and the file is read again only after the update was
      // answered.
      const saving = page.waitForResponse((response) => response.url().includes(update))
      await view.getByRole('button', { name: '提交' }).tap()
      await saving
      // Compares the whole file, so a field that went back to its old value fails as surely as a
      // lost entry.
      expect(await fetchFile()).toEqual({ ...changed, ...(name && { [name]: typed }) })
      await expect(view).toHaveCount(0)
    })
})
