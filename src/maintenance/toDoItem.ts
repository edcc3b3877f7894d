/** Something to do on a work order. */
export interface ToDoItem {
  toDoItemId: number
  workOrderId: number
  name: string
  /** Null while it is open. */
  completedDate: Date | string | null
}
