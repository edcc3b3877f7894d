/** What a component doesn't declare goes to its element. These are the attributes that we hand on in this way. */
type Attribute =
  | ('id' | 'role' | 'title' | 'dataTitle' | 'tabindex' | 'inert' | 'rel' | 'autofocus' | 'novalidate')
  | ('placeholder' | 'inputmode' | 'enterkeyhint' | 'autocomplete' | 'autocapitalize' | 'autocorrect' | 'spellcheck')
  | ('min' | 'max' | 'step' | 'rows')

declare module 'vue' {
  interface AllowedComponentProps extends Partial<Record<Attribute, unknown>> {}
  /** Vue's own list lacks these. */
  interface HTMLAttributes {
    [data: `data-${string}`]: unknown
    popover?: 'auto' | 'manual'
    onPointerdownCapture?: (event: PointerEvent) => void
  }
}

export {}
