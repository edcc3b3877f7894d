/*
 * Holds fixed English texts for the screens, grouped by the part of the program they belong to,
 * along with the support contacts and the names of the months. The contacts are copied from the
 * deployment settings when the module loads, so whatever replaces them has to be in place before
 * that. The rest are literals, without placeholders to fill in.
 */
import { deployment } from '../deployment'

/**
 * Months.FULL counts from 0, as Date's getMonth does: index 2 is "March", so a month number from 1
 * to 12 needs 1 taken off. UNEXPECTED_ERROR exists under both Login and System with different
 * words, so the path to it matters. The two texts about related records end in a colon, open for a
 * list to follow.
 */
export const Strings = {
  Accounting: { OPEN_ACCOUNTING_MONTHS: 'Open Accounting Months' },
  Messages: {
    Login: {
      LOG_IN_BUTTON: 'Log In to Quenlo Fleet Maintenance',
      LOG_IN_CANCEL_BUTTON: 'Cancel Sign in',
      LOGIN_AUTOMATICALLY: 'Sign in automatically next time?',
      INCOMPLETE_FORM: 'Please fill in both fields to sign in.',
      EXPIRED_TOKEN: "You haven't signed in for a while. Please verify your credentials.",
      INVALID_CREDENTIALS:
        'You have entered invalid credentials. Please try again. If the problem persists please contact support.',
      UNEXPECTED_ERROR:
        'An unexpected error occurred while trying to sign in. If you continue to have trouble, please contact support.',
    },
    Assets: {
      THESE_WORK_ORDERS_MUST_BE_CLOSED: 'These Work Orders must be closed before setting the Asset to Inactive',
      THESE_WORK_REQUESTS_MUST_BE_CLOSED: 'These Work Requests must be closed before setting the Asset to Inactive',
      ALL_WORK_ORDERS_MUST_BE_CLOSED:
        'Before this Asset can be set to Inactive, all Work Orders and Work Requests must be closed,',
    },
    Maintenance: {
      PLEASE_CLOSE_THESE_RELATED_WORK_REQUESTS:
        'Please close these related Work Requests before closing the Work Order:',
      PLEASE_CLOSE_THESE_RELATED_TASKS: 'Please close these related Tasks before closing the Work Request:',
    },
    Settings: {
      OPEN_NAVIGATION_SETTINGS: 'Open Navigation Settings',
      OPEN_NOTIFICATIONS_SETTINGS: 'Open Notification Settings',
    },
    System: {
      UNEXPECTED_ERROR: 'An unexpected error has occurred.  If this issue persists, please contact support.',
      VALIDATION_FAILED:
        'You can not save this item because one or more of the mandatory fields are not filled in. Please fill in the Red highlighted fields and hit Save again.',
    },
  },
  Vantrel: { SUPPORT_PHONE: deployment.supportPhone, SUPPORT_EMAIL: deployment.supportEmail },
  Months: {
    FULL: [
      'January',
      'February',
      'March',
      'April',
      'May',
      'June',
      'July',
      'August',
      'September',
      'October',
      'November',
      'December',
    ],
  },
} as const
