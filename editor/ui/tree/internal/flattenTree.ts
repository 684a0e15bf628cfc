import { makeTextFinder } from '@core/tables/textSearch';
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

/**
 * The rows of the leaves of each folder, by the folder's id and their index in it. Each key of a search visits them
 * all, and most stay as they are.
 */
export type SearchCache<Item> = Map<string, TreeNode<Item>[]>;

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
  const isSearching = options.searchText !== '';
  const isFoundIn = makeTextFinder(options.searchText);
  const isFound = ({ name }: TreeNode<Item>) => typeof name === 'string' && isFoundIn(name);
  const rows: TreeNode<Item>[] = [];

  const makeNode = (item: Item, depth: number, children: Item[] | null): TreeNode<Item> => ({
    item,
    id: getItemId(item),
    name: getItemName(item),
    depth,
    hasChildren: children !== null && children.length > 0,
    canHaveChildren: children !== null,
    isCollapsed: true,
    isCollapseDisabled: false,
  });

  const addItems = (items: Item[], parentId: string, depth: number, showsAll: boolean): void => {
    const leaves = options.searchCache?.get(parentId) ?? [];
    options.searchCache?.set(parentId, leaves);
    for (let index = 0; index < items.length; index++) {
      const item = items[index]!;
      let leaf = leaves[index];
      if (leaf?.item !== item) {
        const children = getItemChildren(item);
        if (children) {
          addFolder(makeNode(item, depth, children), children, showsAll);
          continue;
        }
        leaf = leaves[index] = makeNode(item, depth, null);
      }
      if (showsAll || isFound(leaf)) rows.push(leaf);
    }
  };

  /** Its row is added first, and removed again if nothing matches. */
  const addFolder = (node: TreeNode<Item>, children: Item[], isShown: boolean): void => {
    const place = rows.push(node) - 1;
    if (!isSearching) {
      node.isCollapsed = !forceAllOpened && !openIds.has(node.id);
      if (!node.isCollapsed) addItems(children, node.id, node.depth + 1, true);
      return;
    }
    const isOpened = idsOpenedInSearch.has(node.id);
    addItems(children, node.id, node.depth + 1, isOpened || forceAllOpened);
    const hasRowsInside = rows.length > place + 1;
    node.isCollapsed = !hasRowsInside || !isOpened;
    node.isCollapseDisabled = hasRowsInside && !isOpened;
    if (!isShown && !hasRowsInside && !isFound(node)) rows.length = place;
  };

  // What is kept open must stay in sight: a lesson points at it.
  addItems(options.items, '', 0, !isSearching || forceAllOpened);
  return rows;
}
