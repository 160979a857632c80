/** Editions above 99 give rights for each menu; in older ones settings decide, and whose a record is. */
export const hasMenuRights = ({ enterpriseVersion }: { enterpriseVersion?: number }) =>
  Number(enterpriseVersion) > 99
