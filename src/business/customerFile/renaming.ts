import { ref } from 'vue'
import { fetchCustomerBalance } from '@/api/customerFile'
import { unlessLost } from '@/common/request'
import { confirm } from '@/runtime/modal'

/** Whoever owes money, or has paid in advance, isn't renamed unasked: his papers carry the old name. */
export function useRenaming() {
  const hasBalance = ref(false)
  return {
    hasBalance,
    async look(id: string) {
      const balance = await fetchCustomerBalance(id).catch(unlessLost(undefined))
      hasBalance.value = !!(Number(balance?.customerArrearAmt) || Number(balance?.customerPrePayAmt))
    },
    ask: async () =>
      !!(await confirm({
        title: '提示',
        text: '此客户还有欠款或预收未处理，确认要修改客户名称？',
        closeOnOverlay: false,
      })),
  }
}
