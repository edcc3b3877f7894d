/*
 * Gathers groups from their own modules and groups written out below into one object. All of it is
 * worked out once, when the module loads, so the contact data that Strings takes from the
 * deployment settings is fixed from then on. Object.freeze guards only the outermost level:
 * replacing Status fails, while Status.READY is held by its readonly type alone. In Procurement,
 * four kinds and three parts yield twelve keys: PURCHASE_ORDER with SEQUENCE_START_VALUE gives
 * "Vantrel.PurchaseOrder.ExpressionSequenceValue.StartValue". The generated ones are typed as
 * plain strings, not as literals.
 */
import { CustomFields, DataTypes, RuleOperators } from './constants/dataTypes'
import { identifierKeys } from './constants/identifierKeys'
import { Importer } from './constants/importer'
import { Maintenance } from './constants/maintenance'
import { Reports } from './constants/reports'
import { Strings } from './constants/strings'

/**
 * This one object stands in the LIST, DETAIL and REPORT formats, so a change to it at run time
 * would show in all three. It needs an "as const" of its own: the one around the whole object
 * doesn't reach into a variable, and format would widen to string.
 */
const pdf = { formatId: 'Pdf', format: 'PDF' } as const
/**
 * Stands in LIST alone, so a position doesn't name the same format in both longer lists: index 1
 * is CSV in LIST, but XML in DETAIL. Whoever keeps a choice across them has to go by formatId.
 */
const csv = { formatId: 'Csv', format: 'CSV' } as const
/**
 * Shared by LIST and DETAIL; a report has no such format.
 */
const xml = { formatId: 'Xml', format: 'XML' } as const
/**
 * Comes last in LIST and DETAIL. NONE is an empty array, not null, so a loop over the formats
 * simply runs zero times there.
 */
const json = { formatId: 'Json', format: 'JSON' } as const

