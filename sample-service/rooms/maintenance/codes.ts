/*
 * Defines what work is done on as a tree of systems, assemblies and components, where each code
 * holds the key of the level above. Other records may keep all three keys, and codesOf works them
 * out from one description by climbing that tree. The fill goes down the same tree, handing each
 * key to the level below, and gives each code a config through addCode. Two groups are filled, one
 * for the common systems and one for what the fleet has added.
 */
import type { Feature } from '../../definitions/feature.ts'
import { disposition, field, kind, lookUp, referTo, yesNo } from '../../definitions/kind.ts'
import type { Records } from '../../records.ts'
import { addCode, configOf, described, inUse } from './codeConfigs.ts'

/** One component, chosen level by level. */
export const componentCode = field('InputNineDigit', 'number', { to: 'ComponentCode' })
/** As deep as it is known: the two levels above are fields of the same record. */
export const anyCode = field('InputNineDigitOptional', 'number', { to: 'ComponentCode' })

/**
 * The levels are fields of the record but stay out of the details.
 */
const unseen = { control: { detailVisible: false } }
/** For records that also keep the levels above their component, which its field writes. */
export const levelsAbove = {
  systemCodeId: lookUp('System', 'SystemCode', unseen),
  assemblyCodeId: lookUp('Assembly', 'AssemblyCode', unseen),
}

/** The codes that lead to a system, an assembly or a component, by its description. */
export const codesOf = ({ all, find }: Records, description: string) => {
  // Takes the first code of that level with exactly this description.
  const named = (level: string) => all(`${level}Code`).find((code) => code.description === description)
  // Starts at the deepest level and climbs from there by keys. 'Brake Pads' is a component, so it
  // leads to 'Disc Brakes' and 'Brakes'. 'Cooling' is no component but an assembly, so it leads to
  // 'Engine' and leaves componentCodeId null. A description that is unknown on each level gives
  // null three times.
  const component = named('Component')
  const assembly = component ? find('AssemblyCode', component.assemblyCodeId) : named('Assembly')
  const system = assembly ? find('SystemCode', assembly.systemCodeId) : named('System')
  return {
    systemCodeId: system?.systemCodeId ?? null,
    assemblyCodeId: assembly?.assemblyCodeId ?? null,
    componentCodeId: component?.componentCodeId ?? null,
  }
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
/** What the fleet has added, and how it numbers them. */
const ownSystems = {
  'Lift Gate': { Platform: ['Gate Hinge', 'Gate Latch'] },
  'Winter Equipment': { 'Salt Spreader': ['Spinner Disc'] },
  'Cargo Securing': { Straps: ['Ratchet Strap'] },
}
/**
 * Matched to ownSystems by position: 'Lift Gate' is U10, 'Winter Equipment' U20 and 'Cargo
 * Securing' 910. A system added there needs a number here, or its code is undefined.
 */
const ownNumbers = ['U10', 'U20', '910']
/** Known to the service, but not offered by this fleet. */
const unused = ['Drum Brakes', 'Wheel Cover']

/**
 * Counts in tens with three digits: index 0 gives '010', index 1 '020' and index 9 '100'.
 */
const numbered = (index: number) => String((index + 1) * 10).padStart(3, '0')

const fill = (records: Records) => {
  // Answers an object with just the new key, such as { systemCodeId: 1 }, which is spread into the
  // codes of the level below as their link upward.
  const add = (level: 'System' | 'Assembly' | 'Component', code: string, description: string, above: object) => {
    const key = `${level.toLowerCase()}CodeId`
    // Goes by the description on whatever level and sets only the config of that code: 'Drum
    // Brakes' is inactive, while 'Brake Drum' and 'Brake Shoes' below it stay active.
    const state = unused.includes(description) ? 'Inactive' : 'Active'
    return { [key]: addCode(records, `${level}Code`, { code, description, ...above }, state)[key] }
  }
  // A numberOf passed in counts for systems only. Assemblies and components start again at '010'
  // under each parent, so 'Disc Brakes' and its 'Brake Pads' are both '020', and a code says
  // little without the levels above it.
  const addSystems = (group: string, systems: Record<string, Record<string, string[]>>, numberOf = numbered) => {
    const { systemCodeGroupId } = records.add('SystemCodeGroup', { code: group })
    Object.entries(systems).forEach(([system, assemblies], index) => {
      const systemKey = add('System', numberOf(index), system, { systemCodeGroupId })
      Object.entries(assemblies).forEach(([assembly, components], index) => {
        const assemblyKey = add('Assembly', numbered(index), assembly, systemKey)
        components.forEach((component, index) => add('Component', numbered(index), component, assemblyKey))
      })
    })
  }
  // The common systems go first, so that their keys follow the order of systemNames, which counts
  // from 1.
  addSystems('S', systems)
  addSystems('U', ownSystems, (index) => ownNumbers[index])
}

/**
 * Spread into the configs of the lower levels, which add columns for the levels above. Those have
 * dotted names, which configOf turns into columns but leaves out of what a config is shown by.
 */
const shown = { code: 'Code', description: 'Description' }
/**
 * Makes the kind for one level: 'System' gives SystemCode under 'systemCodes'. The link to the
 * level above is passed as fields and stands between the description and the disposition.
 */
const code = (name: string, entityId: number, above: object = {}) =>
  kind(`${name}Code`, 'maintenance', `${name.toLowerCase()}Codes`, {
    entityId,
    shownBy: ['code', 'description'],
    dispositions: inUse,
    fields: { ...described, ...above, dispositionId: disposition() },
  })

/** What work is done on, in three levels. Each code has a configuration. */
export const codes: Feature = {
  kinds: [
    kind('SystemCodeGroup', 'maintenance', 'systemCodeGroups', { shownBy: ['code'] }),
    { ...code('System', 263), references: referTo('SystemCodeGroup') },
    code('Assembly', 264, { systemCodeId: lookUp('System Code', 'SystemCode', { required: true }) }),
    code('Component', 265, { assemblyCodeId: lookUp('Assembly Code', 'AssemblyCode', { required: true }) }),
    configOf('SystemCode', 154, { fields: { isAllocatedCostCandidate: yesNo('Used in Allocated Costs?') } }),
    configOf('AssemblyCode', 202, { shows: { ...shown, 'systemCode.description': 'System' } }),
    configOf('ComponentCode', 194, {
      shows: { ...shown, 'assemblyCode.description': 'Assembly', 'assemblyCode.systemCode.description': 'System' },
    }),
  ],
  fill,
}
