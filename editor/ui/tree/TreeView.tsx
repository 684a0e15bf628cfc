/*
 * Draws nested items as one flat, virtualized list: `flattenTree` turns them into nodes in display
 * order, and drawing, scrolling and the arrow keys work with indexes into that array. Open
 * folders, the row being renamed and the animated row are state kept here, while items and
 * selection belong to the caller, who hears of changes through callbacks and answers with new
 * props. Rows act through one `services` object built on stable callbacks. A scroll event first
 * updates the sticky ancestor rows, then the range of rows to draw. Parents steer the tree through
 * the ref handle, by item or by id.
 */
import { useForceRecompute } from '@foundation/hooks/useForceRecompute';
import { useStableCallback, useStableCallbacks } from '@foundation/hooks/useStableCallback';
import { clamp } from '@foundation/numbers';
import {
  type KeyboardEvent,
  type ReactElement,
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useDragDropManager } from 'react-dnd';
import { flushSync } from 'react-dom';
import { createDragSourceAndDropTarget } from '../dragAndDrop/createDragSourceAndDropTarget';
import { createDropTarget } from '../dragAndDrop/createDropTarget';
import { DropIndicator } from '../dragAndDrop/DropIndicator';
import { useAutoScrollWhileDragging } from '../dragAndDrop/useDragAutoScroll';
import { useIsDragging } from '../dragAndDrop/useIsDragging';
import {
  areStickyRowsEqual,
  computeParentIndexes,
  computeStickyRows,
  getStickyRowsHeight,
  maxStickyAncestorRows,
  type StuckRow,
} from '../lists/stickyAncestorRows';
import { ContextMenu, type ContextMenuHandle } from '../menus/ContextMenu';
import type { MenuItemTemplate } from '../menus/MenuItemTemplate';
import { EmptyMessage } from '../status/EmptyMessage';
import { useWindowSize } from '../window/useWindowSize';
import { getEndOfListPlace } from './internal/dropPosition';
import { flattenTree, type SearchCache, type TreeNode } from './internal/flattenTree';
import { StickyRows } from './internal/StickyRows';
import { isSelectable } from './internal/selectNode';
import { TreeContainer } from './internal/TreeContainer';
import { TreeRow, treeRowHeight, treeViewNavigationKeys } from './internal/TreeRow';
import {
  type DraggedTreeItem,
  getRowElementId,
  hasDragPayload,
  type TreeRowServices,
} from './internal/TreeRowServices';
import { useRenderedRows } from './internal/useRenderedRows';
import { useTreeViewSelection } from './internal/useTreeViewSelection';
import type { TreeDropPosition, TreeViewItem, TreeViewItemButton } from './TreeViewItem';

export { treeViewNavigationKeys };

/** "smart" scrolls no farther than it takes. */
export type TreeScrollAlign = 'smart' | 'start' | 'center' | 'end';

/**
 * Each method that takes an item turns it into an id with `getItemId`, so an equal id is enough
 * and the object needn't be the same. Scrolling to an id that has no row does nothing.
 */
export interface TreeViewHandle<Item> {
  /** For items that changed in place. */
  forceUpdateList: () => void;
  focus: () => void;
  scrollToItem: (item: Item, align?: TreeScrollAlign) => void;
  scrollToItemFromId: (id: string, align?: TreeScrollAlign) => void;
  /**
   * Only marks the row as being renamed: it doesn't scroll, so a row outside the drawn range needs
   * `scrollToItem` as well.
   */
  renameItem: (item: Item) => void;
  renameItemFromId: (id: string) => void;
  /**
   * Adds to the folders that are open outside a search. Ids already open are harmless.
   */
  openItems: (ids: string[]) => void;
  /**
   * Doesn't call `onCollapseItem`, unlike a folder closed from its row or by key.
   */
  closeItems: (ids: string[]) => void;
  /** Draws attention to the row. */
  animateItem: (item: Item) => void;
  animateItemFromId: (id: string) => void;
  /**
   * Answers in the order of the given items, from the folders opened outside a search. Those
   * opened by a search or by `forceAllOpened` don't count.
   */
  areItemsOpen: (items: Item[]) => boolean[];
  areItemsOpenFromId: (ids: string[]) => boolean[];
  /** Whether neither a closed folder nor the search hides the row. */
  hasRow: (id: string) => boolean;
}

