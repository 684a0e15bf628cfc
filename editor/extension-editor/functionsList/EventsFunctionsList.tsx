import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { getActiveWindow } from '@foundation/window/activeWindow';
import { CompactSearchBar } from '@ui/compactFields/CompactSearchBar';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { useElementSize } from '@ui/layout/useElementSize';
import { TreeView, type TreeViewHandle } from '@ui/tree/TreeView';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { select } from '../model/selection';
import { useExtensionEditor, useSelection } from '../model/useExtensionEditor';
import {
  canDrop,
  type FunctionsListContext,
  type FunctionsListItem,
  findPath,
  getParentIds,
  getScopeId,
} from './FunctionsListItem';
import { makeFunctionsListItems } from './makeFunctionsListItems';

const accessors = {
  getItemId: (item: FunctionsListItem) => item.id,
  getItemName: (item: FunctionsListItem) => item.name,
  getItemHtmlId: (item: FunctionsListItem, index: number) => item.getHtmlId?.(index),
  getItemChildren: (item: FunctionsListItem) => item.children ?? null,
  getItemThumbnail: (item: FunctionsListItem) => item.thumbnail,
  getItemDataset: (item: FunctionsListItem) => item.dataset,
  getItemRightButton: (item: FunctionsListItem) => item.rightButton,
  renderRightComponent: (item: FunctionsListItem) => item.rightComponent,
  buildMenuTemplate: (item: FunctionsListItem) => item.buildMenuTemplate?.() ?? [],
  shouldHideMenuIcon: () => true,
};

/** The tree of everything that an extension holds. */
export function EventsFunctionsList() {
  const editor = useExtensionEditor();
  const dialogs = useAlertDialogs();
  const { isMobile } = useWindowSize();
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const revision = useEditRevision(['extensions', 'projectItems']);
  const [sizeRef, size] = useElementSize();
  const view = useRef<TreeViewHandle<FunctionsListItem>>(null);
  const [searchText, setSearchText] = useState('');

  // The arrow keys and folders select a row without changing what the editor shows.
  const shownId = getScopeId(useSelection());
  const [selectedId, setSelectedId] = useState(shownId);
  useLayoutEffect(() => setSelectedId(shownId), [shownId]);
  const [renaming, setRenaming] = useState<{ id: string } | null>(null);

  const getSelectedItem = useStableCallback((): FunctionsListItem | undefined => selectedItems[0]);
  const list = useMemo(
    (): FunctionsListContext => ({
      editor,
      dialogs,
      getSelectedItem,
      selectRow: setSelectedId,
      editName: (id) => setRenaming({ id }),
      openItems: (ids) => view.current?.openItems(ids),
      animateItem: (id) => view.current?.animateItemFromId(id),
    }),
    [editor, dialogs],
  );
  const items = useMemo(() => makeFunctionsListItems(list), [list, revision]);
  const selectedItems = useMemo(() => findPath(items, selectedId).slice(-1), [items, selectedId]);
  const [selectedItem] = selectedItems;

  // Rows start open, also those that were pasted or came from another extension.
  const parentIds = useMemo(() => getParentIds(items), [items]);
  const knownParentIds = useRef(parentIds);
  useLayoutEffect(() => {
    const newIds = parentIds.filter((id) => !knownParentIds.current.includes(id));
    knownParentIds.current = parentIds;
    if (newIds.length > 0) view.current?.openItems(newIds);
  }, [parentIds]);

  const reveal = useStableCallback((id: string | null, shouldRename: boolean) => {
    const path = findPath(items, id);
    const item = path.at(-1);
    if (!item || !view.current) return;
    if (shouldRename && !item.name.toLowerCase().includes(searchText.toLowerCase())) setSearchText('');
    const ids = path.slice(0, -1).map((row) => row.id);
    if (view.current.areItemsOpenFromId(ids).includes(false)) view.current.openItems(ids);
    // By then the tree has the row, and a dialog that closed has given the focus back.
    const activeWindow = getActiveWindow();
    const frame = activeWindow.requestAnimationFrame(() => {
      view.current?.scrollToItem(item, shouldRename && isMobile ? 'start' : 'smart');
      if (shouldRename && item.rename) view.current?.renameItem(item);
    });
    return () => activeWindow.cancelAnimationFrame(frame);
  });
  const hasTree = !!size;
  useEffect(() => reveal(shownId, false), [shownId, hasTree]);
  useEffect(() => reveal(renaming?.id ?? null, true), [renaming]);

  const startRenaming = (item?: FunctionsListItem) => {
    if (item?.rename) view.current?.renameItem(item);
  };
  const { onKeyDown } = new EditorKeyboardHandler({
    shortcutCallbacks: {
      onRename: () => startRenaming(selectedItem),
      onDelete: () => selectedItem?.delete?.(),
      onCopy: () => selectedItem?.copy?.(),
      onCut: () => selectedItem?.cut?.(),
      onPaste: () => selectedItem?.paste?.(),
    },
  });

  return (
    <div style={{ display: 'flex', flex: 1, flexDirection: 'column', minHeight: 0, minWidth: 0 }}>
      <div style={{ display: 'flex', padding: 8 }}>
        <CompactSearchBar value={searchText} onChange={setSearchText} placeholder={msg('Search functions')} />
      </div>
      <div
        id="events-function-list"
        ref={sizeRef}
        role="group"
        onKeyDown={onKeyDown}
        style={{ flex: 1, minHeight: 0 }}
      >
        {size && (
          <TreeView<FunctionsListItem>
            {...accessors}
            ref={view}
            aria-label={t('Functions')}
            height={size.height}
            items={items}
            searchText={searchText}
            multiSelect={false}
            selectedItems={selectedItems}
            onSelectItems={([item]) => {
              if (item && !item.isRoot) setSelectedId(item.id);
            }}
            onClickItem={(item) => item.onClick?.()}
            onEditItem={startRenaming}
            onRenameItem={(item, newName) => item.rename?.(newName)}
            onCollapseItem={({ children = [] }) => {
              if (findPath(children, selectedId).length === 0) return;
              setSelectedId(null);
              select(editor, editor.scope);
            }}
            canMoveSelectionToItem={(target, where) => !!selectedItem && canDrop(selectedItem, target, where)}
            onMoveSelectionToItem={(target, where) => selectedItem?.moveAt?.(target, where)}
            dragAndDropType="VN_EXTENSION_ITEM"
            forceDefaultDraggingPreview
            initiallyOpenedNodeIds={parentIds}
            forceAllOpened={currentlyRunningInAppTutorial !== null}
            enableStickyAncestors
          />
        )}
      </div>
    </div>
  );
}
