/*
 * Computes the selection that follows from choosing a row, without changing its input. Single
 * selection is decided first, then a range from the anchor, then a plain or toggling choice. The
 * caller stores the returned anchor and passes it in again, which lets later ranges start from the
 * same row.
 */
import type { TreeViewItem } from '../TreeViewItem';
import type { TreeNode } from './flattenTree';

/** The anchor of a range selection, and the selection at that time. */
export interface SelectionAnchor<Item> {
  id: string;
  base: Item[];
}

interface SelectionInput<Item> {
  nodes: TreeNode<Item>[];
  selectedItems: Item[];
  anchor: SelectionAnchor<Item> | null;
  multiSelect: boolean;
  getItemId: (item: Item) => string;
}

export interface SelectionWish {
  /** Selects only this row; otherwise toggles it in the selection. */
  exclusive: boolean;
  extendFromAnchor: boolean;
}

export interface SelectionChange<Item> {
  selection: Item[];
  /**
   * Filled only when a row is toggled off, not when a new choice or range replaces other items.
   */
  removed: Item[];
  anchor: SelectionAnchor<Item>;
}

export const isSelectable = ({ isRoot, isPlaceholder }: TreeViewItem) => !isRoot && !isPlaceholder;

/** What selecting a row changes; null when it is what is selected already. */
export function selectNode<Item extends TreeViewItem>(
  { item, id }: Pick<TreeNode<Item>, 'item' | 'id'>,
  { exclusive, extendFromAnchor }: SelectionWish,
  { nodes, selectedItems, anchor, multiSelect, getItemId }: SelectionInput<Item>,
): SelectionChange<Item> | null {
  const startAnew = (selection: Item[], removed: Item[] = []) => ({
    selection,
    removed,
    anchor: { id, base: selection },
  });
  const isSelected = selectedItems.some((selected) => getItemId(selected) === id);
  if (!multiSelect) return isSelected && selectedItems.length === 1 ? null : startAnew([item]);

  if (extendFromAnchor) {
    // A row that isn't found has index -1, and sorting puts that first, so one check of "from"
    // covers both ends. It also lets a range run upwards.
    const [from, to] = [anchor?.id, id]
      .map((wanted) => nodes.findIndex((node) => node.id === wanted))
      .sort((a, b) => a - b);
    if (!anchor || from === -1) return startAnew([item]);
    const range = nodes.slice(from, to! + 1).filter((node) => isSelectable(node.item));
    const rangeIds = new Set(range.map((node) => node.id));
    // Starting from the base, not the current selection, lets a range shrink: with base "b", a
    // range to "d" gives "bcd", and a following one to "a" gives "ab".
    const kept = anchor.base.filter((selected) => !rangeIds.has(getItemId(selected)));
    return { selection: [...kept, ...range.map((node) => node.item)], removed: [], anchor };
  }

  if (exclusive) return startAnew([item]);
  if (!isSelected) return startAnew([...selectedItems, item]);
  return startAnew(
    selectedItems.filter((selected) => getItemId(selected) !== id),
    [item],
  );
}
