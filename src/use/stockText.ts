import { readPower } from '@/store/session'

/** Stock figures as the user may see them: those of vehicles are kept from some. `isOpen`: every user may see this one. */
export function useStockText() {
  const isHidden = readPower().isAllowShowVehicleInv === 'N'
  return <T extends string | number>(figure?: T, isOpen?: boolean): T | '**' | undefined =>
    isHidden && !isOpen && figure !== undefined && figure !== '' ? '**' : figure
}
