import { registerComponents } from '../core/registry'

const codeEditor = () => import('./codes/CodePairEditor.vue')

registerComponents({
  ContactInfo: () => import('./contacts/ContactInfo.vue'),
  EntitySettings: () => import('./entitySettings/EntitySettings.vue'),
  Settings: () => import('./settings/Settings.vue'),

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
