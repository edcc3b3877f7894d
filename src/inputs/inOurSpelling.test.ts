/*
 * Checks that kebab-case and lower-case spellings become the registered name, while unknown names
 * and other members stay unchanged.
 */
import { expect, it } from 'vitest'
import { inOurSpelling } from './inOurSpelling'

it.each([
  ['input-drop-down', 'InputDropDown'],
  ['inputText', 'InputText'],
  ['InputText', 'InputText'],
  ['InputMood', 'InputMood'],
])('takes "%s" for %s', (inputType, name) => {
  expect(inOurSpelling({ title: 'Site', inputType })).toEqual({ title: 'Site', inputType: name })
})
