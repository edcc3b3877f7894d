import type { Feature } from '../../definitions/feature.ts'
import { disposition, field, kind, lookUp, lowerFirst } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'
import type { Records } from '../../records.ts'

/** One component, chosen level by level. */
export const componentCode = field('InputNineDigit', 'number', { to: 'ComponentCode' })
/** As deep as it is known: the two levels above are fields of the same record. */
export const anyCode = field('InputNineDigitOptional', 'number', { to: 'ComponentCode' })

const unseen = { control: { detailVisible: false } }
/** For records that also keep the levels above their component, which its field writes. */
export const levelsAbove = {
  systemCodeId: lookUp('System', 'SystemCode', unseen),
  assemblyCodeId: lookUp('Assembly', 'AssemblyCode', unseen),
}

/** The codes that lead to a system, an assembly or a component, by its description. */
export const codesOf = ({ all, find }: Records, description: string) => {
  const named = (level: string) => all(`${level}Code`).find((code) => code.description === description)
  const component = named('Component')
  const assembly = component ? find('AssemblyCode', component.assemblyCodeId) : named('Assembly')
  const system = assembly ? find('SystemCode', assembly.systemCodeId) : named('System')
  return {
    systemCodeId: system?.systemCodeId ?? null,
    assemblyCodeId: assembly?.assemblyCodeId ?? null,
    componentCodeId: component?.componentCodeId ?? null,
  }
}

/** Says whether this fleet uses a code. */
const configOf = (code: string, entityId: number, title: string) => {
  const name = lowerFirst(code)
  return kind(`${code}Config`, 'maintenance', `${name}Configs`, {
    entityId,
    shownBy: [`${name}.code`, `${name}.description`],
    dispositions: { Active: 'Active', Inactive: 'Inactive' },
    may: { create: ['manager'], update: ['manager'] },
    fields: { [`${name}Id`]: lookUp(title, code, { required: true }), dispositionId: disposition() },
  })
}

/** The components of each assembly of each system. */
const systems = {
  'Cab and Body': {
    Doors: ['Door Lock', 'Hinge', 'Mirror'],
    Seats: ['Seat Belt', 'Seat Suspension'],
    Windshield: ['Glass', 'Washer Pump', 'Wiper Blade'],
  },
  Engine: {
    'Air Intake': ['Air Filter', 'Turbocharger'],
    'Belt Drive': ['Belt Tensioner', 'Drive Belt'],
    Cooling: ['Coolant Pump', 'Radiator', 'Thermostat'],
    Lubrication: ['Oil Filter', 'Oil Pan Gasket', 'Oil Pump'],
  },
  Brakes: {
    'Air Supply': ['Air Dryer', 'Compressor'],
    'Disc Brakes': ['Brake Disc', 'Brake Pads', 'Caliper'],
    'Drum Brakes': ['Brake Drum', 'Brake Shoes'],
  },
  Electrical: {
    Lighting: ['Beacon', 'Headlight', 'Turn Signal'],
    'Starting and Charging': ['Alternator', 'Battery', 'Starter'],
  },
  Hydraulics: {
    Cylinders: ['Piston Seal', 'Rod'],
    'Pressure Supply': ['Hydraulic Hose', 'Hydraulic Pump', 'Relief Valve'],
  },
  'Running Gear': {
    Steering: ['Steering Pump', 'Tie Rod'],
    Suspension: ['Leaf Spring', 'Shock Absorber'],
    Wheels: ['Rim', 'Tire', 'Wheel Bearing', 'Wheel Cover'],
  },
}
/** As they are numbered, from 1. */
export const systemNames = Object.keys(systems)
/** Known to the service, but not offered by this fleet. */
const unused = ['Drum Brakes', 'Wheel Cover']

const numbered = (index: number) => String((index + 1) * 10).padStart(3, '0')

const fill = (records: Records) => {
  const add = (level: 'System' | 'Assembly' | 'Component', index: number, description: string, above: object = {}) => {
    const key = `${level.toLowerCase()}CodeId`
    const id = records.add(`${level}Code`, { code: numbered(index), description, ...above })[key]
    const state = unused.includes(description) ? 'Inactive' : 'Active'
    const config = `${level}CodeConfig`
    records.add(config, { [key]: id, dispositionId: dispositionId(records, config, state) })
    return { [key]: id }
  }
  Object.entries(systems).forEach(([system, assemblies], index) => {
    const systemKey = add('System', index, system)
    Object.entries(assemblies).forEach(([assembly, components], index) => {
      const assemblyKey = add('Assembly', index, assembly, systemKey)
      components.forEach((component, index) => add('Component', index, component, assemblyKey))
    })
  })
}

/** What work is done on, in three levels. Each code has a configuration. */
export const codes: Feature = {
  kinds: [
    kind('SystemCode', 'maintenance', 'systemCodes', { shownBy: ['code', 'description'] }),
    kind('AssemblyCode', 'maintenance', 'assemblyCodes', {
      shownBy: ['code', 'description'],
      references: { systemCodeId: 'SystemCode' },
    }),
    kind('ComponentCode', 'maintenance', 'componentCodes', {
      shownBy: ['code', 'description'],
      references: { assemblyCodeId: 'AssemblyCode' },
    }),
    configOf('SystemCode', 258, 'System'),
    configOf('AssemblyCode', 259, 'Assembly'),
    configOf('ComponentCode', 260, 'Component'),
  ],
  fill,
}
