import { useStableCallback, useStableCallbacks } from '@foundation/hooks/useStableCallback';
import type { MessageDescriptor } from '@foundation/i18n';
import { getActiveWindow } from '@foundation/window/activeWindow';
import { type ComponentType, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { CompactSearchBar, type CompactSearchBarHandle } from '../compactFields/CompactSearchBar';
import { EditorKeyboardHandler, type ShortcutCallbacks } from '../keyboard/EditorKeyboardHandler';
import { useElementSize } from '../layout/useElementSize';
import { useWindowSize } from '../window/useWindowSize';
import { TreeView, type TreeViewHandle, type TreeViewProps } from './TreeView';
import type { TreeViewItem } from './TreeViewItem';

interface RevealOptions {
  /** Lets the user type the name of the row. */
  rename?: boolean;
}

interface Revealed extends RevealOptions {
  id: string;
}

/** Rows are named by their ids: an edit replaces the items. */
export type TreePanelHandle = {
  focus(): void;
  focusSearchBar(): void;
  /** Scrolls to the row once it is rendered, and ends a search that hides it. */
  reveal(id: string, options?: RevealOptions): void;
  /** Animates the row, or the closed one that hides it. */
  drawAttentionTo(id: string): void;
  openItems(ids: string[]): void;
  /** For items that changed in place. */
  forceUpdateList(): void;
};

interface SearchBarProps {
  ref: Ref<CompactSearchBarHandle>;
  value: string;
  onChange(text: string): void;
  placeholder: MessageDescriptor;
}

interface TreePanelProps<Item extends TreeViewItem>
  extends Omit<TreeViewProps<Item>, 'height' | 'width' | 'searchText' | 'ref'> {
  /** The id of the element around the tree. */
  id?: string;
  /** Without it, there is no search bar. */
  searchPlaceholder?: MessageDescriptor;
  SearchBar?: ComponentType<SearchBarProps>;
  /** Renaming needs no callback here. */
  getShortcuts(searchText: string): ShortcutCallbacks;
  canRenameItem?(item: Item): boolean;
  ref?: Ref<TreePanelHandle>;
}

/** A tree that fills its panel, below a search bar, with the keys that all lists of the editor share. */
export function TreePanel<Item extends TreeViewItem>({
  id: elementId,
  searchPlaceholder,
  SearchBar = CompactSearchBar,
  getShortcuts,
  canRenameItem = () => true,
  ref,
  ...props
}: TreePanelProps<Item>) {
  const { items, selectedItems, getItemId, getItemChildren } = props;
  const { isMobile } = useWindowSize();
  const [setArea, size] = useElementSize();
  const [searchText, setSearchText] = useState('');
  const [revealed, setRevealed] = useState<Revealed | null>(null);
  const tree = useRef<TreeViewHandle<Item>>(null);
  const searchBar = useRef<CompactSearchBarHandle>(null);

  /** The items from a root down to the one with this id; empty when there is none. */
  const findPath = (id: string, among = items): Item[] => {
    for (const item of among) {
      if (getItemId(item) === id) return [item];
      const path = findPath(id, getItemChildren(item) ?? []);
      if (path.length > 0) return [item, ...path];
    }
    return [];
  };
  const findClosedIds = (path: Item[]) => {
    const isOpen = tree.current?.areItemsOpen(path) ?? [];
    return path.filter((_, index) => !isOpen[index]).map(getItemId);
  };

  const startRenaming = (item: Item) => {
    if (canRenameItem(item)) tree.current?.renameItem(item);
  };
  const show = useStableCallback(({ id, rename }: Revealed) => {
    const path = findPath(id);
    const item = path.pop();
    if (!item) return;
    // The row must be rendered before the tree can scroll to it.
    const closedIds = findClosedIds(path);
    if (closedIds.length > 0) flushSync(() => tree.current?.openItems(closedIds));
    if (!tree.current?.hasRow(id)) flushSync(() => setSearchText(''));
    // A phone's on-screen keyboard covers the lower half.
    tree.current?.scrollToItem(item, rename && isMobile ? 'start' : 'smart');
    if (rename) startRenaming(item);
  });
  const hasTree = size !== null;
  useEffect(() => {
    if (!revealed || !hasTree) return;
    // By then, a menu or dialog that closed has given the focus back.
    const activeWindow = getActiveWindow();
    const frame = activeWindow.requestAnimationFrame(() => {
      show(revealed);
      setRevealed(null);
    });
    return () => activeWindow.cancelAnimationFrame(frame);
  }, [revealed, hasTree]);

  const handle = useStableCallbacks<TreePanelHandle>({
    focus: () => tree.current?.focus(),
    focusSearchBar: () => searchBar.current?.focus(),
    reveal: (id, { rename = false } = {}) =>
      // A new row is often revealed twice: to be named, and because the editor shows it.
      setRevealed((pending) => ({ id, rename: rename || (pending?.id === id && pending.rename) })),
    drawAttentionTo(id) {
      const path = findPath(id);
      tree.current?.animateItemFromId(findClosedIds(path.slice(0, -1))[0] ?? id);
    },
    openItems: (ids) => tree.current?.openItems(ids),
    forceUpdateList: () => tree.current?.forceUpdateList(),
  });
  useImperativeHandle(ref, () => handle, []);

  const makeKeyboard = () =>
    new EditorKeyboardHandler({
      shortcutCallbacks: {
        onRename() {
          const [item] = selectedItems;
          if (!item || selectedItems.length > 1) return;
          tree.current?.scrollToItem(item);
          startRenaming(item);
        },
        ...getShortcuts(searchText),
      },
    });

  return (
    <div
      style={{ display: 'flex', flexDirection: 'column', flex: 1, height: '100%', minWidth: 0, minHeight: 0 }}
    >
      {searchPlaceholder && (
        <div style={{ display: 'flex', padding: 8 }}>
          <SearchBar
            ref={searchBar}
            value={searchText}
            onChange={setSearchText}
            placeholder={searchPlaceholder}
          />
        </div>
      )}
      <div
        id={elementId}
        ref={setArea}
        role="group"
        style={{ flex: 1, minHeight: 0, overflow: 'hidden' }}
        onKeyDown={(event) => makeKeyboard().onKeyDown(event)}
      >
        {size && <TreeView {...props} ref={tree} height={size.height} searchText={searchText} />}
      </div>
    </div>
  );
}
