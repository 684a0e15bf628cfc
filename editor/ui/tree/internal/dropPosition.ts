import type { TreeDropPosition, TreeViewItem } from '../TreeViewItem';
import type { TreeNode } from './flattenTree';

/** Where a drop lands, by the distance of the pointer from the top of a row. */
export function getDropPosition<Item extends TreeViewItem>(
  { item, canHaveChildren, isCollapsed }: Pick<TreeNode<Item>, 'item' | 'canHaveChildren' | 'isCollapsed'>,
  distance: number,
): TreeDropPosition {
  if (item.isRoot) return 'inside';
  if (!canHaveChildren) return distance <= 16 ? 'before' : 'after';
  if (distance <= 6) return 'before';
  return !isCollapsed || distance <= 26 ? 'inside' : 'after';
}

export interface DropPlace<Item> {
  node: TreeNode<Item>;
  position: TreeDropPosition;
}

/** Where a drop under the last row lands: after the highest folder around that row, inside its section. */
export function getEndOfListPlace<Item extends TreeViewItem>(
  nodes: TreeNode<Item>[],
  parentIndexes: number[],
): DropPlace<Item> | null {
  let index = nodes.length - 1;
  let node = nodes[index];
  if (!node) return null;
  if (node.item.isRoot) return { node, position: 'inside' };
  for (;;) {
    index = parentIndexes[index]!;
    const parent = nodes[index];
    if (!parent || parent.item.isRoot) return { node, position: 'after' };
    node = parent;
  }
}