export interface TreeViewProps<Item extends TreeViewItem> {
  /**
   * In pixels, as it enters the scroll calculations along with the row height.
   */
  height: number;
  width?: number;
  items: Item[];
  searchText?: string;
  /** Shown when the search finds no row. */
  notFoundMessage?: string;
  getItemName: (item: Item) => string | ReactElement;
  /**
   * Has to be unique in the tree: selection, open folders, renaming and focus are all tracked by
   * this id, and a lookup of a duplicate finds the last row that has it.
   */
  getItemId: (item: Item) => string;
  getItemHtmlId?: (item: Item, index: number) => string | null | undefined;
  /** A list for a folder, null for a leaf. */
  getItemChildren: (item: Item) => Item[] | null;
  /** The URL of an image, or "FOLDER". */
  getItemThumbnail?: (item: Item) => string | null | undefined;
  getItemDataset?: (item: Item) => Record<string, string> | null | undefined;
  /**
   * Called on a double click, which also toggles the row if it is a folder that can collapse.
   */
  onEditItem?: (item: Item) => void;
  buildMenuTemplate: (item: Item, index: number) => MenuItemTemplate[];
  getItemRightButton?: (item: Item) => TreeViewItemButton | TreeViewItemButton[] | null | undefined;
  renderRightComponent?: (item: Item) => ReactNode;
  selectedItems: Item[];
  onSelectItems: (newSelection: Item[], removedItems: Item[]) => void;
  multiSelect: boolean;
  /**
   * `isByKeyboard` is true for Enter and false for a click. Moving with the arrows selects without
   * calling this.
   */
  onClickItem?: (item: Item, isByKeyboard: boolean) => void;
  /**
   * Gets the trimmed name, and only when it isn't empty and differs from the current one.
   */
  onRenameItem: (item: Item, newName: string) => void;
  /**
   * Called when the user closes a folder outside a search. Folders closed during a search are not
   * reported, as that state is dropped with the search.
   */
  onCollapseItem?: (item: Item) => void;
  onMoveSelectionToItem: (item: Item, position: TreeDropPosition) => void;
  /**
   * Without it, each position is allowed.
   */
  canMoveSelectionToItem?: (item: Item, position: TreeDropPosition) => boolean;
  dragAndDropType: string;
  /**
   * While set, an open folder can't be collapsed.
   */
  forceAllOpened?: boolean;
  /**
   * Read on the first render only. Later changes have no effect; use `openItems` of the handle
   * instead.
   */
  initiallyOpenedNodeIds?: string[];
  /** Lets the left and right arrows walk through the tree. */
  arrowKeyNavigationProps?: {
    /**
     * Null, or an item that has no row at the moment, leaves the selection where it is. The same
     * goes for `onGetItemOutside`.
     */
    onGetItemInside: (item: Item) => Item | null;
    onGetItemOutside: (item: Item) => Item | null;
  };
  forceDefaultDraggingPreview?: boolean;
  /**
   * A row that is part of a selection of several keeps that selection, so that the menu can act on
   * all of it.
   */
  shouldSelectUponContextMenuOpening?: boolean;
  shouldHideMenuIcon?: (item: Item) => boolean;
  /** Keeps the folders around the first visible row in view. */
  enableStickyAncestors?: boolean;
  /** The tree's accessible name. */
  'aria-label'?: string;
  ref?: Ref<TreeViewHandle<Item>>;
}

/**
 * In milliseconds: how long a row stays marked as animated.
 */
const animationDuration = 400;
/** The context menu key opens the menu of the focused row. */
const mouseMenuButton = 2;
/**
 * One shared set, so that resetting the search gives the same reference each time and the memo of
 * the rows isn't invalidated for nothing.
 */
