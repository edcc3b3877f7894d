/** What every field control takes. The bound value is its model. */
export interface InputProps {
  /** The label; without one the control takes the whole width. */
  title?: string
  readonly?: boolean
}
