import { Comment, Fragment, type InjectionKey, isVNode, type VNode, type VNodeArrayChildren } from 'vue'

/** A command, for the menu that offers it in its place. */
export interface BarCommand {
  label: string
  icon?: string
  disable?: boolean
  busy: boolean
  run: () => unknown
}

export interface PlacedCommand {
  command: BarCommand
  place: { readonly index: number; readonly isBehindMore: boolean }
}

/** The place in a foot bar where a command stands. Returns what takes it away again. */
export const barPlaceKey: InjectionKey<(command: BarCommand) => () => void> = Symbol('place in a foot bar')

export interface BarPlace {
  /** Stays the same while others come and go. */
  key: string
  node: VNode
  isBehindMore: boolean
  followsMore: boolean
}

function contents(nodes: VNodeArrayChildren, path = ''): Pick<BarPlace, 'key' | 'node'>[] {
  return nodes.flatMap((node, index) => {
    const key = `${path}/${index}`
    if (!isVNode(node) || node.type === Comment) return []
    return node.type === Fragment && Array.isArray(node.children) ? contents(node.children, key) : { key, node }
  })
}

/**
 * The places of all that the bar was given, also of commands that don't show, or not yet. Where there are more than it
 * has `room` for, the last one stays, as people look for Save there, and as many of the first as fit.
 */
export function arrangePlaces(nodes: VNodeArrayChildren, room: number): BarPlace[] {
  const places = contents(nodes)
  const last = places.length - 1
  const isFull = places.length > room
  return places.map((place, index) => ({
    ...place,
    isBehindMore: isFull && index >= room - 2 && index < last,
    followsMore: isFull && index === last,
  }))
}
