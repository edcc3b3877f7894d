/*
 * Puts together setting keys, words to choose from and the tables for PM intervals. Sixteen of the
 * keys come from identifierKeys, which joins each of four kinds with each of four parts while the
 * module loads. So WORK_ORDER with IDENTIFIER_LENGTH becomes WORK_ORDER_IDENTIFIER_LENGTH, holding
 * "Vantrel.WorkOrder.ExpressionSequenceValue.Length". A text search for such a full name finds
 * where it is used, but no declaration.
 */
import { identifierKeys } from './identifierKeys'

/**
 * The entries of Types are the keys of the three tables after it, so a new type needs a row in
 * each. FLEX_DATE, for one, leads to the label "Flex Date", the schema "pm-interval-type-flexdate"
 * and the key field "pmIntervalTypeFlexDateId"; the spellings differ too much to derive one from
 * another. TYPE_LABELS goes by names such as specificDay, not by the words in DUE_DAY, "Specific
 * Day".
 */
const PM = {
  Interval: {
    Types: ['STANDARD', 'ANNUAL', 'FLEX_DATE'],
    TypeLabels: { STANDARD: 'Standard', ANNUAL: 'Annual', FLEX_DATE: 'Flex Date' },
    TypeSchemata: {
      STANDARD: 'pm-interval-type-standard',
      ANNUAL: 'pm-interval-type-annual',
      FLEX_DATE: 'pm-interval-type-flexdate',
    },
    TypePrimaryKeys: {
      STANDARD: 'pmIntervalTypeStandardId',
      ANNUAL: 'pmIntervalTypeAnnualId',
      FLEX_DATE: 'pmIntervalTypeFlexDateId',
    },
    Periods: { COMING_DUE: 'Coming Due', DUE_PERIOD: 'Due', CRITICAL: 'Critical' },
    AnnualDueTypes: {
      DUE_MONTH: ['Specific Month', 'Month Last Completed'],
      DUE_DAY: ['Specific Day', 'Day Last Completed'],
      TYPE_LABELS: {
        dayLastCompleted:
          'This will specify that the PM will be due no later than the following year on the same day it was previously completed.  When the PM is added to an Asset the last completion date will be chosen. Note: If it was last completed on 29 February then the next due date will be 28 February.',
        monthLastCompleted:
          'This will specify that the PM will be due no later than the last day of the month last completed.  The month can change based on the completion date of the PM.  The month the PM was last completed is chosen when adding the PM to an Asset.',
        specificDay:
          'This will specify that the PM will be due no later than the chosen day each year.  When the PM is added to an Asset the Day and Month it is due needs to be selected.',
        specificMonth:
          'This will specify that the PM will be due no later than the last day of the chosen month. It will be the same month each year if this option is chosen.  The month the PM is due is chosen when adding the PM to an Asset.',
      },
    },
  },
} as const

/**
 * The constants' names don't spell out their keys: APPROVAL_PROCESS_ENABLED holds a key that ends
 * in "ApprovalProcessRequired". The spread adds its names to the same level as those written by
 * hand, and of two equal names the later one would win without a word.
 */
export const Maintenance = {
  /** An id, not a setting key. */
  DEFAULT_LABOR_ACTIVITY_ID: 1,
  FAILURE_CODE_METHOD: 'Vantrel.Maintenance.FailureCodeMethod',
  FAILURE_CODE_REQUIRED: 'Vantrel.Maintenance.TaskFailureCodeRequired',
  STANDARD_REPAIR_ESTIMATE_METHOD: 'Vantrel.Maintenance.StandardRepairEstimateMethod',
  WORK_ACCOMPLISHED_CODE_REQUIRED: 'Vantrel.Maintenance.WorkAccomplishedCode',
  APPROVAL_PROCESS_ENABLED: 'Vantrel.Maintenance.ApprovalProcessRequired',
  SCHEDULE_PROCESS_ENABLED: 'Vantrel.Maintenance.ScheduleProcessRequired',
  REVIEW_PROCESS_ENABLED: 'Vantrel.Maintenance.ReviewProcessRequired',
  AUTO_ASSET_OUT_OF_SERVICE: 'Vantrel.Maintenance.AutoAssetOutOfService',
  WORK_ORDER_REQUIRE_METER_READING: 'Vantrel.Maintenance.RequireMeterReadingOnWorkOrder',
  WARRANTY_CLAIM_DISPLAY_WARRANTY_ALERTS: 'Vantrel.WarrantyClaim.DisplayWarrantyAlerts',
  ...identifierKeys(
    { WORK_ORDER: 'WorkOrder', WORK_ESTIMATE: 'WorkEstimate', WORK_REQUEST: 'WorkRequest', CAMPAIGN: 'Campaign' },
    {
      IDENTIFIER_PREFIX: 'IdentifierPrefix',
      IDENTIFIER_SUFFIX: 'IdentifierSuffix',
      IDENTIFIER_START_VALUE: 'ExpressionSequenceValue.StartValue',
      IDENTIFIER_LENGTH: 'ExpressionSequenceValue.Length',
    },
  ),
  FailureCodeMethodTypes: { ON: 'On', OFF: 'Off' },
  StandardRepairEstimateMethodTypes: {
    OEM_REPAIR_TIME: 'OEM Repair Time',
    THIRD_PARTY_PUBLISHER_REPAIR_TIME: '3rd Party Publisher Repair Time',
    COMPANY_REPAIR_TIME: 'Company Repair Time',
    AVERAGE_REPAIR_TIME: 'Average Repair Time',
  },
  Vmrs: {
    SYSTEM_CODE: 'SystemCode',
    ASSEMBLY_CODE: 'AssemblyCode',
    COMPONENT_CODE: 'ComponentCode',
    WORK_REASON: 'WorkReason',
  },
  PartPricingMethodTypes: { LIFO: 'LIFO', FIFO: 'FIFO', AVERAGE: 'Average' },
  AssetOOSTypes: { PROMPT: 'Prompt', AUTOMATIC: 'Automatic', NOACTION: 'No Action' },
  PM,
} as const
