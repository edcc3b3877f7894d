/**
 * Flattens labelled trees so that each node comes right before its own descendants.
 */
export interface TreeNode<Node> {
  id: number
  label: string
  children: Node[]
}

export const withDescendants = <Node extends TreeNode<Node>>(nodes: Node[]): Node[] =>
  nodes.flatMap((node) => [node, ...withDescendants(node.children)])
