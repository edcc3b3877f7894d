/*
 * Checks how a type record becomes choices, conversions, sentences, form rules and form parts, and
 * what the picture draws from it. The table at the top sends each record down the path a form
 * would take: `firstChoices`, then `consequences`, then the texts and the chart, and last the same
 * record with its choices reversed. The remaining tests look at `fieldRules`, `formParts` and the
 * width of the chart on their own. Nothing is mocked, so the sentences and the boxes of the
 * picture are held to the same distances.
 */
import { expect, it } from 'vitest'
import { intervalChart } from './intervalChart'
import { consequences, fieldRules, firstChoices, formParts, type IntervalType, sentencesOf } from './intervalTypes'

/**
 * Both fields are needed for the unit: `unitOf` falls back to Days when `measureId` is empty, even
 * if a measure name is there.
 */
const miles = { measureId: 3, measure: { measureName: 'Miles' } }

interface Case {
  type: IntervalType
  record: object
  /** What the form makes of the record when it opens. */
  opens: object
  /** What becomes of it when every choice is turned to the other one. */
  turned: object
  /**
   * In the order coming due, due, critical. A year has no critical sentence, so its list ends
   * after two.
   */
  sentences: string[]
  /** The lengths in the boxes of the picture, from the top of the list of its periods. */
  boxes: string[]
  sections: string[]
}

// Lengths here are 5000, 10, 0, 365 and 180. A missing length counts as 0, and turning 500 into a
// share then gives 0, not a division by zero. Where a record holds both a length and a share, the
// choice is Fixed but the share sets the value: 180 * 0.1 replaces the 5 with 18.
it.each<[string, Case]>([
  [
    'a number of miles',
    {
      type: 'STANDARD',
      record: { ...miles, interval: 5000, comingDueFixed: 500, duePeriodPercentage: 0.07, criticalFixed: 300 },
      opens: { _comingDueType: 'Fixed', _duePeriodType: 'Percent', _criticalType: 'Fixed' },
      turned: { comingDuePercentage: 0.1, comingDueFixed: 0, duePeriodFixed: 350, duePeriodPercentage: 0 },
      sentences: [
        'Coming Due Period will begin 500 Miles BEFORE end of interval',
        'Due Period will begin 350 Miles BEFORE end of interval',
        'Critical Period will begin 300 Miles AFTER end of interval',
      ],
      boxes: ['500 Miles', '350 Miles', '300 Miles'],
      sections: ['Not Due', 'Coming Due', 'Due', 'Overdue', 'Critical'],
    },
  ],
  [
    'a number of days, of which half a one counts as one when it is fixed',
    {
      type: 'STANDARD',
      record: { interval: 10, measureId: null, comingDuePercentage: 0.25, duePeriodFixed: null },
      opens: { _comingDueType: 'Percent', _duePeriodType: 'Fixed', _criticalType: 'Fixed' },
      turned: { comingDueFixed: 3, comingDuePercentage: 0 },
      sentences: [
        'Coming Due Period will begin 2.5 Days BEFORE end of interval',
        'Due Period will begin 0 Days BEFORE end of interval',
        'Critical Period will begin 0 Days AFTER end of interval',
      ],
      boxes: ['2.5 Days', '0 Days', '0 Days'],
      sections: ['Not Due', 'Coming Due', 'Due', 'Overdue', 'Critical'],
    },
  ],
  [
    'no length yet',
    {
      type: 'STANDARD',
      record: { interval: null, comingDueFixed: 500 },
      opens: { _comingDueType: 'Fixed', _duePeriodType: 'Fixed', _criticalType: 'Fixed' },
      turned: { comingDueFixed: 0, comingDuePercentage: 0 },
      sentences: [
        'Coming Due Period will begin 500 Days BEFORE end of interval',
        'Due Period will begin 0 Days BEFORE end of interval',
        'Critical Period will begin 0 Days AFTER end of interval',
      ],
      boxes: ['500 Days', '0 Days', '0 Days'],
      sections: ['Not Due', 'Coming Due', 'Due', 'Overdue', 'Critical'],
    },
  ],
  [
    'a year',
    {
      type: 'ANNUAL',
      record: { comingDuePercentage: 0.1, duePeriodFixed: 73 },
      opens: { _comingDueType: 'Percent', _duePeriodType: 'Fixed' },
      turned: { comingDueFixed: 37, comingDuePercentage: 0, duePeriodFixed: 0, duePeriodPercentage: 0.2 },
      sentences: [
        'Coming Due Period will begin 36.5 Days BEFORE end of interval',
        'Due Period will begin 73 Days BEFORE end of interval',
      ],
      boxes: ['36.5 Days', '73 Days'],
      sections: ['Not Due', 'Coming Due', 'Due', 'Critical'],
    },
  ],
  [
    'flexible days, one period of which has both a length and a share',
    {
      type: 'FLEX_DATE',
      record: { intervalDays: 180, comingDueFixed: 5, comingDuePercentage: 0.1, criticalPercentage: 0.05 },
      opens: { _comingDueType: 'Fixed', comingDueFixed: 18, comingDuePercentage: 0, _criticalType: 'Percent' },
      turned: { comingDueFixed: 0, comingDuePercentage: 0.1, criticalFixed: 9, criticalPercentage: 0 },
      sentences: [
        'Coming Due Period will begin 18 Days BEFORE end of interval',
        'Due Period will begin 0 Days BEFORE end of interval',
        'Critical Period will begin 9 Days AFTER end of interval',
      ],
      boxes: ['18 Days', '0 Days', '9 Days'],
      sections: ['Not Due', 'Coming Due', 'Due', 'Overdue', 'Critical'],
    },
  ],
])('knows an interval of %s', (_, { type, record, opens, turned, sentences, boxes, sections }) => {
  // The choices must be there before the consequences are worked out, because the conversion goes
  // by `_comingDueType` and its siblings and takes a missing one for Fixed.
  const chosen = { ...record, ...firstChoices(type, record) }
  const opened = { ...chosen, ...consequences(type, chosen) }
  expect(opened).toMatchObject(opens)
  expect(sentencesOf(type, opened)).toEqual(sentences)
  // A second pass over an opened record yields sentences alone. The first pass has set the field
  // that was not chosen to 0, so there is nothing left to convert. With `toEqual`, a repeated
  // conversion would show up as an extra field.
  expect(consequences(type, opened)).toEqual({
    _comingDueActual: sentences[0],
    _duePeriodActual: sentences[1],
    ...(sentences[2] && { _criticalActual: sentences[2] }),
  })

  const texts = intervalChart(type, opened, 1000).shapes.flatMap((shape) => (shape.kind === 'text' ? shape : []))
  // The kinds of text in the picture are told apart by their looks: size 16 for the lengths in the
  // boxes, and size 14 hanging from its baseline for the names of the sections. A change of either
  // in the chart empties these lists.
  expect(texts.filter(({ size }) => size === 16).map(({ text }) => text)).toEqual(boxes)
  const named = texts.filter(({ size, baseline }) => size === 14 && baseline === 'hanging')
  expect(named.map(({ text }) => text)).toEqual(sections)

  // The choices are derived anew from the opened values and then reversed, which stands for a user
  // who switches every period at once.
  const other = Object.entries(firstChoices(type, opened)).map(([field, choice]) => [
    field,
    choice === 'Fixed' ? 'Percent' : 'Fixed',
  ])
  // Turning to Fixed rounds to whole units, while the sentence of a share does not: 10 * 0.25
  // reads as 2.5 Days but becomes 3, and 365 * 0.1 goes from 36.5 to 37. Turning to Percent
  // divides, as in 73 / 365 = 0.2.
  expect(consequences(type, { ...opened, ...Object.fromEntries(other) })).toMatchObject(turned)
})

