/*
 * Checks that names made of timestamps alone become photo titles, told by the second number if
 * there are two.
 */
import { expect, it } from 'vitest'
import { fileTitle } from './fileTitle'

/**
 * Month 0 is January, in local time.
 */
const taken = new Date(2027, 0, 2, 9, 5).getTime()

it.each([
  [`${taken - 10}-${taken}.jpg`, 'Photo 1/2/2027 9:05 AM'],
  [`${taken}-${taken}`, 'Photo 1/2/2027 9:05 AM'],
  [`${taken}.jpg`, 'Photo 1/2/2027 9:05 AM'],
  [`Dent-${taken}.jpg`, `Dent-${taken}.jpg`],
  [`2026-${taken}.jpg`, `2026-${taken}.jpg`],
  [`${taken}-${taken}.pdf`, `${taken}-${taken}.pdf`],
])('calls %s %s', (name, title) => expect(fileTitle(name)).toBe(title))
