import type { DataRecord } from '../../core/types'
import { distanceOf, type IntervalType, type Period, unitOf } from './intervalTypes'

type Point = [x: number, y: number]

export interface Line {
  kind: 'line'
  from: Point
  to: Point
  thickness: number
  color: string
  isDashed?: boolean
}
export interface Label {
  kind: 'text'
  text: string
  at: Point
  color: string
  size: number
  isBold: boolean
  /** Where the point lies: above, in or below the letters. */
  baseline: 'hanging' | 'central' | 'text-after-edge'
  anchor: 'start' | 'middle'
}
/** A frame around a text. It covers what lies below it. */
export interface Box {
  kind: 'box'
  at: Point
  width: number
  height: number
  border: string
}
export type Shape = Line | Label | Box

export const HEIGHT = 380
const BAR = { top: 114, middle: 142.5, bottom: 171 }
const SPAN_MIDDLE = 94
const [GREEN, NAVY, AMBER, RED, BLACK, WHITE] = ['#11703d', '#002e5d', '#8a4b00', '#b3261e', '#000', '#fff']

/** Where the periods begin, as shares of the width. They never move: only the lengths in the boxes do. */
const [COMING_DUE, DUE, END, CRITICAL] = [0.2, 0.43, 0.67, 0.8]

const line = (from: Point, to: Point, thickness: number, color: string, isDashed = false): Line => ({
  kind: 'line',
  from,
  to,
  thickness,
  color,
  isDashed,
})
const label = (text: string, at: Point, color: string, more: Partial<Label> = {}): Label => ({
  kind: 'text',
  text,
  at,
  color,
  size: 18,
  isBold: true,
  baseline: 'hanging',
  anchor: 'middle',
  ...more,
})

interface Section {
  name: string
  from: number
  to: number
  color: string
  textColor?: string
  /** What the time is called, below the bar. */
  period?: string
  periodColor?: string
}

const notDue: Section = { name: 'Not Due', from: 0, to: COMING_DUE, color: GREEN }
const comingDue: Section = { name: 'Coming Due', from: COMING_DUE, to: DUE, color: NAVY, period: 'Notification' }
const due: Section = {
  name: 'Due',
  from: DUE,
  to: END,
  color: NAVY,
  textColor: GREEN,
  period: 'Due',
  periodColor: NAVY,
}
const overdue: Section = { name: 'Overdue', from: END, to: CRITICAL, color: AMBER, period: 'Overdue' }
const critical: Section = { name: 'Critical', from: CRITICAL, to: 1, color: AMBER, textColor: RED, period: 'Critical' }

function drawSection({ name, from, to, color, textColor = color, period, periodColor }: Section, width: number) {
  const middle = ((from + to) / 2) * width
  const small = { size: 14 }
  const shapes: Shape[] = [
    line([from * width, BAR.top], [to * width, BAR.top], 5, color),
    line([from * width, BAR.bottom + 1], [to * width, BAR.bottom + 1], 2, color),
    label('Disposition:', [middle, BAR.middle - 3], textColor, { ...small, baseline: 'text-after-edge' }),
    label(name, [middle, BAR.middle + 3], textColor, small),
  ]
  if (!period) return shapes
  return [
    ...shapes,
    label(period, [middle, BAR.bottom + 10], periodColor ?? textColor),
    label('Period', [middle, BAR.bottom + 30], periodColor ?? textColor),
  ]
}

/** When work counts as done early, in time or late. */
function drawCompletion(name: string, from: number, to: number, color: string): Shape[] {
  const middle = (from + to) / 2
  const tick = (x: number) => line([x, SPAN_MIDDLE - 10], [x, SPAN_MIDDLE + 10], 3, color)
  const small = { size: 12, isBold: false }
  return [
    line([from, SPAN_MIDDLE], [to, SPAN_MIDDLE], 3, color, true),
    tick(from + 1),
    tick(to - 1),
    { kind: 'box', at: [middle, SPAN_MIDDLE - 2], width: 70, height: 34, border: WHITE },
    label('Completed', [middle, SPAN_MIDDLE - 1], color, { ...small, baseline: 'text-after-edge' }),
    label(name, [middle, SPAN_MIDDLE + 1], color, small),
  ]
}

/** From the beginning of a period down, and over to the end of the interval. */
function drawPeriodLine(from: number, end: number, bottom: number, color: string, isDashed = false): Shape[] {
  const inward = from < end ? 5 : -5
  return [
    line([from, BAR.middle], [from, bottom], 5, color, isDashed),
    line([from + inward, bottom - 5], [end - inward, bottom - 5], 3, color),
  ]
}

/** Wide enough for bold text, whatever the font. */
const boxWidth = (text: string) => text.length * 10 + 12
const drawBox = (text: string, x: number, y: number): Shape[] => [
  { kind: 'box', at: [x, y - 4], width: boxWidth(text), height: 32, border: BLACK },
  label(text, [x, y - 4], BLACK, { size: 16, baseline: 'central' }),
]

/** Below that, texts would run into each other. */
const leastWidth = (dueBox: string, criticalBox = '') =>
  Math.max(800, Math.ceil(((boxWidth(dueBox) + boxWidth(criticalBox)) / 2 + 8) / 0.185))

/**
 * The picture of an interval: the dispositions that its work passes through, and how far from the end of the interval
 * each period begins. It is as wide as there is room, or as its texts need.
 */
export function intervalChart(type: IntervalType, record: DataRecord, room: number) {
  const isAnnual = type === 'ANNUAL'
  const lengthOf = (period: Period) => `${distanceOf(period, type, record)} ${unitOf(record)}`
  const [comingDueLength, dueLength] = [lengthOf('comingDue'), lengthOf('duePeriod')]
  const criticalLength = isAnnual ? undefined : lengthOf('critical')

  const width = Math.max(room, leastWidth(dueLength, criticalLength))
  const [dueStart, end, criticalStart] = [DUE * width, END * width, CRITICAL * width]
  const sections = isAnnual
    ? [notDue, comingDue, due, { ...critical, from: END }]
    : [notDue, comingDue, due, overdue, critical]
  const heading = isAnnual ? ['Due Date'] : ['(end of Interval)', 'Actual Due']

  const shapes: Shape[] = [
    ...sections.flatMap((section) => drawSection(section, width)),
    label('Interval', [5, BAR.bottom + 10], NAVY, { anchor: 'start' }),
    line([end, 57], [end, 304], 5, NAVY),
    ...heading.map((text, row) => label(text, [end, 39 - row * 20], NAVY)),
    ...drawPeriodLine(COMING_DUE * width, end, 304, NAVY, true),
    ...drawPeriodLine(dueStart, end, 266, GREEN),
    ...(criticalLength ? drawPeriodLine(criticalStart, end, 266, RED) : []),
    ...drawCompletion('Early', 0, dueStart, NAVY),
    ...drawCompletion('On-Time', dueStart, end, GREEN),
    ...drawCompletion('Late', end, width, RED),
    ...drawBox(comingDueLength, 0.435 * width, 304),
    ...drawBox(dueLength, 0.55 * width, 266),
    ...(criticalLength ? drawBox(criticalLength, 0.735 * width, 266) : []),
  ]
  return { width, shapes }
}
