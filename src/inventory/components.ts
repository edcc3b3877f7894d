import { registerComponents } from '../core/registry'

registerComponents({})
