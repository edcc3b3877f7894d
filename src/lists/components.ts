import { registerComponents } from '../core/registry'

registerComponents({
  AnalyticsList: () => import('./AnalyticsList.vue'),
  BarcodePrintLayout: () => import('./labels/BarcodePrintLayout.vue'),
  BarcodePrintMultipleLabels: () => import('./labels/BarcodePrintMultipleLabels.vue'),
  Checklist: () => import('./Checklist.vue'),
  ContentList: () => import('./ContentList.vue'),
  DialogPrintToSheet: () => import('./labels/DialogPrintToSheet.vue'),
  InputAdvancedFilter: () => import('./filter/InputAdvancedFilter.vue'),
  InputDateRepresentation: () => import('./filter/InputDateRepresentation.vue'),
  RecordExport: () => import('./export/RecordExport.vue'),
  QuerySpecifications: () => import('./savedQueries/QuerySpecifications.vue'),
  ViewQueryCommand: () => import('./savedQueries/ViewQueryCommand.vue'),
})
