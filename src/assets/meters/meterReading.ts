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
  /** Over its whole life, whatever devices have counted. */
  lifeTotal: number | null
  /** The service doubts it, and somebody may have approved it since. */
  suspect: boolean
  suspectApproved?: boolean
  workOrderId?: number | null
  /** The device that showed it. */
  physicalMeterId?: number
  physicalMeter: { meterAssociation: MeterAssociation }
}

/** Until somebody has approved it. */
export const isSuspect = ({ suspect, suspectApproved }: MeterReading) => suspect && !suspectApproved

/** It counts each entry by itself, not from the beginning. */
export const isIncremental = ({ meterMethodId }: Meter) => meterMethodId === 2
