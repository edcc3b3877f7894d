import { Comment, Fragment, type InjectionKey, isVNode, type VNode, type VNodeArrayChildren } from 'vue'

/** A command, for the menu that offers it in its place. */
export interface BarCommand {
  label: string
  icon?: string
  disable?: boolean
  main?: boolean
  destructive?: boolean
  busy: boolean
  run: () => unknown
}

export interface PlacedCommand {
  command: BarCommand
  place: { readonly index: number }
}

/** The place in a foot bar where a command stands. Returns what takes it away again. */
export const barPlaceKey: InjectionKey<(command: BarCommand) => () => void> = Symbol('place in a foot bar')

export interface BarPlace {
  /** Stays the same while others come and go. */
  key: string
  node: VNode
}

/** The places of all that the bar was given, also of commands that don't show, or not yet. */
export function placesOf(nodes: VNodeArrayChildren, path = ''): BarPlace[] {
  return nodes.flatMap((node, index) => {
    const key = `${path}/${index}`
    if (!isVNode(node) || node.type === Comment) return []
    return node.type === Fragment && Array.isArray(node.children) ? placesOf(node.children, key) : { key, node }
  })
}

/**
 * The commands that go behind "More" where there is `room` for fewer: first what takes away, then the last ones, but
 * never the main one. "More" takes a place, too, so that it never stands for a single command.
 */
export function findFurther(commands: PlacedCommand[], room: number): PlacedCommand[] {
  if (commands.length <= room) return []
  const others = commands
    .filter(({ command }) => !command.main)
    .sort(
      (one, other) =>
        Number(one.command.destructive ?? 0) - Number(other.command.destructive ?? 0) ||
        one.place.index - other.place.index,
    )
  return others.slice(Math.max(0, room - 1 - (commands.length - others.length)))
}
