import { ref, shallowRef } from 'vue'

export type FetchStatus = 'loading' | 'success' | 'error'

/**
 * A store's list of records that are only looked things up in: read anew at each start-up, null after a failure, so
 * that a look-up then answers as for an empty list. Lists of one store may share its status, and two ways to read may
 * fill the same list.
 */
export function referenceList<Item>(
  read: () => Promise<Item[]>,
  status = ref<FetchStatus>('loading'),
  items = shallowRef<Item[] | null>([]),
) {
  async function fetch() {
    status.value = 'loading'
    try {
      items.value = await read()
      status.value = 'success'
    } catch (failure) {
      items.value = null
      status.value = 'error'
      throw failure
    }
  }

  return { items, status, fetch }
}
