import { registerComponents } from '../core/registry'

const codeEditor = () => import('./codes/CodePairEditor.vue')

registerComponents({
  ContactInfo: () => import('./contacts/ContactInfo.vue'),
  EntitySettings: () => import('./entitySettings/EntitySettings.vue'),
  Settings: () => import('./settings/Settings.vue'),

  SecurityList: () => import('./security/SecurityList.vue'),
  SecurityDetails: () => import('./security/SecurityDetails.vue'),
  SecurityCredentials: () => import('./security/SecurityCredentials.vue'),
  AuditingEventDetailList: () => import('./AuditingEventDetailList.vue'),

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
