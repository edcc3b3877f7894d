import { registerComponents } from '../core/registry'

registerComponents({
  MeterAssociationDetails: () => import('./meters/MeterAssociationDetails.vue'),
  MeterDetails: () => import('./meters/MeterDetails.vue'),
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
})