/** Setting keys, words and numbers shared with the service, and fixed texts. Texts that begin "Vantrel." are keys. */
export const constants = Object.freeze({
  Accounting: {
    FIRST_DAY_OF_WEEK: 'Vantrel.Accounting.FirstDayOfWeek',
    ACCOUNTING_MONTH_CLOSE_TYPE: 'Vantrel.Accounting.AccountingMonthCloseTypeId',
    ALLOW_MODIFY_TRANSACTIONS_DURING_GRACE_PERIOD: 'Vantrel.Accounting.AllowModifyTransactionsDuringGracePeriod',
    GL_CODE_SEGMENT_LENGTH_OU: 'Vantrel.Accounting.GLCodeSegmentLength_OU',
    GL_CODE_SEGMENT_LENGTH_VMRS: 'Vantrel.Accounting.GLCodeSegmentLength_VMRS',
    GRACE_PERIOD_VALUE: 'Vantrel.Accounting.GracePeriodValue',
    AllocatedCost: {
      IDENTIFIER_PREFIX: 'Vantrel.AllocatedCost.IdentifierPrefix',
      IDENTIFIER_SUFFIX: 'Vantrel.AllocatedCost.IdentifierSuffix',
      ExpressionSequenceValue: {
        START_VALUE: 'Vantrel.AllocatedCost.ExpressionSequenceValue.StartValue',
        LENGTH: 'Vantrel.AllocatedCost.ExpressionSequenceValue.Length',
      },
    },
  },
  Config: {
    Dashboard: { UPDATE_SETTINGS_DEBOUNCE_IN_MS: 1000, GRID_BASE_SIZE: 120, GRID_MARGIN: 10 },
    WaypointDefinition: { ROOT_MARGIN: '0px', THRESHOLD: [0.75, 1] },
    INPUT_DROPDOWN_TRIES: 3,
    /** Of the charts' first series, in the order teal, green, blue, yellow, red, grey. */
    Colors: {
      QUENLO_TEAL: '#29475a',
      QUENLO_BLUE: '#1488ca',
      QUENLO_GREEN: '#52ae32',
      QUENLO_YELLOW: '#fdca1f',
      QUENLO_RED: '#d03635',
      QUENLO_GREY: '#283533',
    },
  },
  Customer: { COMPANY_NAME: 'Vantrel.Customer.CompanyName', LOGO_ID: 'Vantrel.Customer.LogoId' },
  CustomFields,
  DataTypes,
  Importer,
  Inventory: {
    PART_PRICING_METHOD: 'Vantrel.Inventory.PartPricingMethod',
    PART_PRICING_ALLOWED_DECIMAL_PRECISION: 'Vantrel.Inventory.PartPricingDecimalPlaces',
    InventoryTransactionHeaderDispositions: { COMPLETED: 'Completed', PENDING: 'Pending' },
    PartTypes: { FLUID: 'Fluid', FUEL: 'Fuel', PART: 'Part' },
    PartPricingNumberOfDecimalPlacesAllowed: { 2: 2, 3: 3, 4: 4, 5: 5, 6: 6 },
  },
  Personnel: {
    ALLOW_MANUAL_LABOR_CREATION: 'Vantrel.Personnel.AllowManualLaborCreation',
    MAXIMUM_WORKWEEK: 'Vantrel.Personnel.MaximumWorkweek',
    DEFAULT_LABOR_ACTIVITY_ID: 'Vantrel.Personnel.DefaultLaborActivityId',
  },
  Localization: { LANGUATE: 'Vantrel.Localization.Language', UNITS: 'Vantrel.Localization.Units' },
  Maintenance,
  Notifications: { SubscriptionTypes: { INSERT: 1, UPDATE: 2, DELETE: 4, DISPOSITION: 5 } },
  Procurement: {
    PURCHASE_RECEIPT_REQUIRE_PURCHASE_ORDER: 'Vantrel.PurchaseReceipt.RequirePurchaseOrder',
    APPROVAL_PROCESS_ENABLED: 'Vantrel.Procurement.ApprovalProcessRequired',
    REPORT_NAME_IS_ORGANIZATIONAL_UNIT_NAME: 'Vantrel.Procurement.ReportNameIsOrganizationalUnitName',
    PURCHASE_REQUISITION_TYPE: { PARTS: 1, SERVICES: 2 },
    ...identifierKeys(
      {
        PURCHASE_REQUISITION: 'PurchaseRequisition',
        PURCHASE_ORDER: 'PurchaseOrder',
        PURCHASE_RECEIPT: 'PurchaseReceipt',
        PURCHASE_RETURN: 'PurchaseReturn',
      },
      {
        IDENTIFIER_PREFIX: 'IdentifierPrefix',
        IDENTIFIER_SUFFIX: 'IdentifierSuffix',
        SEQUENCE_START_VALUE: 'ExpressionSequenceValue.StartValue',
      },
    ),
  },
  Reports,
  RuleOperators,
  Security: {
    PermissionTypes: {
      OBJECT: { name: 'Object', permissionTypeId: 1 },
      ACTION: { name: 'Action', permissionTypeId: 2 },
      CARD: { name: 'Card', permissionTypeId: 3 },
    },
    /** Lets a person rename and share saved queries that others own. */
    ActionPermissions: { ALLOW_MODIFICATION_OF_VSNS_ENTRIES: 'AllowModificationOfVsnsEntries' },
  },
  Settings: {
    CardTypes: { LIST: 'LIST', DETAIL: 'DETAIL' },
    CardExportFormats: { LIST: [pdf, csv, xml, json], DETAIL: [pdf, xml, json], REPORT: [pdf], NONE: [] },
    /** Organizational units have no fixed id; their scope is found by its name. */
    SettingTypes: { VANTREL: 1, USER: 2, SITE: 3, CUSTOMER: 4 },
    UI: { FONT: 'Vantrel.UI.Font', STYLE: 'Vantrel.UI.Style' },
  },
  Status: {
    NOT_READY: 'not_ready',
    LOADING: 'loading',
    READY: 'ready',
    SUCCESS: 'success',
    ERROR: 'error',
    RECEIVED: 'received',
  },
  Strings,
} as const)
