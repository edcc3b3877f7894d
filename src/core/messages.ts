import { reactive } from 'vue'
import { LostAnswer } from './api/LostAnswer'
import { NotWanted } from './api/NoAnswer'
import { constants } from './constants'
import type { ApiError } from './types'
import { isRecord } from './values'

export type ToastType = 'error' | 'warning' | 'success' | 'neutral'

export interface Toast {
  id: number
  /** The id of the first toast, when the same is said again: on screen it stays one and the same. */
  firstId?: number
  type: ToastType
  text: string
  /** Shown as a list below the text. */
  reasons: string[]
  /** Makes it a banner along the top edge, which a tap closes. */
  onClick?: () => void
  /** It holds until it is closed or something else is said, however long that takes. */
  stays?: boolean
  /** It tells what has come of something done: neither a success after it nor another screen makes that untrue. */
  isReport?: boolean
  /** How many hold it: it stays until none of them does. */
  holders?: number
}

export interface Question {
  id: number
  title: string
  message: string
  confirm: string
  /** An alert has no such button. */
  cancel?: string
  /** People mostly want what it asks. Else the safe answer, to leave all as it is, is the easy one. */
  isConfirmMain?: boolean
  answer: (confirmed: boolean) => void
}

/** How long a short toast stays, in milliseconds. */
export const TOAST_DURATION = 6000
export const BANNER_DURATION = 5000

/** More banners would keep the toolbar covered for long, and what they announce can be found without them. */
export const BANNERS_AT_ONCE = 5

/** Every toast from its showing to its closing, oldest first; the screen decides how many show at once. */
export const toasts = reactive<Toast[]>([])

/** Alerts and questions that wait for the user; the first one shows. */
export const questions = reactive<Question[]>([])

let lastId = 0

export function closeToast(id: number) {
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index >= 0) toasts.splice(index, 1)
}

const isOutcome = ({ type, onClick, holders }: Toast) => type !== 'neutral' && !onClick && !holders
const closeAll = (closed: Toast[]) => closed.forEach(({ id }) => closeToast(id))

/** What the last action came to, which a new one makes old. */
export const closeOutcomes = () => closeAll(toasts.filter(isOutcome))

/** The last message of the screen that the client is about to leave by itself. */
let lastOfScreen: number | undefined

/** The client leads elsewhere. What it says from now on is for the screen that comes. */
export const beginLeaving = () => void (lastOfScreen = lastId)

/** The way elsewhere has ended. What a screen has warned of goes with it, unless the person is still there. */
export function endLeaving(hasLeft: boolean) {
  const last = lastOfScreen ?? lastId
  lastOfScreen = undefined
  if (!hasLeft) return
  for (const { id, type, isReport } of [...toasts]) {
    if (id <= last && !isReport && (type === 'error' || type === 'warning')) closeToast(id)
  }
}

let clearings = 0

/** For a sign-out: what was said to one person, or waits to be, is not for the next. */
export function clearMessages() {
  clearings++
  toasts.length = 0
  while (questions.length) answerQuestion(false)
}

export function answerQuestion(confirmed: boolean) {
  questions.shift()?.answer(confirmed)
}

interface ConfirmOptions {
  confirmButtonText?: string
  cancelButtonText?: string
  isConfirmMain?: boolean
  /** Answers in place of the person, once there is nothing left to ask. */
  settled?: Promise<boolean>
}

const { UNEXPECTED_ERROR, VALIDATION_FAILED } = constants.Strings.Messages.System
const REASONS = 'Your request could not be completed for the following reasons:'

/** Whether one message says nothing that the other doesn't. */
const isWithin = (one: Pick<Toast, 'text' | 'reasons'>, other: Pick<Toast, 'text' | 'reasons'>) =>
  [one.text, ...one.reasons].every((words) => [other.text, ...other.reasons].includes(words))

function show(type: ToastType, text: string, callback?: () => void, reasons: string[] = [], stays = false) {
  // Once something has worked, what was said before holds no more.
  if (type === 'success') closeAll(toasts.filter((toast) => isOutcome(toast) && !toast.isReport))
  // Said again, as after each try without a connection, it takes the place of the first time. So it does where several
  // have failed for one reason, and only some of them say at what.
  const news = { type, text, reasons, stays }
  const said = toasts.find(
    (toast) => toast.type === type && !toast.onClick && (isWithin(toast, news) || isWithin(news, toast)),
  )
  if (said) closeToast(said.id)
  const id = ++lastId
  // A list with fewer reasons than before is news: the others are mended.
  const isKnown = said && !reasons.length && isWithin(news, said)
  toasts.push({ ...(isKnown ? said : news), id, firstId: said?.firstId ?? said?.id ?? id })
  callback?.()
}

/** Stays until all who have said it have taken it back with what this returns, or the screen is left. */
export function showLasting(text: string) {
  const said = toasts.find((toast) => toast.holders && toast.text === text)
  const toast = said ?? reactive<Toast>({ id: ++lastId, type: 'warning', text, reasons: [] })
  if (!said) toasts.push(toast)
  toast.holders = (toast.holders ?? 0) + 1
  return () => {
    toast.holders = (toast.holders ?? 0) - 1
    if (!toast.holders) closeToast(toast.id)
  }
}

/** Something is done, but not quite as the person would expect. */
export const showReport = (text: string) =>
  void toasts.push({ id: ++lastId, type: 'warning', text, reasons: [], isReport: true })

