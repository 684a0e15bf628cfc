import type { ReactElement } from 'react';
import type { TreeViewItem } from '../TreeViewItem';

/** One row that can be seen when the tree is scrolled to it. */
export interface TreeNode<Item> {
  readonly item: Item;
  readonly id: string;
  readonly name: string | ReactElement;
  readonly depth: number;
  readonly hasChildren: boolean;
  /** A folder, maybe an empty one. */
  readonly canHaveChildren: boolean;
  isCollapsed: boolean;
  /** Shows only what a search found inside, and can't be opened or closed. */
  isCollapseDisabled: boolean;
}

interface ItemReaders<Item> {
  getItemId: (item: Item) => string;
  getItemName: (item: Item) => string | ReactElement;
}

/** A tree can have thousands of rows, of which few are ever shown: texts are only made when something reads them. */
class Row<Item> implements TreeNode<Item> {
  readonly hasChildren: boolean;
  readonly canHaveChildren: boolean;
  isCollapsed = true;
  isCollapseDisabled = false;
  private knownId: string | undefined = undefined;
  private knownName: string | ReactElement | undefined = undefined;
  private knownText: string | undefined = undefined;

  constructor(
    readonly item: Item,
    readonly depth: number,
    children: Item[] | null,
    private readonly readers: ItemReaders<Item>,
  ) {
    this.hasChildren = children !== null && children.length > 0;
    this.canHaveChildren = children !== null;
  }

  get id(): string {
    this.knownId ??= this.readers.getItemId(this.item);
    return this.knownId;
  }
  get name(): string | ReactElement {
    this.knownName ??= this.readers.getItemName(this.item);
    return this.knownName;
  }
  get searchableText(): string {
    this.knownText ??= typeof this.name === 'string' ? this.name.toLowerCase() : '';
    return this.knownText;
  }
}

/**
 * The rows of the leaves of each folder, by the folder's id and their index in it. Each key of a search visits them
 * all, and most stay as they are.
 */
export type SearchCache<Item> = Map<string, Row<Item>[]>;

interface FlattenOptions<Item> extends ItemReaders<Item> {
  items: Item[];
  getItemChildren: (item: Item) => Item[] | null;
  searchText: string;
  openIds: ReadonlySet<string>;
  idsOpenedInSearch: ReadonlySet<string>;
  forceAllOpened: boolean;
  /** Must be replaced when items change. */
  searchCache?: SearchCache<Item>;
}

export function flattenTree<Item extends TreeViewItem>(options: FlattenOptions<Item>): TreeNode<Item>[] {
  const { getItemChildren, openIds, idsOpenedInSearch, forceAllOpened } = options;
  const searchText = options.searchText.toLowerCase();
  const isSearching = searchText !== '';
  const rows: Row<Item>[] = [];
  const readers = { getItemId: options.getItemId, getItemName: options.getItemName };

  const addItems = (items: Item[], parentId: string, depth: number, showsAll: boolean): void => {
    const leaves = options.searchCache?.get(parentId) ?? [];
    options.searchCache?.set(parentId, leaves);
    for (let index = 0; index < items.length; index++) {
      const item = items[index]!;
      let leaf = leaves[index];
      if (leaf?.item !== item) {
        const children = getItemChildren(item);
        if (children) {
          addFolder(new Row(item, depth, children, readers), children, showsAll);
          continue;
        }
        leaf = leaves[index] = new Row(item, depth, null, readers);
      }
      if (showsAll || leaf.searchableText.includes(searchText)) rows.push(leaf);
    }
  };

  /** Its row is added first, and removed again if nothing matches. */
  const addFolder = (node: Row<Item>, children: Item[], isShown: boolean): void => {
    const place = rows.push(node) - 1;
    if (!isSearching) {
      node.isCollapsed = !forceAllOpened && !openIds.has(node.id);
      if (!node.isCollapsed) addItems(children, node.id, node.depth + 1, true);
      return;
    }
    const isOpened = idsOpenedInSearch.has(node.id);
    addItems(children, node.id, node.depth + 1, isOpened);
    const hasRowsInside = rows.length > place + 1;
    node.isCollapsed = !hasRowsInside || !isOpened;
    node.isCollapseDisabled = hasRowsInside && !isOpened;
    if (!isShown && !hasRowsInside && !node.searchableText.includes(searchText)) rows.length = place;
  };

  addItems(options.items, '', 0, !isSearching);
  return rows;
}
