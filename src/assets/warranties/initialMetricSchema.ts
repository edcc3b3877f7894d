/*
 * Builds the schema of the form in which a person picks a meter and enters its reading and the
 * time of it. The asset's id goes into the filter of the drop-down, so that it offers only meters
 * associated with that asset. The expanded path there brings along the names that the rows show.
 * `assetWarrantyId` is required as well but has no field here, so its value has to come from
 * outside the fields.
 */
import { allOf, equals } from '../../core/api/query'
import type { Schema } from '../../core/schema'

/**
 * Spread first into each property, so that what a property states itself would win over it.
 */
const shown = { detailVisible: true, required: true }

/** From which reading of which meter a warranty of this asset counts. */
export const initialMetricSchema = (assetId: number): Schema => ({
  name: 'asset-warranty-initial-metric',
  title: 'Asset Warranty Initial Metric',
  entity: 'AssetWarrantyInitialMetric',
  entityId: 'assetWarrantyInitialMetricId',
  service: 'warranties',
  resource: 'assetwarrantyinitialmetrics',
  required: ['assetWarrantyId', 'meterAssociationId', 'metric', 'readingTime'],
  properties: {
    meterAssociationId: {
      ...shown,
      title: 'Meter',
      inputType: 'InputDropDown',
      type: 'number',
      resource: {
        service: 'assets',
        resource: 'meterassociations',
        value: 'meterAssociationId',
        labels: {
          selected: { fields: [{ field: 'meter.meterName' }] },
          rows: [
            { columns: [{ field: 'meter.meterName', style: 'font-size: larger' }] },
            { columns: [{ field: 'meter.meterTypeMeasure.meterType.meterTypeName' }] },
          ],
        },
        operation: {
          filter: allOf(equals('assetId', assetId)),
          expands: [{ name: 'Meter.MeterTypeMeasure.MeterType' }],
        },
      },
    },
    metric: { ...shown, title: 'Metric', inputType: 'InputNumber', type: 'number', format: 'n' },
    readingTime: { ...shown, title: 'Reading Date', inputType: 'InputDateTime', type: 'date', format: 'g' },
  },
})
