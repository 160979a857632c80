import { ref } from 'vue'

/** Set while something that concerns more than one page is loading. */
export const loading = ref(false)

export function showLoading(isLoading: boolean) {
  loading.value = isLoading
}
