import type { InjectionKey } from 'vue'
import type { DataRecord, DataValue } from './types'

/** What hosts a view. A component never reaches for its parent: it injects one of these. */
export interface CardHost {
  /** The card that the page shows; a cell inside a card has none of its own. */
  readonly cardName?: string
  /** The view stands beside others, as beside a list: there it stays when its work is done. */
  readonly isCell?: boolean
  /** Closes the window that holds the view; on a page of its own it has none. */
  readonly close?: () => void
  /**
   * The window closes, or the next record takes the place of this one, only once this has answered true. Returns what
   * takes the question back.
   */
  readonly beforeClose?: (mayClose: () => boolean | Promise<boolean>) => () => void
  /** The window stays when the page behind it changes. */
  readonly outlivesPage?: boolean
}

/** The details screen, for its specification view, blocks and commands. An editor inside it with a Save of its own hides it. */
export interface DetailsScreen {
  /** The record as it was read or saved last, without what has been typed since. */
  readonly original: DataRecord
  /** Adds to the record what a view has read or worked out: it is saved along, and doesn't count as typed. */
  fillIn: (values: DataRecord) => void
  /** For a command that changes the record for the person: from now on, that counts as typed. */
  beginChanges: () => void
  /** Stores the record, as it then shows. Rejects with the failure. */
  processSave: (request?: SaveRequest) => Promise<void>
  /** Before a block stores the record itself: takes over what others have changed since it was read. */
  catchUp: () => Promise<void>
  /**
   * What others have changed since the person has seen the record, in words. From then on that shows, and whoever asks has
   * to say it: the next Save doesn't.
   */
  findNews: () => Promise<unknown[]>
  /** Whether others' last change of this field was said in that way. */
  hasTold: (field: string) => boolean
  /** Does what the person's Save does, if anything is to be saved. Resolves to whether nothing is left. */
  saveChanges: () => Promise<boolean>
  /** From now on the person's Save also stores this. Returns what takes that back. */
  saveAlong: (data: OwnData) => () => void
  /** The person can only look at the record. */
  readonly isReadonly: boolean
  /** While set, Save does nothing. */
  networkActivity: boolean
  /** While set, the foot bar is covered. */
  loading: boolean
  /** Titles of the child schemas whose editors are locked. */
  disableChildTemplateSchemata: string[]
  /** Scrolls to the block of that title. */
  showBlock: (title: string) => void
}

/** What a block keeps beside the record. */
export interface OwnData {
  /** Rejects with the failure, which the screen shows. */
  save: () => Promise<void>
  hasChanges: () => boolean
  /** Whoever leaves is asked by the block itself. */
  asksItself?: boolean
}

/** What a view changes in the request that stores its record. */
export interface SaveRequest {
  /** Names and values that are added to the address. */
  urlParameters?: DataRecord
  /** Sends another request in its place, and resolves with the record as the service has stored it. */
  send?: (record: DataRecord) => Promise<DataRecord>
}

/** Whoever saves what a form edits, for the form and its controls. */
export interface FormHost {
  /**
   * How often Save was refused because of faulty fields. Until the first time, forms don't complain about fields of a
   * new record that nobody has touched; each time they show all messages and bring the first into view.
   */
  readonly refusedSaves: number
  /**
   * Save waits for this, as for a picture that is still being sent. If it fails, also before that, one Save says so and
   * stores nothing. Newer work of the same field takes its place.
   */
  waitFor: (work: Promise<unknown>, field?: unknown) => void
  /**
   * Fields and forms whose entries can't be stored as they stand. They say so here by themselves, and until it is mended
   * nothing is saved, whatever the host looks at.
   */
  readonly faulty: Set<unknown>
  /** From now on the host's Save also stores this. Returns what takes that back. */
  saveAlong: (data: OwnData) => () => void
  /** The person may not save: all forms are locked. */
  readonly isReadonly: boolean
  /**
   * Each save takes this step right before it sends the record, which by then holds what others have changed. If that
   * fails, nothing is stored. Returns what takes the step back.
   */
  beforeSending: (step: () => Promise<unknown>) => () => void
}

/** The form, for its controls. */
export interface FormContext {
  /**
   * The record has no key yet, so that controls may fill in what it lacks. Into a stored record they write only what
   * the person changes.
   */
  readonly isNew: boolean
  /** By field. A control may add messages of its own, which stay until the next change of the record. */
  validationErrors: Record<string, string[]> | null
  /** Fields whose entry can't be stored as it stands, as a query with half a condition. Until then nothing is saved. */
  unfinished: Set<string>
  /** The places of its fields, by their names. */
  cells?: Map<string, FieldCell>
  /** What people call the field. */
  titleOf?: (field: string) => string | undefined
}

/** One field's place in a form, for its control. */
export interface FieldCell {
  /** The element with the field's messages, while there are any. */
  readonly messagesId?: string
  /** The record can't be saved without it. */
  readonly isRequired?: boolean
  /** Set by a control whose list stands elsewhere on the page: who is in there has not left the field. */
  hasOpenList?: boolean
  /** What the control shows for a value, where that is not the value itself; nothing for one that it doesn't know. */
  nameOf?: (value: DataValue) => string
  /** Set by a control that offers nothing before this other field of the record is filled. */
  neededFirst?: string
  /**
   * Why entries can't be stored, in words for the person, by the control that says so. Without words, the person is still
   * on the way to what is missing: nothing is amiss yet, and nothing is saved.
   */
  readonly faults: Map<unknown, string>
  /** No form shows its messages: the frame of the control does. */
  readonly standsAlone?: boolean
}

export const cardHostKey: InjectionKey<CardHost> = Symbol('card host')
export const detailsScreenKey: InjectionKey<DetailsScreen | undefined> = Symbol('details screen')
export const formHostKey: InjectionKey<FormHost> = Symbol('form host')
export const formKey: InjectionKey<FormContext> = Symbol('form')
/**
 * Around forms whose records are stored though they have no key, as default values and settings: what stands there was
 * chosen by somebody, and no control fills in anything by itself.
 */
export const storedKey: InjectionKey<true> = Symbol('stored')
export const fieldCellKey: InjectionKey<FieldCell | undefined> = Symbol('field cell')
/** Inside a table. A field there hands on its value with every key: it is gone once its row is out of sight. */
export const gridKey: InjectionKey<true> = Symbol('grid')
/** The level of the headings of blocks, below that of what holds them: 2 on a page, 3 in a window. */
export const headingLevelKey: InjectionKey<number> = Symbol('heading level')
