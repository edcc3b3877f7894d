/*
 * Hands the core registry one lazy loader per component of the fuel area, so a component's code
 * loads when its loader is called, and ties `addFuel` to `fluidusages`.
 */
import { registerComponents, registerCreations } from '../core/registry'

registerComponents({
  addFuel: () => import('./usage/AddFuelUsage.vue'),
  FluidUsage: () => import('./usage/FluidUsage.vue'),
  FuelAndMeterSpreadsheet: () => import('./spreadsheet/FuelAndMeterSpreadsheet.vue'),
  FuelUsage: () => import('./usage/FuelUsage.vue'),
  SingleFluidOrFuelUsage: () => import('./usage/SingleFluidOrFuelUsage.vue'),
})

registerCreations({ addFuel: 'fluidusages' })
