/*
 * Registers the admin screens by name, each with a loader that imports its component only when it
 * is called. Nothing is exported: importing this module is what makes the names known.
 */
import { registerComponents } from '../core/registry'

/**
 * Shared by all nine kinds of codes below, so a change to this editor reaches each of them.
 */
const codeEditor = () => import('./codes/CodePairEditor.vue')

registerComponents({
  ContactInfo: () => import('./contacts/ContactInfo.vue'),
  EntitySettings: () => import('./entitySettings/EntitySettings.vue'),
  OrgUnitSettings: () => import('./settings/OrgUnitSettings.vue'),
  Settings: () => import('./settings/Settings.vue'),
  SiteSettings: () => import('./settings/SiteSettings.vue'),

  SecurityList: () => import('./security/SecurityList.vue'),
  SecurityDetails: () => import('./security/SecurityDetails.vue'),
  SecurityCredentials: () => import('./security/SecurityCredentials.vue'),
  AuditingEventDetailList: () => import('./AuditingEventDetailList.vue'),

  CurrencyCodeSpecifications: () => import('./reference/CurrencyCodeSpecifications.vue'),
  FeesAndOtherCosts: () => import('./reference/FeesAndOtherCosts.vue'),
  OrganizationalUnitSpecifications: () => import('./reference/OrganizationalUnitSpecifications.vue'),
  SiteSpecifications: () => import('./reference/SiteSpecifications.vue'),
  TaxSpecifications: () => import('./reference/TaxSpecifications.vue'),

  // The names after this one, down to WorkReason, are the keys of codeKinds. A new kind needs an
  // entry in both places to have an editor under its name.
  CodeTables: () => import('./codes/CodeTables.vue'),
  SystemCode: codeEditor,
  AssemblyCode: codeEditor,
  ComponentCode: codeEditor,
  Complaint: codeEditor,
  FailureCode: codeEditor,
  PositionCode: codeEditor,
  Priority: codeEditor,
  WorkAccomplishedCode: codeEditor,
  WorkReason: codeEditor,

  // In the form of a component code.
  SystemOfAssembly: () => import('./codes/SystemOfAssembly.vue'),
})
