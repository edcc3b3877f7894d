import { registerComponents } from '../core/registry'

registerComponents({
  MeterDetails: () => import('./meters/MeterDetails.vue'),
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
})
