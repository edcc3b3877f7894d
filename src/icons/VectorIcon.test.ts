import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import VectorIcon from './VectorIcon.vue'

const draw = (name?: string) => mount(VectorIcon, { props: { name, width: 28, height: 28 } })

it.each(['404', 'shoppingCard', 'work_order_workboard'])('draws "%s"', (name) => {
  expect(draw(name).findAll('path').length).toBeGreaterThan(0)
})

it.each([undefined, 'no_such_icon', 'constructor'])('draws nothing for %s', (name) => {
  expect(draw(name).find('svg').exists()).toBe(false)
})
