import { registerComponents } from '../core/registry'

registerComponents({
  AddMeterReading: () => import('./meters/AddMeterReading.vue'),
  MeterAssociationDetails: () => import('./meters/MeterAssociationDetails.vue'),
  MeterDetails: () => import('./meters/MeterDetails.vue'),
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
})
