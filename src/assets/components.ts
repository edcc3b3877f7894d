import { registerComponents } from '../core/registry'

registerComponents({
  MeterReadingLocation: () => import('./meters/MeterReadingLocation.vue'),
  MeterReadings: () => import('./meters/MeterReadings.vue'),
})
