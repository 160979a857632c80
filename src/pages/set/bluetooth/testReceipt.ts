import type { Printer } from '@/domain/print/printer'

/** Shows that the printer works, and how wide its paper is. */
export const printTest = (printer: Printer) =>
  printer
    .printTextFill('示例便利店 001')
    .newLine()
    .fillText('*')
    .newLine()
    .printTextFill('示例食杂店')
    .newLine()
    .printTextFill('销售单', '*')
    // A printer keeps a line until it ends.
    .newLine()
