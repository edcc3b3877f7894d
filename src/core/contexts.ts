import type { InjectionKey } from 'vue'
import type { DataRecord } from './types'

/** What hosts a view. A component never reaches for its parent: it injects one of these three. */
export interface CardHost {
  /** The card that the page shows; a cell inside a card has none of its own. */
  readonly cardName?: string
  /** Closes the window that holds the view; on a page of its own it has none. */
  readonly close?: () => void
  /** The window closes only once this has answered true. */
  readonly beforeClose?: (mayClose: () => boolean | Promise<boolean>) => void
}

/** The details screen, for its specification view, blocks and commands. */
export interface DetailsScreen {
  /** Stores the record, with these names and values added to the request's address. Rejects with the failure. */
  processSave: (urlParameters?: DataRecord) => Promise<void>
  /** While set, Save does nothing. */
  networkActivity: boolean
  /** While set, the foot bar is covered. */
  loading: boolean
  /** Titles of the child schemas whose editors are locked. */
  disableChildTemplateSchemata: string[]
  /**
   * How often Save was refused because of faulty fields. Until the first time, forms don't complain about fields of a
   * new record that nobody has touched; each time they show all messages and bring the first into view.
   */
  readonly refusedSaves: number
  /** Save waits for this, as for a picture that is still being sent, and stores nothing if it fails. */
  waitFor: (work: Promise<unknown>) => void
  /** Scrolls to the block of that title. */
  showBlock: (title: string) => void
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
  /** Fields that show what the record doesn't hold yet, as a query with half a condition. Until then it isn't saved. */
  unfinished: Set<string>
}

/** One field's place in a form, for its control. */
export interface FieldCell {
  /** The element with the field's messages, while there are any. */
  readonly messagesId?: string
  /** Set by a control whose list stands elsewhere on the page: who is in there has not left the field. */
  hasOpenList?: boolean
}

export const cardHostKey: InjectionKey<CardHost> = Symbol('card host')
export const detailsScreenKey: InjectionKey<DetailsScreen> = Symbol('details screen')
export const formKey: InjectionKey<FormContext> = Symbol('form')
export const fieldCellKey: InjectionKey<FieldCell> = Symbol('field cell')
