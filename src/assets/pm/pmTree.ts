import type { TreeNode } from '../../widgets/treeNode'

export interface Pm {
  pmId: number
  name: string
  description?: string | null
  /** The PM that this one names as its parent. */
  parentPMId?: number | null
}
export interface PmNode extends TreeNode<PmNode> {
  description?: string | null
}

/**
 * Each PM stands above the one that it names as its parent. One that several name stands below the first of them, and
 * where they name each other in a circle, the first one is at the top.
 */
export function pmTree(pms: Pm[]): PmNode[] {
  const left = new Map(pms.map((pm) => [pm.pmId, pm]))
  const firstAbove = ({ pmId }: Pm) => pms.find(({ parentPMId }) => parentPMId === pmId)

  function take(pm: Pm): PmNode {
    left.delete(pm.pmId)
    const named = left.get(pm.parentPMId ?? 0)
    const children = named && firstAbove(named) === pm ? [take(named)] : []
    return { id: pm.pmId, label: pm.name, description: pm.description, children }
  }

  const roots = pms.filter((pm) => !firstAbove(pm)).map(take)
  for (const pm of pms) if (left.has(pm.pmId)) roots.push(take(pm))
  return roots
}
