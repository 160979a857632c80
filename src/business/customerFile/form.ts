import { ref, type Ref } from 'vue'
import type { CustomerFile, CustomerFiles, Paper } from '@/api/customerFile'
import type { Power } from '@/api/enterprise'
import { hasMenuRights } from '@/domain/edition'
import { mergeEdit } from '@/domain/mergeEdit'
import { readPower } from '@/store/session'
import { useHelpCode } from '@/use/helpCode'
import { useLoaded } from '@/use/loaded'
import { useNewRecord } from '@/use/newRecord'
import type { Photo } from '@/use/previewPhotos'
import { readAgain } from '@/use/readAgain'
import { useRenaming } from './renaming'

/** The file as it is filled in: the licence is one of its papers, and photos may still be on the phone. */
export type CustomerForm = Omit<CustomerFile, 'image'> & { image: Photo; licence: Photo }

const LICENCE = { typeCode: '001', typeName: '营业执照' }

const papersOf = ({ imageArrayList }: Pick<CustomerFile, 'imageArrayList'>): readonly Paper[] =>
  imageArrayList || []
export const licenceOf = (file: Pick<CustomerFile, 'imageArrayList'>) => {
  const papers = papersOf(file)
  return (papers.find(({ typeCode }) => typeCode === LICENCE.typeCode) ?? papers[0])?.image ?? ''
}

type StoredForm = CustomerForm & { image: string; licence: string }
/** A point counts as new once it comes from this phone. */
const toForm = (file: CustomerFile): StoredForm => ({
  ...file,
  ...{ image: file.image ?? '', licence: licenceOf(file), newLocation: undefined },
})

/** With the addresses of its photos. The papers go back as they came while the licence is the same. */
export function toFile(form: CustomerForm, image: string, licence: string): CustomerFile {
  const { licence: _, ...file } = form
  const imageArrayList =
    licence === licenceOf(form) ? papersOf(form) : licence ? [{ ...LICENCE, image: licence }] : []
  return { ...file, image, imageArrayList }
}

/** What an edit may change: the name, and the place with its address. */
const editable = (power: Power) => ({
  name: !hasMenuRights(power) || power.isModifyCustomerName === 'Y',
  place: power.isModifyLocation === 'Y',
})

const addressOf = (photo: Photo) => (typeof photo === 'string' ? photo : '')

/** What counts as one value of the file. */
const TOGETHER: (keyof CustomerForm)[][] = [
  ['classifyID', 'classifyName'],
  ['domainID', 'domainDesc', 'smallDomainID', 'smallDomainDesc'],
  ['itemcodePriceID', 'itemcodePriceName'],
  ['settlementCustomerId', 'settlementCustomerName'],
  ['address', 'longitude', 'latitude'],
  ['competitorUnit', 'amountByMonth'],
]

interface Options {
  files: CustomerFiles
  /** A new customer as the form begins it. */
  empty: CustomerForm
  /** What a copy doesn't take over. */
  own?: Partial<CustomerForm>
  /** Opens the list where a new customer stands. */
  look(): unknown
  /** Tells who lists customers that there may be a new one. */
  tell(): void
}
export type Mode = 'add' | 'copy' | 'edit'

/** A customer in the making, or one that is changed: what the forms of both generations do alike. */
export function useCustomerForm({ files, empty, own, look, tell }: Options) {
  let mode: Mode = 'add'
  let id = ''
  /** As an edit found it. */
  let opened: CustomerFile | undefined
  const customer: Ref<CustomerForm> = ref(empty)
  const power = readPower()
  const may = ref({ name: true, place: true })
  const renaming = useRenaming()
  const helpCode = useHelpCode(customer)
  const record = useNewRecord({
    key: 'customerDraft',
    name: () => `客户“${customer.value.customerName}”`,
    typed: () => {
      const { image, licence, ...typed } = customer.value
      return { ...typed, image: addressOf(image), licence: addressOf(licence) }
    },
    look,
    tell,
  })

  /** All that a save would overwrite. */
  async function load() {
    const kept = mode === 'edit' ? undefined : record.begin(mode === 'copy' ? `copy ${id}` : '')
    if (kept) customer.value = kept
    else if (mode !== 'add') {
      const [file] = await Promise.all([files.read(id), mode === 'edit' && renaming.look(id)])
      if (mode === 'edit') opened = file
      customer.value = { ...toForm(file), ...(mode === 'copy' && own) }
    }
    return true
  }
  const loaded = useLoaded(load, false, { start: 'manual' })

  return {
    customer,
    power,
    may,
    renaming,
    helpCode,
    loaded,
    open(given: Mode, customerID = '') {
      mode = given
      id = customerID
      if (mode === 'edit') may.value = editable(power)
      return loaded.reload()
    },
    /** What is to be saved, with the addresses of its photos. */
    async toSave(image: string, licence: string): Promise<CustomerFile> {
      let form: StoredForm = { ...customer.value, image, licence }
      if (opened) {
        const now = await readAgain(opened, files.read(id))
        form = mergeEdit(toForm(opened), form, toForm(now), { together: TOGETHER })
      }
      return toFile(form, form.image, form.licence)
    },
    /** Answers false when the user would rather look first whether it was saved already. */
    save: (file: CustomerFile) => (mode === 'edit' ? files.update(file) : record.save(() => files.add(file))),
  }
}
