import { dataItemContains } from '../../core/api/recordFilter'
import type { Block } from '../../core/plugs'
import { componentNamed } from '../../core/registry'
import type { DataRecord, DataValue } from '../../core/types'
import type { ViewBlock, ViewDefinition, VisibilityRule } from '../../core/views'

/** What definitions call this client, on every device. */
const PLATFORM = 'mobile'

/** One answer for each condition that the rule has. */
function answersOf(rule: VisibilityRule, item: DataRecord, permissions: string[]): boolean[] {
  if (typeof rule === 'string') return [rule === PLATFORM]
  const answers: boolean[] = []
  if (rule.platforms) answers.push([rule.platforms].flat().includes(PLATFORM))
  if (rule.operation?.filter) answers.push(dataItemContains(item, rule.operation.filter))
  if (rule.permissions) answers.push([rule.permissions].flat().some((name) => permissions.includes(name)))
  return answers
}

function isHidden({ hidden, visible }: ViewBlock, item: DataRecord, permissions: string[]) {
  const answers = (rule: VisibilityRule) => answersOf(rule, item, permissions)
  if (hidden) return [hidden].flat().some((rule) => answers(rule).some(Boolean))
  return !!visible && ![visible].flat().some((rule) => answers(rule).every(Boolean))
}

/** A block may name its filter by a path on the screen, as "{item.savedFilter}". This puts the value in its place. */
function withFilledFilter(block: ViewBlock, screen: DataRecord): ViewBlock {
  const defaults = block.relationship?.defaults
  const filter: DataValue = defaults?.operation.filter
  if (!defaults || typeof filter !== 'string' || !filter.includes('{')) return block

  const [path] = filter.slice(filter.lastIndexOf('{') + 1).split('}')
  const value = path.split('.').reduce<DataValue>((found, name) => found?.[name], screen)
  const operation = { ...defaults.operation, filter: value }
  return { ...block, relationship: { ...block.relationship, defaults: { ...defaults, operation } } }
}

export interface ShownBlock {
  /** By its place in the view a block stays the same one when others come and go. */
  key: number
  component: Block
  /** What stands above it. */
  title?: string
  block: ViewBlock
}

export const isTop = ({ position }: ViewBlock) => position?.toLowerCase() === 'top'

/**
 * The blocks around the record's own section, as its view describes them, for the record as it was read and for the
 * person's rights. Blocks of one title are hidden or shown together, related lists with them; the last rule decides. Most
 * of them belong to a stored record: a new one has only those that always show.
 */
export function arrangeBlocks(
  view: ViewDefinition,
  screen: { item: DataRecord; isNew: boolean } & DataRecord,
  permissions: string[],
) {
  const blocks = (view.views ?? []).flatMap((block, key): ShownBlock[] => {
    const component = componentNamed<Block>(block.name)
    const title = isTop(block) && block.showTitle === false ? undefined : block.title
    return component ? [{ key, component, title, block }] : []
  })
  const lower = blocks.filter(({ block }) => !isTop(block))
  const top = blocks.filter(({ block }) => isTop(block))

  const hidden = new Map<string | ViewBlock, boolean>()
  for (const { block } of [...lower, ...top]) {
    if (block.hidden || block.visible) hidden.set(block.title || block, isHidden(block, screen.item, permissions))
  }
  const isShown = ({ block }: ShownBlock) => !hidden.get(block.title || block) && (!screen.isNew || block.showAlways)
  const fill = (shown: ShownBlock) => ({ ...shown, block: withFilledFilter(shown.block, screen) })

  return {
    top: top.filter(isShown).map(fill),
    lower: lower.filter(isShown).map(fill),
    relationships: screen.isNew
      ? []
      : Object.values(view.relationships ?? {}).filter(({ title }) => !title || !hidden.get(title)),
  }
}
