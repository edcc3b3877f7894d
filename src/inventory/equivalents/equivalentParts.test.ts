/*
 * Runs tieParts and joinGroup against a mocked ApiService, with the groups record standing in for
 * the stored parts. Reading a part takes its group from there and updating a part writes it back,
 * so the record at the end of a test shows what the calls have stored. A test fills groups first,
 * may name one part in refused, and then compares the whole record.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { answer } from '../../core/api/answer.fixture'
import { ApiService } from '../../core/api/ApiService'
import type { DataRecord } from '../../core/types'
import { joinGroup, tieParts } from './equivalentParts'

const newGroup = 90

/** The group of each part, by its id. */
let groups: Record<number, number | null>
/** The part whose update the service refuses next. */
let refused: number | undefined

beforeEach(() => {
  setActivePinia(createPinia())
  refused = undefined
  // createGroup throws when this list is empty, so one configuration has to be there for a new
  // group to be created.
  vi.spyOn(ApiService, 'fetchItemList').mockResolvedValue(answer([{ componentCodeConfigId: 7 }]))
  vi.spyOn(ApiService, 'fetchItem').mockImplementation(async (_, __, id) =>
    answer<DataRecord>({ partId: id, componentCodeId: 3, equivalentPartsId: groups[Number(id)] }),
  )
  vi.spyOn(ApiService, 'createItem').mockResolvedValue(answer({ equivalentPartsId: newGroup }))
  vi.spyOn(ApiService, 'updateItem').mockImplementation(async (_, __, id, part) => {
    if (refused === id) {
      // Cleared before the throw, so one refusal is used up and the second try for the same part
      // gets through.
      refused = undefined
      throw { status: 400, data: 'Not now' }
    }
    groups[Number(id)] = part.equivalentPartsId
    return answer({})
  })
})

it.each<[string, number | null, number | null, number]>([
  ['two parts without groups in a new one', null, null, newGroup],
  ['a part without a group in that of the other', null, 8, 8],
  ['the other part in the group of the first', 6, null, 6],
  ['a part that leaves its own group for it', 6, 8, 6],
])('ties %s', async (_, ofPart, ofOther, group) => {
  groups = { 1: ofPart, 2: ofOther }
  await tieParts(1, 2)
  expect(groups).toEqual({ 1: group, 2: group })
  expect(ApiService.createItem).toHaveBeenCalledTimes(group === newGroup ? 1 : 0)
})

it('goes on with the same new group after one of the two could not be stored', async () => {
  groups = { 1: null, 2: null }
  // Part 2 is stored first and gets 90, then part 1 is refused. The second call reads 90 from part
  // 2 and needs no further group.
  refused = 1
  await expect(tieParts(1, 2)).rejects.toBeDefined()
  await tieParts(1, 2)
  expect(groups).toEqual({ 1: newGroup, 2: newGroup })
  expect(ApiService.createItem).toHaveBeenCalledTimes(1)
})

it('leaves a part in its group when the one that should take its place is refused', async () => {
  groups = { 2: 6, 3: null }
  // Part 3 is refused before part 2 is touched, so part 2 still has group 6 after the first try.
  refused = 3
  await expect(joinGroup(6, 3, 2)).rejects.toBeDefined()
  expect(groups).toEqual({ 2: 6, 3: null })
  await joinGroup(6, 3, 2)
  expect(groups).toEqual({ 2: null, 3: 6 })
})
