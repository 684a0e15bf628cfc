/*
 * Connects selectNode to a selection held by the caller. A choice passes the stored anchor in,
 * stores the new one and reports the change through onSelectItems; when the selection then arrives
 * as a new array, an effect decides whether anchor and focus still apply. Both are refs, so
 * changing them renders nothing.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useEffect, useRef } from 'react';
import type { TreeViewItem } from '../TreeViewItem';
import type { TreeNode } from './flattenTree';
import { type SelectionAnchor, type SelectionWish, selectNode } from './selectNode';

interface TreeViewSelectionOptions<Item> {
  nodes: TreeNode<Item>[];
  selectedItems: Item[];
  onSelectItems: (newSelection: Item[], removedItems: Item[]) => void;
  multiSelect: boolean;
  getItemId: (item: Item) => string;
}

/** The caller owns the selection. This hook keeps the range anchor and the focused row. */
export function useTreeViewSelection<Item extends TreeViewItem>(options: TreeViewSelectionOptions<Item>) {
  const { selectedItems, getItemId } = options;
  const anchor = useRef<SelectionAnchor<Item> | null>(null);
  const focusedId = useRef<string | null>(null);
  // Tells the effect that the new selection came from select, so the anchor survives even if the
  // focused row was just toggled off.
  const isOwnChange = useRef(false);

  const onSelectionChanged = useStableCallback(() => {
    if (selectedItems.length === 0) anchor.current = null;
    else if (!isOwnChange.current && !selectedItems.some((item) => getItemId(item) === focusedId.current)) {
      // The selection changed externally: keyboard navigation continues from there.
      focusedId.current = null;
      anchor.current = null;
    }
    isOwnChange.current = false;
  });
  // Compares the array by identity: a new array with the same items runs the check too.
  useEffect(() => onSelectionChanged(), [selectedItems]);

  const select = (node: Pick<TreeNode<Item>, 'item' | 'id'>, wish: SelectionWish) => {
    // Focus moves even if the selection stays the same.
    focusedId.current = node.id;
    const change = selectNode(node, wish, { ...options, anchor: anchor.current });
    if (!change) return;
    anchor.current = change.anchor;
    isOwnChange.current = true;
    options.onSelectItems(change.selection, change.removed);
  };
  return { select, focusedId };
}
