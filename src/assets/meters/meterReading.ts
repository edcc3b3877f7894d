/** A meter that is fitted to an asset. It stays the same one when the device behind it is replaced. */
export interface MeterAssociation {
  meterAssociationId: number
  assetId: number
  meterId: number
  meter: Meter
}

interface Meter {
  meterName: string
  meterMethodId: number
  meterTypeMeasure?: { measure: { measureName: string } }
}

/** What a meter showed at one moment, in the unit of its measure. */
export interface MeterReading {
  meterReadingId: number
  reading: number
  readingTime: string | Date
  /** What the meter has counted over its whole life, on whatever devices. */
  lifeTotal: number | null
  /** The service doubts it, and somebody may have approved it since. */
  suspect: boolean
  suspectApproved?: boolean
  workOrderId?: number | null
  /** The device that showed it. */
  physicalMeterId?: number
  physicalMeter: { meterAssociation: MeterAssociation }
}

/** The service doubts the reading, and nobody has approved it yet. */
export const isSuspect = ({ suspect, suspectApproved }: MeterReading) => suspect && !suspectApproved

/** An incremental meter counts each entry by itself, not from the beginning. */
export const isIncremental = ({ meterMethodId }: Meter) => meterMethodId === 2
