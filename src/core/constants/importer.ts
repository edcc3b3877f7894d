/**
 * Holds the words and numbers for imports: actions, kinds of data, results and the handling of
 * duplicates. Wording and capitals differ between the groups, so one can't stand in for another:
 * the action is "Complete with Errors", the result "Completed with errors". REJECT is 0, so a mere
 * test for truth would take it for no choice at all.
 */
export const Importer = {
  ImportActions: {
    NEW: 'New',
    ERROR: 'Error',
    RETRY: 'Retry',
    COMPLETE: 'Complete',
    CANCEL: 'Cancel',
    COMPLETE_WITH_WARNING: 'Complete with Warning',
    COMPLETE_WITH_ERRORS: 'Complete with Errors',
  },
  ImportEntities: {
    NEW_CUSTOMER_IMPORT: 'New Customer Import',
    FLUID_USAGE: 'Fluid Usage',
    METER_READING: 'Meter Reading',
    FLUID_USAGE_WITH_METER_READING: 'Fluid Usage with Meter Reading',
    NEW_CUSTOMER_IMPORT_CUSTOM_FIELDS_ASSET: 'NewCustomer Import Custom Fields Asset',
    NEW_CUSTOMER_IMPORT_CUSTOM_FIELDS_PART: 'NewCustomer Import Custom Fields Part',
  },
  ImportResultTypes: {
    NOT_STARTED: 'Not Started',
    IMPORT_STAGE: 'Loaded import to stage',
    IMPORT_TRANSFORM: 'Transformed stage data',
    COMPLETED_WITH_WARNINGS: 'Completed with warnings',
    COMPLETED_WITH_ERRORS: 'Completed with errors',
    COMPLETED: 'Completed',
    FAILED: 'Step Failed',
  },
  DuplicateHandlingMethodConstants: { REJECT: 0, ACCEPT: 1, MARK_AS_SUSPECT: 2 },
} as const
