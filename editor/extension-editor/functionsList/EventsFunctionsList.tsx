/*
 * Builds the rows of the open extension and gives them to a tree panel, whose clicks, renames,
 * drops and shortcuts go back to the methods of the row concerned. Rows are snapshots, rebuilt
 * when the edit revision changes, while the selection is kept as an id and looked up again in the
 * new rows. A change of what the editor shows moves the selection, but selecting a row changes
 * only the local id; the editor follows when the row's own click handler runs.
 */
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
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

/**
 * Defined outside the component, so these functions keep their identity from one render to the
 * next.
 */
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
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const revision = useEditRevision(['extensions', 'projectItems']);
  const view = useRef<TreePanelHandle>(null);

  // The arrow keys and folders select a row without changing what the editor shows.
  const shownId = getScopeId(useSelection());
  const [selectedId, setSelectedId] = useState(shownId);
  // A layout effect runs before the browser paints, so the previous row isn't seen as selected for
  // a frame.
  useLayoutEffect(() => setSelectedId(shownId), [shownId]);

  // Reads a constant that is declared further down, which works only because it is called after
  // the render has finished, never during it.
  const getSelectedItem = useStableCallback((): FunctionsListItem | undefined => selectedItems[0]);
  const list = useMemo(
    (): FunctionsListContext => ({
      editor,
      dialogs,
      getSelectedItem,
      selectRow: setSelectedId,
      editName: (id) => view.current?.reveal(id, { rename: true }),
      openItems: (ids) => view.current?.openItems(ids),
      animateItem: (id) => view.current?.drawAttentionTo(id),
    }),
    [editor, dialogs],
  );
  // The revision isn't used inside, but it has to be a dependency: the library objects are changed
  // in place, so nothing else would tell that the rows are out of date.
  const items = useMemo(() => makeFunctionsListItems(list), [list, revision]);
  // Holds one row, or none when the id is null or its row no longer exists.
  const selectedItems = useMemo(() => findPath(items, selectedId).slice(-1), [items, selectedId]);
  const [selectedItem] = selectedItems;

  // Rows start open, also those that were pasted or came from another extension.
  const parentIds = useMemo(() => getParentIds(items), [items]);
  // Starts with the ids that the panel opens by itself. Later only additions are opened: if a and
  // b become a, b and c, just c opens, and a stays closed if the user closed it.
  const knownParentIds = useRef(parentIds);
  useLayoutEffect(() => {
    const newIds = parentIds.filter((id) => !knownParentIds.current.includes(id));
    knownParentIds.current = parentIds;
    if (newIds.length > 0) view.current?.openItems(newIds);
  }, [parentIds]);

  useEffect(() => {
    if (shownId) view.current?.reveal(shownId);
  }, [shownId]);

  return (
    <TreePanel<FunctionsListItem>
      {...accessors}
      ref={view}
      id="events-function-list"
      aria-label={t('Functions')}
      searchPlaceholder={msg('Search functions')}
      items={items}
      multiSelect={false}
      selectedItems={selectedItems}
      onSelectItems={([item]) => {
        // Ignores an emptied selection and the root rows, so the current row stays selected.
        if (item && !item.isRoot) setSelectedId(item.id);
      }}
      onClickItem={(item) => item.onClick?.()}
      onEditItem={(item) => view.current?.reveal(item.id, { rename: true })}
      getShortcuts={() => ({
        // A row without the action ignores its shortcut, as a folder does with copy and cut.
        onDelete: () => selectedItem?.delete?.(),
        onCopy: () => selectedItem?.copy?.(),
        onCut: () => selectedItem?.cut?.(),
        onPaste: () => selectedItem?.paste?.(),
      })}
      canRenameItem={(item) => !!item.rename}
      onRenameItem={(item, newName) => item.rename?.(newName)}
      onCollapseItem={({ children = [] }) => {
        // Only rows below the collapsed one count, so collapsing the selected row itself keeps it
        // selected. If the selection would be hidden, it is cleared and the editor goes back to
        // its own scope.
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
  );
}
