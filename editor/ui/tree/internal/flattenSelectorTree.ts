/*
 * Turns the nested items of a selector into the flat list of rows to draw, and finds the row at a
 * given offset. Without a search, openIds decides which children are listed; with one, the matches
 * and the rows toggled meanwhile do. Offsets are set last, once the search has dropped its rows,
 * so they increase down the list, as the binary search of findRowAtOffset needs.
 */
import { makeTextFinder } from '@core/tables/textSearch';
import type { SelectorTreeItem } from '../SelectorTreeItem';

export interface SelectorRow<Choice> {
  item: SelectorTreeItem<Choice>;
  depth: number;
  top: number;
  height: number;
  collapsed: boolean;
  /** The row only shows what the search found inside. */
  disableCollapse: boolean;
}

interface FlattenOptions {
  searchText: string;
  openIds: ReadonlySet<string>;
  /** Rows that the user opened or closed during the current search. */
  toggledInSearch: ReadonlySet<string>;
  forceAllOpened: boolean;
}

export function flattenSelectorTree<Choice>(
  items: readonly SelectorTreeItem<Choice>[],
  { searchText, openIds, toggledInSearch, forceAllOpened }: FlattenOptions,
): SelectorRow<Choice>[] {
  // A search of spaces alone counts as no search.
  const wanted = searchText.trim();
  const isFoundIn = makeTextFinder(wanted);
  const rows: SelectorRow<Choice>[] = [];

  const visit = (item: SelectorTreeItem<Choice>, depth: number, isParentOpenedBySearch: boolean) => {
    const isOpen = forceAllOpened || openIds.has(item.id);
    const height = item.description || item.displayAsPrimaryButton ? 44 : 32;
    const row = { item, depth, top: 0, height, collapsed: !isOpen, disableCollapse: false };
    // Added before its children so that it comes above them; the search may remove it again below.
    const index = rows.push(row) - 1;
    if (!wanted) {
      if (isOpen) for (const child of item.children ?? []) visit(child, depth + 1, false);
      return;
    }

    const matches = isFoundIn(item.name);
    // An exclusive or: toggling closes a row that its match opened, and opens one that stayed
    // closed.
    const isOpenedBySearch = (matches && !!item.openIfSearchMatches) !== toggledInSearch.has(item.id);
    // Children are visited even in a closed row, since a match deeper down must keep its ancestors
    // visible.
    for (const child of item.children ?? []) visit(child, depth + 1, isOpenedBySearch);
    const showsChildren = rows.length > index + 1;
    row.collapsed = !showsChildren;
    row.disableCollapse = showsChildren && !isOpenedBySearch;
    // No child was kept at this point, so the cut removes just this row.
    if (!(matches || showsChildren || isParentOpenedBySearch || item.ignoresSearch)) rows.length = index;
  };
  for (const item of items) visit(item, 0, false);

  let top = 0;
  for (const row of rows) {
    row.top = top;
    top += row.height;
  }
  return rows;
}

/** Returns the index of the last row that starts at or above the offset. */
export function findRowAtOffset(rows: readonly { top: number }[], offset: number): number {
  // An empty list skips the loop and returns 0, which is not a valid index there.
  let [low, high] = [0, rows.length - 1];
  while (low < high) {
    // Rounded up so that low = middle always moves on: with 0 and 1, rounding down would give 0
    // forever.
    const middle = Math.ceil((low + high) / 2);
    if (rows[middle]!.top <= offset) low = middle;
    else high = middle - 1;
  }
  return low;
}