/** Two banners may say the same: each is about something else. The one that was shown first makes room. */
export function showBanner(text: string, onClick: () => void) {
  const shown = toasts.filter((toast) => toast.onClick)
  if (shown.length >= BANNERS_AT_ONCE) closeToast(shown[0].id)
  toasts.push({ id: ++lastId, type: 'neutral', text, reasons: [], onClick })
}

/** The text that an answer consists of; none when a server on the way has put a page of its own in its place. */
const plainText = (body: unknown) => (typeof body === 'string' && !/^\s*</.test(body) ? body : '')

/** Whether the client itself is at fault. The words of such errors are for those who mend it. */
const isOwnFault = (error: unknown) =>
  error instanceof TypeError ||
  error instanceof ReferenceError ||
  error instanceof RangeError ||
  error instanceof SyntaxError

/** The words for a failure: what the service has to say to the user, else what went wrong on the way. */
function failureText(error: unknown) {
  if (typeof error === 'string') return error || UNEXPECTED_ERROR
  if (!isRecord(error)) return UNEXPECTED_ERROR
  if (isOwnFault(error)) {
    console.error(error)
    return UNEXPECTED_ERROR
  }
  return String(plainText(error.data) || error.data?.friendlyMessage || error.message || UNEXPECTED_ERROR)
}

/** The body of a refused request, as warnings. */
function handleValidationWarnings(body: unknown) {
  if (Array.isArray(body)) {
    for (const [position, texts] of body.entries()) {
      if (!Array.isArray(texts)) return console.error('Not a list of messages', texts)
      for (const text of texts) show('warning', `${position}: ${text}`)
    }
  } else if (!isRecord(body)) {
    show('warning', plainText(body) || UNEXPECTED_ERROR)
  } else if ('friendlyMessage' in body) {
    show('warning', body.friendlyMessage)
  } else {
    show('warning', REASONS, undefined, Object.values(body).map(String))
  }
}

/** A refusal that the person can mend at once. Whoever shows failures shows it as a warning. */
export class Warning extends Error {}

/** For a failure that would not say by itself what it is about, as when it comes after the person has gone elsewhere. */
export class NamedFailure extends Error {
  constructor(
    what: string,
    readonly failure: unknown,
  ) {
    super(what)
  }
}

/** What is wrong with each field, or whatever else the failure has to say. Each `NamedFailure` around it adds its words. */
export function reasonsOf(failure: unknown): string[] {
  if (failure instanceof NamedFailure) return reasonsOf(failure.failure).map((reason) => `${failure.message} ${reason}`)
  const body = isRecord(failure) && failure.status === 400 ? failure.data : undefined
  const listsFields = isRecord(body) && !('friendlyMessage' in body)
  return listsFields ? Object.values(body).map(String) : [failureText(failure)]
}

const causeOf = (failure: unknown): unknown => (failure instanceof NamedFailure ? causeOf(failure.failure) : failure)

/** What has failed may be done all the same: whoever misses that does it twice. */
const isLost = (failure: unknown) => causeOf(failure) instanceof LostAnswer

/** The one way to tell the user about outcomes and failures, and to ask simple questions. */
export const messages = {
  /** Whatever there is to list stands below the text. */
  showMessage: (text: string, type?: string, callback?: () => void, list?: string[]) =>
    show(type === 'error' || type === 'warning' || type === 'success' ? type : 'neutral', text, callback, list),

  /** Takes whatever a call was rejected with. */
  showErrorMessage(error?: ApiError | unknown, callback?: () => void) {
    if (causeOf(error) instanceof NotWanted) return
    if (error instanceof Warning) show('warning', error.message)
    else if (error instanceof NamedFailure)
      show('error', error.message, callback, reasonsOf(error.failure), isLost(error))
    else if (isRecord(error) && error.status === 400) handleValidationWarnings(error.data)
    else show('error', failureText(error), callback, [], isLost(error))
  },

  showWarningMessage: (text: string, callback?: () => void, list?: string[]) => show('warning', text, callback, list),
  showSuccessMessage: (text: string, callback?: () => void, list?: string[]) => show('success', text, callback, list),
  /** For others, as all of `offered/`. */
  showValidationFailedMessage: (callback?: () => void) => show('warning', VALIDATION_FAILED, callback),
  handleValidationWarnings,

  /** Resolves to whether it shows, not when the user has closed it. It may wait, and be dropped if it `holds` no more. */
  async showAlert(message: string, title = '', holds?: Promise<boolean>) {
    const clearing = clearings
    if (holds && (!(await holds) || clearing !== clearings)) return false
    questions.push({ id: ++lastId, title, message, confirm: 'OK', answer: () => {} })
    return true
  },

  /** Resolves to whether the user confirmed. */
  showConfirm(
    message: string,
    title = '',
    _type?: string,
    {
      confirmButtonText: confirm = 'OK',
      cancelButtonText: cancel = 'Cancel',
      isConfirmMain,
      settled,
    }: ConfirmOptions = {},
  ) {
    const id = ++lastId
    const answered = new Promise<boolean>((answer) => {
      questions.push({ id, title, message, confirm, cancel, isConfirmMain, answer })
    })
    void settled?.then((confirmed) => {
      const place = questions.findIndex((question) => question.id === id)
      if (place >= 0) questions.splice(place, 1)[0].answer(confirmed)
    })
    return answered
  },
}
