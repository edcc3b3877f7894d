/*
 * Checks the two halves of a label: the texts that a template draws from a record, and the search
 * for the template that suits a barcode. The entity and the answer of the service are mocked, so
 * that the search is judged by its request and by what it makes of the answer.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import { useEntities } from '../../core/stores/entities'
import { labelTexts, readLabel } from './labelTemplate'

const position = { x: '0', y: '0', width: '1in', height: '1in' }
const template = (types: string[], displayValues: { type: string; value?: string }[]) => ({
  barcodeEntityDisplayValue: { displayValues },
  barcodeLabelLayout: { layoutItems: types.map((type) => ({ type, position })) },
})

it('gives the texts in their order to the places beside the barcode', () => {
  setActivePinia(createPinia())
  const record = { name: 'Pickup', site: { name: 'Yard' }, received: new Date(2026, 2, 5), isDamaged: false }
  const shown = template(
    ['text', 'barcode', 'entityProperty', 'text', 'text', 'text', 'text', 'text'],
    [
      { type: 'text', value: '${name}, ${site.name}${constructor.name}' },
      { type: 'entityProperty', value: 'received' },
      { type: 'entityProperty', value: 'isDamaged' },
      { type: 'text' },
      { type: 'barcode', value: 'name' },
      { type: 'other', value: 'name' },
    ],
  )
  // Seven places remain without the barcode. The first three get texts, whatever type the place
  // itself has; an entry without a value, two of types that give no text and the place past the
  // six entries stay empty. The inherited constructor.name yields nothing either.
  expect(labelTexts(shown, record).map(({ text }) => text)).toEqual(['Pickup, Yard', '3/5/2026', 'No', '', '', '', ''])
})

// No template at all and a template without a place for the barcode count as the same fault.
it.each([
  ['code39', '1D', [], 'no label template'],
  ['qrcode', '2D', [template(['text'], [])], 'no label template'],
  ['qrcode', '2D', [template(['barcode'], [])], undefined],
] as const)('looks for a %s among the layouts for %s', async (type, family, templates, fault) => {
  setActivePinia(createPinia())
  const entity = {
    entityId: 7,
    entityName: 'Vantrel.Asset',
    service: '',
    resource: '',
    friendlyName: '',
    primaryKey: '',
  }
  vi.spyOn(useEntities(), 'requireEntity').mockResolvedValue(entity)
  const read = vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer(templates))
  const label = readLabel({ barcodeItem: { type, value: 'A' }, dataItem: {}, entity: 'Asset' })
  if (fault) await expect(label).rejects.toThrow(fault)
  else expect((await label).template).toBe(templates[0])
  // The family stands in quotes as the value of a condition in the request.
  expect(JSON.stringify(read.mock.calls[0])).toContain(`"${family}"`)
})