const noIds: ReadonlySet<string> = new Set();
/**
 * Builds a new set, as the old one is React state and must not be changed in place. Ids that
 * aren't in it are ignored.
 */
const without = (ids: ReadonlySet<string>, removed: string[]) =>
  new Set([...ids].filter((id) => !removed.includes(id)));

/** The editor's virtualized tree view, with selection, renaming, menus and drag and drop. */
export function TreeView<Item extends TreeViewItem>(props: TreeViewProps<Item>) {
  const {
    height,
    items,
    getItemId,
    getItemName,
    getItemChildren,
    searchText = '',
    forceAllOpened = false,
    forceDefaultDraggingPreview = false,
  } = props;
  const { isMobile } = useWindowSize();
  const treeId = useId();
  const scroller = useRef<HTMLDivElement>(null);
  const menu = useRef<ContextMenuHandle<{ item: Item; index: number }>>(null);
  const dragDropManager = useDragDropManager();

  // Rows -------------------------------------------------------------------------------------------------------
  const [openIds, setOpenIds] = useState<ReadonlySet<string>>(() => new Set(props.initiallyOpenedNodeIds));
  // The opened folders are stored with the text they belong to, so that a change of the text can
  // be noticed during render.
  const [search, setSearch] = useState({ text: searchText, openedIds: noIds });
  // Folders opened during a search close again when it ends.
  if (search.text !== searchText) setSearch({ text: searchText, openedIds: noIds });
  // In the render where the text changes, `search` still holds the old value, so the ids of the
  // old search are ignored here already.
  const idsOpenedInSearch = search.text === searchText ? search.openedIds : noIds;
  // The token changes no data. It is a dependency of the cache below, whose replacement makes the
  // rows be computed again even though `items` is the same array.
  const [updateToken, forceUpdateList] = useForceRecompute();

  // Replaced when the items or the functions that read them change, but kept when only the search
  // text or the open folders do, so its entries can serve from one keystroke to the next. Callers
  // should keep these functions stable, or it starts empty on each render.
  const searchCache = useMemo(
    (): SearchCache<Item> => new Map(),
    [items, getItemId, getItemName, getItemChildren, updateToken],
  );
  const nodes = useMemo(
    () =>
      flattenTree({
        items,
        getItemId,
        getItemName,
        getItemChildren,
        searchText,
        openIds,
        idsOpenedInSearch,
        forceAllOpened,
        searchCache,
      }),
    [
      items,
      getItemId,
      getItemName,
      getItemChildren,
      searchText,
      openIds,
      idsOpenedInSearch,
      forceAllOpened,
      searchCache,
    ],
  );
  const parentIndexes = useMemo(() => computeParentIndexes(nodes), [nodes]);
  // Gives -1 for a missing id and for a row that is hidden. Callers rely on that: `nodes[-1]` is
  // undefined, and `scrollToIndex` ignores negative indexes.
  const findNode = useCallback(
    (id: string | null | undefined) => (id == null ? -1 : nodes.findLastIndex((node) => node.id === id)),
    [nodes],
  );

  const toggle = (node: TreeNode<Item>) => {
    if (node.isCollapseDisabled) return;
    // The direction comes from how the row was drawn, not from the set: a collapsed node is added,
    // an open one removed.
    const change = (ids: ReadonlySet<string>) =>
      node.isCollapsed ? new Set([...ids, node.id]) : without(ids, [node.id]);
    if (!node.isCollapsed && forceAllOpened) return;
    // A search has its own set, so that `openIds` is untouched and the tree looks as before once
    // the text is cleared.
    if (searchText) return setSearch({ ...search, openedIds: change(search.openedIds) });
    if (!node.isCollapsed) props.onCollapseItem?.(node.item);
    setOpenIds(change);
  };

  // Scrolling --------------------------------------------------------------------------------------------------
  const { start, end, showRowsAt } = useRenderedRows(nodes.length, height, searchText);
  /** As of the last scroll event: reading the element's after the rows change would force a layout. */
  const scrollOffset = useRef(0);
  const [knownStuckRows, setStuckRows] = useState<StuckRow[]>([]);
  // When a search shortens the list, the sticky rows are stale until the effect below has run.
  const stuckRows = knownStuckRows.filter(({ index }) => index < nodes.length);
  // Does nothing without `enableStickyAncestors`, and then `knownStuckRows` stays as it was.
  const updateStuckRows = useStableCallback((offset: number) => {
    if (!props.enableStickyAncestors) return;
    const stuck = computeStickyRows({
      flattenedData: nodes,
      parentIndexes,
      scrollOffset: offset,
      listHeight: height,
      maxCount: maxStickyAncestorRows,
      // Rows all have the same height, so a place and an index convert by multiplication. With
      // rows 20 high, row 7 starts at 140, and an offset of 150 is in row floor(7.5) = 7.
      getRowTop: (index) => index * treeRowHeight,
      getRowHeight: () => treeRowHeight,
      getRowIndexAt: (top) => Math.floor(top / treeRowHeight),
    });
    // Returning the current array when nothing changed lets React skip the render, which matters
    // as this runs on each scroll event.
    setStuckRows((current) => (areStickyRowsEqual(current, stuck) ? current : stuck));
  });
  // The remembered offset can lie beyond the end of a list that has just become shorter, so it is
  // limited to the last possible one. With 15 rows of 20 in a height of 200 that is 100, so a
  // remembered 400 becomes 100. A list that fits gives 0.
  useLayoutEffect(
    () => updateStuckRows(clamp(nodes.length * treeRowHeight - height, 0, scrollOffset.current)),
    [props.enableStickyAncestors, nodes, height],
  );

  // A new search starts at the top. The assignment fires a scroll event, and its handler then
  // updates the remembered offset, the sticky rows and the drawn range.
  useLayoutEffect(() => {
    if (scroller.current && scrollOffset.current > 0) scroller.current.scrollTop = 0;
  }, [searchText]);

  const scrollToIndex = (index: number, align: TreeScrollAlign = 'smart') => {
    const element = scroller.current;
    if (!element || index < 0) return;
    // Sticky ancestors cover the top of the list, so a row placed at the very top would be hidden
    // behind its own parents. Their height is kept free above it.
    const above = props.enableStickyAncestors
      ? getStickyRowsHeight({
          parentIndexes,
          index,
          maxCount: maxStickyAncestorRows,
          listHeight: height,
          getRowHeight: () => treeRowHeight,
        })
      : 0;
    const top = index * treeRowHeight;
    const bottom = top + treeRowHeight;
    const offset = element.scrollTop;
    // The browser limits `scrollTop` to the valid range, so no clamping is needed. For "smart",
    // with rows of 20, a height of 200 and an offset of 0, row 10 spans 200 to 220: its bottom is
    // below the view, so the offset becomes 220 - 200 = 20. A row already in full view matches no
    // branch and nothing moves.
    if (align === 'center') element.scrollTop = top - (height - treeRowHeight) / 2;
    else if (align === 'start' || top < offset + above) element.scrollTop = top - above;
    else if (align === 'end' || bottom > offset + height) element.scrollTop = bottom - height;
  };

  // Selection and renaming -------------------------------------------------------------------------------------
  const { selectedItems, multiSelect } = props;
  const selectedIds = useMemo(() => new Set(selectedItems.map(getItemId)), [selectedItems, getItemId]);
  const { select, focusedId } = useTreeViewSelection({ ...props, nodes });
  // The focused row wins over the selection. Without one, the first selected item is current, and
  // with an empty selection there is none.
  const getCurrentId = () => focusedId.current ?? (selectedItems[0] && getItemId(selectedItems[0]));
  const currentId = getCurrentId();
  const currentIndex = useMemo(() => findNode(currentId), [findNode, currentId]);
  /** Where the focus goes when the current row is removed. */
  const lastIndex = useRef(0);
  // Keeps the old index when the current row is gone, which is just when `onKeyDown` needs it.
  const rememberCurrentIndex = useStableCallback(() => {
    // An external selection has only now moved the focus.
    const index = findNode(getCurrentId());
    if (index >= 0) lastIndex.current = index;
  });
  useEffect(() => rememberCurrentIndex(), [nodes, selectedItems]);
  const [renamedId, setRenamedId] = useState<string | null>(null);

  const [animatedId, setAnimatedId] = useState<string | null>(null);
  // Another id restarts the timer, and unmounting clears it. Setting the id that is already
  // animated changes no state, so its first timer runs on.
  useEffect(() => {
    if (!animatedId) return;
    const timer = setTimeout(() => setAnimatedId(null), animationDuration);
    return () => clearTimeout(timer);
  }, [animatedId]);

  // A plain click replaces the selection. Ctrl or Meta makes it non-exclusive, and Shift extends
  // from the anchor.
  const click: TreeRowServices<Item>['onClick'] = (node, event) => {
    select(node, {
      exclusive: !event.shiftKey && !event.ctrlKey && !event.metaKey,
      extendFromAnchor: event.shiftKey,
    });
    props.onClickItem?.(node.item, false);
  };

  // What rows call ---------------------------------------------------------------------------------------------
  const calls = useStableCallbacks({
    onToggle: toggle,
    onClick: click,
    onDoubleClick: (node: TreeNode<Item>) => {
      props.onEditItem?.(node.item);
      if (node.hasChildren && !node.isCollapseDisabled) toggle(node);
    },
    onOpenMenu: (...[node, index, { clientX, clientY }]: Parameters<TreeRowServices<Item>['onOpenMenu']>) => {
      // A drag that is still running is ended first, so that the menu doesn't open in the middle
      // of it.
      if (dragDropManager.getMonitor().isDragging()) dragDropManager.getActions().endDrag();
      const isInSelection = selectedIds.has(node.id) && selectedIds.size > 1;
      if (props.shouldSelectUponContextMenuOpening && isSelectable(node.item) && !isInSelection)
        click(node, { shiftKey: false, ctrlKey: false, metaKey: false });
      menu.current?.open(clientX, clientY, { item: node.item, index });
    },
    onBeginDrag: (node: TreeNode<Item>): DraggedTreeItem => {
      // A drop moves the selection, not the dragged row, so a row outside the selection has to be
      // selected before it is dragged.
      if (!selectedIds.has(node.id)) select(node, { exclusive: true, extendFromAnchor: false });
      const { name, item } = node;
      // `services` is declared further down. That works because this runs on a drag, after the
      // render has finished.
      if (!hasDragPayload(node, services) || typeof name !== 'string') return {};
      const thumbnail = props.getItemThumbnail?.(item) ?? undefined;
      return { name, thumbnail, is3D: item.content?.is3D?.() ?? false };
    },
    canDrop: (item: Item, position: TreeDropPosition) =>
      props.canMoveSelectionToItem?.(item, position) ?? true,
    onDrop: props.onMoveSelectionToItem,
    // Leaves renaming mode in any case. A name of only spaces is trimmed to nothing and dropped,
    // like an unchanged one.
    onEndRenaming: (node: TreeNode<Item>, name: string) => {
      setRenamedId(null);
      const newName = name.trim();
      if (newName && newName !== node.name) props.onRenameItem(node.item, newName);
    },
    // Without this the focus would be lost with the removed input, and the keys would no longer
    // reach the tree.
    onRenamingInputGone: () => scroller.current?.focus({ preventScroll: true }),
  });

  const { dragAndDropType, getItemHtmlId, getItemThumbnail, getItemDataset } = props;
  const { getItemRightButton, renderRightComponent, shouldHideMenuIcon } = props;
  // These are component types: new ones on each render would make React unmount and remount
  // everything inside them, losing scroll position and running drags.
  const { DragSourceAndDropTarget, EndOfListDropTarget } = useMemo(
    () => ({
      DragSourceAndDropTarget: createDragSourceAndDropTarget<DraggedTreeItem>(dragAndDropType, {
        touchDragStart: 'afterHold',
      }),
      EndOfListDropTarget: createDropTarget(dragAndDropType),
    }),
    [dragAndDropType],
  );
  // `calls` is left out of the dependencies because its functions keep their identity. A prop that
  // rows read must be listed, or they keep using the old one.
  const services = useMemo(
    (): TreeRowServices<Item> => ({
      ...calls,
      treeId,
      indentation: isMobile ? 12 : 16,
      isMobile,
      forceDefaultDraggingPreview,
      DragSourceAndDropTarget,
      getItemHtmlId,
      getItemThumbnail,
      getItemDataset,
      getItemRightButton,
      renderRightComponent,
      shouldHideMenuIcon,
    }),
    [
      treeId,
      isMobile,
      forceDefaultDraggingPreview,
      DragSourceAndDropTarget,
      getItemHtmlId,
      getItemThumbnail,
      getItemDataset,
      getItemRightButton,
      renderRightComponent,
      shouldHideMenuIcon,
    ],
  );

  // Keyboard ---------------------------------------------------------------------------------------------------
  const goTo = (index: number, event: KeyboardEvent) => {
    const node = nodes[index];
    // The searches in `onKeyDown` give -1 when there is no further row, so at either end of the
    // list the selection stays.
    if (!node) return;
    scrollToIndex(index);
    // Shift extends the selection only with the up and down arrows. With other keys, or in a tree
    // of single selection, the target row replaces it.
    const isExtending = multiSelect && event.shiftKey && /^Arrow(Up|Down)$/.test(event.key);
    select(node, { exclusive: true, extendFromAnchor: isExtending });
  };
  const goToItem = (item: Item | null, event: KeyboardEvent) => {
    if (item) goTo(findNode(getItemId(item)), event);
  };

  /** Moves the selection past the next row of its level, or out of its folder. */
  const nudge = (step: -1 | 1) => {
    // `onKeyDown` has checked that there is a current row before it calls this.
    const { depth } = nodes[currentIndex]!;
    // Deeper rows are skipped, as they are inside a neighbour, and so are selected ones, as they
    // move along. The product keeps one side: from row 4 with step -1, row 3 gives 1 and passes,
    // while row 5 gives -1.
    const isBeside = (node: TreeNode<Item>, index: number) =>
      node.depth <= depth && (index - currentIndex) * step > 0 && !selectedIds.has(node.id);
    // Up takes the last match and down the first, which in both cases is the nearest.
    const next = step < 0 ? nodes.findLast(isBeside) : nodes.find(isBeside);
    if (!next) return;
    // Take A at depth 0 holding B and C at depth 1, then D at depth 0. B moving down goes after C.
    // C moving down meets D, which is shallower, so it goes before D and thus leaves A. B moving
    // up goes before A.
    const position = step > 0 && next.depth === depth ? 'after' : 'before';
    if (calls.canDrop(next.item, position)) props.onMoveSelectionToItem(next.item, position);
  };

  const onKeyDown = (event: KeyboardEvent) => {
    if (!treeViewNavigationKeys.includes(event.key)) return;
    // Enter presses a focused button of a row.
    if (event.key === 'Enter' && (event.target as Element).closest('button')) return;
    const current = nodes[currentIndex];
    // The current row was removed or hidden, or nothing is selected. Whatever the navigation key,
    // go to the first selectable row at or after the remembered place, else to the last one. If
    // row 4 was the last and is gone, the search from 4 finds nothing and row 3 is taken.
    if (!current) {
      const next = nodes.findIndex(({ item }, index) => index >= lastIndex.current && isSelectable(item));
      return goTo(next >= 0 ? next : nodes.findLastIndex(({ item }) => isSelectable(item)), event);
    }
    // Has to come before the plain arrows, which would move the selection instead of the items.
    if (event.altKey && /^Arrow(Up|Down)$/.test(event.key)) {
      event.preventDefault();
      return nudge(event.key === 'ArrowUp' ? -1 : 1);
    }
    const navigation = props.arrowKeyNavigationProps;
    // Returns before `preventDefault`, so that the browser keeps its own use of these keys. It
    // also guarantees `navigation` in the branches below.
    if ((event.key === 'ArrowRight' || event.key === 'ArrowLeft') && !navigation) return;
    event.preventDefault();

    if (event.key === 'Enter') props.onClickItem?.(current.item, true);
    else if (event.key === 'ArrowDown')
      goTo(
        nodes.findIndex(({ item }, index) => index > currentIndex && isSelectable(item)),
        event,
      );
    else if (event.key === 'ArrowUp')
      goTo(
        nodes.findLastIndex(({ item }, index) => index < currentIndex && isSelectable(item)),
        event,
      );
    else if (event.key === 'ArrowRight') {
      // The first press opens a closed folder and stays on it; the next one goes inside. ArrowLeft
      // mirrors this: it closes an open folder first, then goes out.
      if (current.canHaveChildren && current.isCollapsed) toggle(current);
      else goToItem(navigation!.onGetItemInside(current.item), event);
    } else if (current.canHaveChildren && !current.isCollapsed) toggle(current);
    else goToItem(navigation!.onGetItemOutside(current.item), event);
  };

  // Handle -----------------------------------------------------------------------------------------------------
  const scrollToId = (id: string, align?: TreeScrollAlign) => scrollToIndex(findNode(id), align);
  const areOpen = (ids: string[]) => ids.map((id) => openIds.has(id));
  // Without a dependency list the handle is rebuilt on each render, so that its methods see the
  // current rows and open folders.
  useImperativeHandle(props.ref, () => ({
    forceUpdateList,
    focus: () => scroller.current?.focus({ preventScroll: true }),
    scrollToItem: (item, align) => scrollToId(getItemId(item), align),
    scrollToItemFromId: scrollToId,
    renameItem: (item) => setRenamedId(getItemId(item)),
    renameItemFromId: setRenamedId,
    // Works from the latest state, so several calls before the next render add up instead of
    // overwriting each other.
    openItems: (ids) => setOpenIds((current) => new Set([...current, ...ids])),
    closeItems: (ids) => setOpenIds((current) => without(current, ids)),
    animateItem: (item) => setAnimatedId(getItemId(item)),
    animateItemFromId: setAnimatedId,
    areItemsOpen: (items) => areOpen(items.map(getItemId)),
    areItemsOpenFromId: areOpen,
    hasRow: (id) => findNode(id) >= 0,
  }));

  // Drawing ----------------------------------------------------------------------------------------------------
  const isOwnDrag = useIsDragging(dragAndDropType);
  useAutoScrollWhileDragging(() => scroller.current);
  // Null means that there is no place to drop at the end, and the drop target then refuses.
  const endOfList = useMemo(() => getEndOfListPlace(nodes, parentIndexes), [nodes, parentIndexes]);
  const rowsHeight = nodes.length * treeRowHeight;
  const lastStuckRow = stuckRows.at(-1);

  // Draws a row at its place in the list or, given a `stuckRow`, at its place in the sticky area.
  // An ancestor can be drawn in both at once; the keys don't clash because the parents differ.
  const drawRow = (index: number, stuckRow?: StuckRow) => {
    const node = nodes[index]!;
    return (
      <TreeRow
        // By place, so that a search updates the rows instead of mounting others. A name being typed follows its row.
        key={renamedId === node.id ? `renamed-${node.id}` : index}
        node={node}
        index={index}
        top={stuckRow?.top ?? index * treeRowHeight}
        isSelected={selectedIds.has(node.id)}
        isCurrent={index === currentIndex}
        isRenaming={renamedId === node.id}
        isAnimated={animatedId === node.id}
        onStickyClick={stuckRow && scrollToStuckPlace}
        services={services}
      />
    );
  };
  // Scrolls so that the row's own place is just under the ancestors stuck above it. Row 12 in
  // third place has two above it, so row 10 goes to the top and rows 10 and 11 are covered by
  // those two.
  const scrollToStuckPlace = useStableCallback((index: number) => {
    const place = stuckRows.findIndex((row) => row.index === index);
    if (scroller.current) scroller.current.scrollTop = (index - place) * treeRowHeight;
  });

  return (
    <EndOfListDropTarget
      canDrop={() => endOfList !== null && calls.canDrop(endOfList.node.item, endOfList.position)}
      drop={(monitor) => {
        // Over a row, the row decides.
        if (endOfList && monitor.isOver({ shallow: true }))
          calls.onDrop(endOfList.node.item, endOfList.position);
      }}
    >
      {({ connectDropTarget, isOver, canDrop }) => (
        <TreeContainer style={{ height, width: typeof props.width === 'number' ? props.width : '100%' }}>
          {searchText && nodes.length === 0 && props.notFoundMessage && (
            <EmptyMessage style={{ position: 'absolute', top: 0, left: 0, right: 0, padding: 10 }}>
              {props.notFoundMessage}
            </EmptyMessage>
          )}
          {connectDropTarget(
            <div
              ref={scroller}
              className="scroller"
              role="tree"
              aria-label={props['aria-label']}
              aria-multiselectable={multiSelect}
              aria-activedescendant={
                currentIndex >= start && currentIndex < end
                  ? getRowElementId(services, nodes[currentIndex]!, currentIndex)
                  : undefined
              }
              tabIndex={0}
              // A clicked row unmounts when it is scrolled away, so the list itself keeps the focus.
              onFocus={({ target, currentTarget }) => {
                // `focus` events bubble in React, so this also sees rows. Buttons and the renaming
                // input have other roles and keep their focus.
                if (target.role === 'treeitem') currentTarget.focus({ preventScroll: true });
              }}
              onKeyDown={onKeyDown}
              onContextMenu={(event) => {
                const node = nodes[currentIndex];
                if (!node || event.button === mouseMenuButton) return;
                event.preventDefault();
                const { left, top } = event.currentTarget.getBoundingClientRect();
                // The lower edge of the row on screen, so that the menu doesn't cover it. With the
                // list at 100, rows of 20 and an offset of 40, row 3 ends at 100 + 80 - 40 = 140.
                const rowBottom = top + (currentIndex + 1) * treeRowHeight - event.currentTarget.scrollTop;
                calls.onOpenMenu(node, currentIndex, { clientX: left + treeRowHeight, clientY: rowBottom });
              }}
              onScroll={({ currentTarget }) => {
                // Read once: after the rows change, reading it would force a layout.
                const { scrollTop } = currentTarget;
                scrollOffset.current = scrollTop;
                // In the same frame: while they are missing, a click meets what they will cover, and gets lost.
                flushSync(() => updateStuckRows(scrollTop));
                // Outside `flushSync`, so this part of the update needn't be finished before the
                // handler returns.
                showRowsAt(scrollTop);
              }}
            >
              {props.enableStickyAncestors && (
                <StickyRows height={lastStuckRow ? lastStuckRow.top + lastStuckRow.height : 0}>
                  {stuckRows.map((row, place) => (
                    <div key={row.index} style={{ position: 'relative', zIndex: stuckRows.length - place }}>
                      {drawRow(row.index, row)}
                    </div>
                  ))}
                </StickyRows>
              )}
              <div
                className="rows"
                role="none"
                style={{ height: rowsHeight + (isOwnDrag ? treeRowHeight : 0) }}
              >
                {Array.from({ length: end - start }, (_, place) => drawRow(start + place))}
                {isOver && endOfList?.position === 'after' && (
                  <div
                    className="endOfList"
                    style={{ top: rowsHeight - 1, left: endOfList.node.depth * services.indentation }}
                  >
                    <DropIndicator canDrop={canDrop} />
                  </div>
                )}
              </div>
            </div>,
          )}
          <ContextMenu
            ref={menu}
            buildMenuTemplate={(_i18n, { item, index }) => props.buildMenuTemplate(item, index)}
          />
        </TreeContainer>
      )}
    </EndOfListDropTarget>
  );
}
