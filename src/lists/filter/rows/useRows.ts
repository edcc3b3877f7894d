import { shallowRef, type Ref } from 'vue'

/** A list whose rows keep their keys while others come and go, so that what is being typed stays in its row. */
export function useRows<Row>(model: Ref<Row[]>, newRow: () => Row) {
  let lastKey = 0
  const withKey = (row: Row) => ({ key: ++lastKey, row })
  const rows = shallowRef(model.value.map(withKey))

  function set(changed: typeof rows.value) {
    rows.value = changed
    model.value = changed.map(({ row }) => row)
  }

  return {
    rows,
    add: () => set([...rows.value, withKey(newRow())]),
    // By its key: a field reports what was typed when it goes away, and its row may be gone by then.
    change: (key: number, row: Row) => set(rows.value.map((one) => (one.key === key ? { key, row } : one))),
    remove: (key: number) => set(rows.value.filter((one) => one.key !== key)),
  }
}
