import type { Schema } from '../../core/schema'
import type { ViewDefinition } from '../../core/views'

/** A list of records that hold for the whole customer, as its currencies. */
interface ListSection extends ViewDefinition {
  name: 'content-list'
  title: string
}

/** Its fields go by the keys of the settings. */
export interface FormSection {
  name: 'content-form' | 'AccountingSettings'
  title: string
  schema: Schema
}

export type SettingsSection = ListSection | FormSection

export const isForm = (section: SettingsSection): section is FormSection => section.name !== 'content-list'
