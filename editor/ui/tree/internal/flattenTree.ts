import type { ReactElement } from 'react';
import type { TreeViewItem } from '../TreeViewItem';

/** One row that can be seen when the tree is scrolled to it. */
export interface TreeNode<Item> {
  item: Item;
  id: string;
  name: string | ReactElement;
  depth: number;
  hasChildren: boolean;
  /** A folder, maybe an empty one. */
  canHaveChildren: boolean;
  isCollapsed: boolean;
  /** Shows only what a search found inside, and can't be opened or closed. */
  isCollapseDisabled: boolean;
}

/** The rows of leaves, kept from one search to the next: each key visits them all, and most stay as they are. */
export type SearchCache<Item> = Map<Item, { node: TreeNode<Item>; lowerCaseName: string }>;

interface FlattenOptions<Item> {
  items: Item[];
  getItemId: (item: Item) => string;
  getItemName: (item: Item) => string | ReactElement;
  getItemChildren: (item: Item) => Item[] | null;
  searchText: string;
  openIds: ReadonlySet<string>;
  idsOpenedInSearch: ReadonlySet<string>;
  forceAllOpened: boolean;
  /** Must be replaced when items change. */
  searchCache?: SearchCache<Item>;
}

export function flattenTree<Item extends TreeViewItem>(options: FlattenOptions<Item>): TreeNode<Item>[] {
  const { getItemId, getItemName, getItemChildren, openIds, idsOpenedInSearch, forceAllOpened } = options;
  const searchText = options.searchText.toLowerCase();
  const isSearching = searchText !== '';
  const rows: TreeNode<Item>[] = [];

  /** Returns whether the item has a row. Rows are added in place, and removed again if nothing matches. */
  const visit = (item: Item, depth: number, isParentOpenedInSearch: boolean): boolean => {
    const known = isSearching && options.searchCache?.get(item);
    if (known) {
      const isFound = forceAllOpened || isParentOpenedInSearch || known.lowerCaseName.includes(searchText);
      if (isFound) rows.push(known.node);
      return isFound;
    }

    const id = getItemId(item);
    const name = getItemName(item);
    const children = getItemChildren(item);
    const isOpen = forceAllOpened || openIds.has(id);
    const isOpenedInSearch = idsOpenedInSearch.has(id);

    const node: TreeNode<Item> = {
      item,
      id,
      name,
      depth,
      hasChildren: children !== null && children.length > 0,
      canHaveChildren: children !== null,
      isCollapsed: !isOpen,
      isCollapseDisabled: false,
    };
    const place = rows.push(node) - 1;

    if (children && (isOpen || isSearching || isOpenedInSearch))
      for (const child of children) visit(child, depth + 1, isOpenedInSearch);
    if (!isSearching) return true;

    const hasRowsInside = rows.length > place + 1;
    node.isCollapsed = !hasRowsInside || !isOpenedInSearch;
    node.isCollapseDisabled = hasRowsInside && !isOpenedInSearch;
    const lowerCaseName = typeof name === 'string' ? name.toLowerCase() : '';
    if (!children) options.searchCache?.set(item, { node, lowerCaseName });
    const isFound =
      forceAllOpened || isParentOpenedInSearch || hasRowsInside || lowerCaseName.includes(searchText);
    if (!isFound) rows.length = place;
    return isFound;
  };

  for (const item of options.items) visit(item, 0, false);
  return rows;
}
