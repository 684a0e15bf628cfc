import { isOfInputMethod } from '@runtime/pages/inputMethods';
import {
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { isCommandOrCtrlHeld } from '../keyboard/keys';
import { useElementSize } from '../layout/useElementSize';
import {
  computeParentIndexes,
  computeStickyRows,
  getStickyRowsHeight,
  maxStickyAncestorRows,
} from '../lists/stickyAncestorRows';
import { useWindowSize } from '../window/useWindowSize';
import { findRowAtOffset, flattenSelectorTree, type SelectorRow } from './internal/flattenSelectorTree';
import { SelectorTreeRow } from './internal/SelectorTreeRow';
import { StickyRows } from './internal/StickyRows';
import { TreeContainer } from './internal/TreeContainer';
import type { SelectorTreeItem } from './SelectorTreeItem';

export interface SelectorTreeViewHandle {
  /** Lets a search bar drive the tree with ArrowUp, ArrowDown and Enter while it keeps the focus. */
  handleSearchBarKey: (event: KeyboardEvent) => void;
}

interface SelectorTreeViewProps<Choice> {
  items: readonly SelectorTreeItem<Choice>[];
  /** Keeps the items whose name contains it, with their ancestors. */
  searchText?: string;
  /** The first selected row is scrolled into view when the tree appears. */
  isSelected: (choice: Choice) => boolean;
  onChoose: (choice: Choice) => void;
  /** Only read on mount. */
  initiallyOpenedNodeIds?: readonly string[];
  forceAllOpened?: boolean;
  iconSize?: number;
  /** Keeps the opened rows, unlike unmounting. */
  hidden?: boolean;
  /** Shown in place of the tree when it has no row. */
  emptyState?: ReactNode;
  'aria-label': string;
  ref?: Ref<SelectorTreeViewHandle>;
}

const overscan = 8;
/** Assumed until the first measure, so that the first paint has rows. */
const defaultHeight = 600;
const noIds: ReadonlySet<string> = new Set();
const toggled = (ids: ReadonlySet<string>, id: string) =>
  new Set(ids.has(id) ? [...ids].filter((other) => other !== id) : [...ids, id]);

/**
 * A read-only, virtualized tree to pick one thing from. It fills the remaining height of a flex column. Arrow keys
 * only move a cursor, because choosing may close the screen; Enter or a click chooses.
 */
export function SelectorTreeView<Choice>(props: SelectorTreeViewProps<Choice>) {
  const { items, searchText = '', forceAllOpened = false, hidden } = props;
  const treeId = useId();
  const { isMobile } = useWindowSize();
  const scroller = useRef<HTMLDivElement>(null);
  const [measure, size] = useElementSize();
  const height = size?.height || defaultHeight;
  const [scrollTop, setScrollTop] = useState(0);
  const [openIds, setOpenIds] = useState<ReadonlySet<string>>(() => new Set(props.initiallyOpenedNodeIds));
  // A new search text forgets the cursor and what was opened by hand.
  const freshSearch = { text: searchText, toggledIds: noIds, cursorId: null as string | null };
  const [storedSearch, setSearch] = useState(freshSearch);
  if (storedSearch.text !== searchText) setSearch(freshSearch);
  const search = storedSearch.text === searchText ? storedSearch : freshSearch;

  const rows = useMemo(
    () =>
      flattenSelectorTree(items, { searchText, openIds, toggledInSearch: search.toggledIds, forceAllOpened }),
    [items, searchText, openIds, search.toggledIds, forceAllOpened],
  );
  const parentIndexes = useMemo(() => computeParentIndexes(rows), [rows]);
  const layout = {
    parentIndexes,
    listHeight: height,
    maxCount: maxStickyAncestorRows,
    getRowHeight: (index: number) => rows[index]!.height,
  };
  const isSelected = ({ item }: SelectorRow<Choice>) =>
    item.choice !== undefined && props.isSelected(item.choice);
  const cursor = rows.findIndex(({ item }) =>
    search.cursorId === null
      ? searchText !== '' && item.choice !== undefined && !item.isSecondaryChoice
      : item.id === search.cursorId,
  );

  const scrollToRow = (index: number, align: 'smart' | 'start') => {
    const [element, row] = [scroller.current, rows[index]];
    if (!element || !row) return;
    const highest = row.top - getStickyRowsHeight({ ...layout, index });
    const lowest = row.top + row.height - height;
    element.scrollTop = align === 'start' ? highest : Math.min(highest, Math.max(lowest, element.scrollTop));
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: later choices must not move the list under the pointer
  useLayoutEffect(() => {
    const element = scroller.current;
    if (!element || hidden) return;
    if (scrollTop > 0) element.scrollTop = 0;
    const selected = searchText ? -1 : rows.findIndex(isSelected);
    if (selected >= 0 && rows[selected]!.top + rows[selected]!.height > element.clientHeight)
      scrollToRow(selected, 'start');
    setScrollTop(selected >= 0 ? element.scrollTop : 0);
  }, [searchText, hidden]);

  const toggle = ({ item, disableCollapse }: SelectorRow<Choice>) => {
    if (!item.children || disableCollapse || forceAllOpened) return;
    if (searchText)
      setSearch((current) => ({ ...current, toggledIds: toggled(current.toggledIds, item.id) }));
    else setOpenIds((ids) => toggled(ids, item.id));
  };
  const activate = (row: SelectorRow<Choice>) =>
    row.item.choice === undefined ? toggle(row) : props.onChoose(row.item.choice);
  const moveCursor = (index: number) => {
    const cursorId = rows[index]?.item.id;
    if (cursorId === undefined) return;
    setSearch((current) => ({ ...current, cursorId }));
    scrollToRow(index, 'smart');
  };

  const handleKey = (event: KeyboardEvent, canFold: boolean) => {
    if (isOfInputMethod(event)) return;
    const row = rows[cursor];
    const from = row ? cursor : rows.findIndex(isSelected);
    // Headings are skipped, unless they hide their rows.
    const isStop = ({ item, collapsed }: SelectorRow<Choice>) => !item.isRoot || collapsed;
    if (event.key === 'ArrowDown' || (event.key === 'ArrowUp' && from < 0))
      moveCursor(rows.findIndex((each, index) => index > from && isStop(each)));
    else if (event.key === 'ArrowUp')
      moveCursor(rows.findLastIndex((each, index) => index < from && isStop(each)));
    else if (!row) return;
    else if (event.key === 'Enter' && !isCommandOrCtrlHeld(event)) activate(row);
    else if (event.key === 'ArrowRight' && canFold) {
      if (row.collapsed) toggle(row);
    } else if (event.key === 'ArrowLeft' && canFold) {
      if (row.item.children && !row.collapsed) toggle(row);
      else moveCursor(parentIndexes[cursor]!);
    } else return;
    event.preventDefault();
    // An inline editor around the tree would take Enter as "apply".
    event.stopPropagation();
  };
  useImperativeHandle(props.ref, () => ({ handleSearchBarKey: (event) => handleKey(event, !searchText) }));

  if (hidden) return null;
  if (rows.length === 0 && props.emptyState) return props.emptyState;

  const start = Math.max(0, findRowAtOffset(rows, scrollTop) - overscan);
  const end = Math.min(rows.length, findRowAtOffset(rows, scrollTop + height) + 1 + overscan);
  const stuckRows = computeStickyRows({
    ...layout,
    flattenedData: rows,
    scrollOffset: scrollTop,
    getRowTop: (index) => rows[index]!.top,
    getRowIndexAt: (offset) => findRowAtOffset(rows, offset),
  });
  const getBottom = (row?: { top: number; height: number }) => (row ? row.top + row.height : 0);
  const getElementId = (index: number) => rows[index]!.item.htmlId ?? `${treeId}-${index}`;

  const renderRow = (index: number, stuckTop?: number) => {
    const row = rows[index]!;
    const isStuck = stuckTop !== undefined;
    return (
      <SelectorTreeRow
        key={row.item.id}
        row={row}
        top={stuckTop ?? row.top}
        elementId={isStuck ? undefined : getElementId(index)}
        indentation={isMobile ? 12 : 16}
        iconSize={props.iconSize ?? 24}
        isSelected={isSelected(row)}
        isCurrent={index === cursor}
        onClick={() => {
          if (isStuck) return scrollToRow(index, 'start');
          if (cursor >= 0) moveCursor(index);
          activate(row);
        }}
        onToggle={() => {
          toggle(row);
          if (isStuck) scrollToRow(index, 'start');
        }}
      />
    );
  };

  return (
    <TreeContainer ref={measure} style={{ flex: 1, minHeight: 0 }}>
      <div
        ref={scroller}
        className="scroller"
        style={{ position: 'absolute', inset: 0 }}
        role="tree"
        aria-label={props['aria-label']}
        aria-activedescendant={cursor >= start && cursor < end ? getElementId(cursor) : undefined}
        tabIndex={0}
        // A clicked row unmounts when it is scrolled away, so the list keeps the focus.
        onFocus={({ target, currentTarget }) => {
          if (target !== currentTarget) currentTarget.focus({ preventScroll: true });
        }}
        onKeyDown={(event) => handleKey(event, true)}
        // Synchronous, or dragging the scroll bar would paint an empty list.
        onScroll={({ currentTarget }) => flushSync(() => setScrollTop(currentTarget.scrollTop))}
      >
        <StickyRows height={getBottom(stuckRows.at(-1))}>
          {stuckRows.map(({ index, top }, place) => (
            <div key={index} style={{ position: 'relative', zIndex: stuckRows.length - place }}>
              {renderRow(index, top)}
            </div>
          ))}
        </StickyRows>
        <div className="rows" role="none" style={{ height: getBottom(rows.at(-1)) }}>
          {rows.slice(start, end).map((_, offset) => renderRow(start + offset))}
        </div>
      </div>
    </TreeContainer>
  );
}