it('locks what is not chosen, and names the unit', () => {
  const record = { ...miles, _comingDueType: 'Percent', _duePeriodType: 'Fixed' }
  // Only the Fixed field gets a title with the unit, since a share has none. In each pair exactly
  // one field is open.
  expect(fieldRules('STANDARD', record)).toMatchObject({
    comingDueFixed: { title: 'Coming Due Miles', readonly: true },
    comingDuePercentage: { readonly: false },
    duePeriodFixed: { title: 'Due Period Miles', readonly: false },
    duePeriodPercentage: { readonly: true },
  })
})

it('keeps the choice of a period with its values and what they mean, wherever the service lists them', () => {
  // The order is deliberately mixed, and the due period lacks its percentage and its sentence:
  // `formParts` has to sort the fields of a period and leave out those the schema does not have.
  const names = [
    '_comingDueType',
    '_duePeriodType',
    'interval',
    'comingDuePercentage',
    'comingDueFixed',
    'duePeriodFixed',
  ]
  const schema = { name: '', properties: Object.fromEntries([...names, '_comingDueActual'].map((name) => [name, {}])) }
  // Whatever belongs to no period of the type lands in the first part, here just `interval`.
  expect(formParts('ANNUAL', schema).map(({ properties }) => Object.keys(properties))).toEqual([
    ['interval'],
    ['_comingDueType', 'comingDueFixed', 'comingDuePercentage', '_comingDueActual'],
    ['_duePeriodType', 'duePeriodFixed'],
  ])
})

it('draws the picture as wide as there is room, or as its texts need', () => {
  const record = { interval: 1_000_000, measureId: 4, measure: { measureName: 'Kilometers' } }
  expect(intervalChart('STANDARD', record, 1000).width).toBe(1000)
  // Two long texts close to the end of the interval, one before it and one after it, are the case
  // in which boxes would collide on a narrow screen.
  const far = { ...record, duePeriodFixed: 250_000, criticalFixed: 250_000 }
  // The boxes with the lengths are recognised by their height of 32.
  const boxes = intervalChart('STANDARD', far, 390).shapes.flatMap((shape) =>
    shape.kind === 'box' && shape.height === 32 ? shape : [],
  )
  const [, due, critical] = boxes
  // `at[0]` is taken as the middle of a box, so this compares the right edge of the due box with
  // the left edge of the critical one.
  expect(due.at[0] + due.width / 2).toBeLessThan(critical.at[0] - critical.width / 2)
})
