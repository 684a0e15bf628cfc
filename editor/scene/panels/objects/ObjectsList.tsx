/*
 * Shows the objects and their folders as a tree and turns what the user does there into operations
 * on the scene editor. makeSections builds the rows from the target, TreePanel displays them, and
 * its callbacks hand the nodes of the rows to the operations. The selection is read from the scene
 * editor's state and turned back into rows, so the tree does not own it. In the other direction, a
 * handle set on the editor lets operations open, reveal or highlight rows while the list is
 * mounted. With locked lists, the editing shortcuts, the add button and renaming are off, while
 * copying and selecting still work.
 */
import type { ObjectFolderOrObject } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { getNodesMatchingSearch } from '@editor/project/folders';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { objectWithContextDndType } from '@editor/project/objects/objectWithContext';
import { ObjectsRenderingService } from '@editor/rendering/ObjectsRenderingService';
import { useResource3DPreviewUpdates } from '@editor/resources/resource3DPreview/useResource3DPreviewUpdates';
import { useResourcesRevision } from '@editor/resources/useResourcesRevision';
import { msg, t } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { AddIcon } from '@ui/icons/icons';
import type { ShortcutCallbacks } from '@ui/keyboard/EditorKeyboardHandler';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
import { type RefObject, useCallback, useContext, useEffect, useMemo, useRef } from 'react';
import type { SceneEditor } from '../../model/SceneEditor';
import { areListsLocked } from '../../model/SceneTarget';
import { useSceneEditor, useSceneEditorState } from '../../model/useSceneEditor';
import {
  type ConfirmDeletion,
  copyNodes,
  deleteNodes,
  duplicateNodes,
  editObject,
  getRootFolder,
  getSelectedNodes,
  isGlobalNode,
  moveToNewFolder,
  pasteAt,
  renameNode,
  selectNodes,
} from '../../operations/objects';
import { buildRowMenu, openNewObjectDialog } from './objectsListMenus';
import {
  canMoveSelectionToRow,
  getNodeRowId,
  getRootRowId,
  makeNodeRow,
  makeSections,
  moveSelectionToRow,
  type ObjectsListRow as Row,
} from './objectsListRows';

/**
 * Headers and placeholders both carry the section's root folder as their node, so code that
 * handles objects and folders has to leave them out with this test.
 */
const isLabel = (row: Row) => !!(row.isRoot || row.isPlaceholder);
const getRowId = (row: Row) => row.id;
const getRowName = (row: Row) => row.name;
const getRowChildren = (row: Row) => row.children;
/**
 * Only headers and placeholders have fixed ids. Rows of objects and folders are found by the
 * attributes of getRowDataset instead.
 */
const getRowHtmlId = (row: Row) => (isLabel(row) ? row.id : null);
const neverHide = () => false;

/** Tutorials point at rows by these attributes. */
const getRowDataset = (row: Row) =>
  isLabel(row)
    ? null
    : { [row.node.item ? 'objectName' : 'folderName']: String(row.name), global: String(row.global) };

/** Lets the editor's operations show the rows that they add or move. */
function useObjectsListHandle(tree: RefObject<TreePanelHandle | null>): void {
  const editor = useSceneEditor();
  useEffect(() => {
    // The header row of a section has an id of its own, not one made from its node. A root folder
    // must therefore be translated to that id, or the tree would look for a row that does not
    // exist.
    const getId = (node: ObjectFolderOrObject) =>
      node.isRootFolder() ? getRootRowId(isGlobalNode(editor, node)) : getNodeRowId(node);
    editor.objectsList = {
      open: (folders) => tree.current?.openItems(folders.map(getId)),
      reveal: (node, options) => tree.current?.reveal(getId(node), options),
      drawAttentionTo(folder) {
        if (!folder.isRootFolder()) tree.current?.drawAttentionTo(getId(folder));
      },
    };
    // After the list unmounts, the editor must not keep a handle to a tree that is gone. That is
    // why callers reach it with "editor.objectsList?.".
    return () => {
      editor.objectsList = null;
    };
  }, [editor, tree]);
}

function getEditingShortcuts(
  editor: SceneEditor,
  section: ObjectFolderOrObject,
  confirm: ConfirmDeletion,
): ShortcutCallbacks {
  // The nodes are read once, when the shortcuts are made, so all the callbacks of one set act on
  // the same selection.
  const nodes = getSelectedNodes(editor);
  return {
    onDelete: () => void deleteNodes(editor, nodes, confirm),
    onCut: () => void deleteNodes(editor, nodes, confirm, { cut: true }),
    // With several nodes selected, the paste goes to the last one. With none, it goes to the root
    // folder passed as section.
    onPaste: () => pasteAt(editor, nodes.at(-1) ?? section),
    onDuplicate: () => duplicateNodes(editor, nodes),
    onGroupInFolder: () => moveToNewFolder(editor, nodes),
  };
}

/** The objects of the scene or custom object in their folders, below the global ones. */
export function ObjectsList() {
  const editor = useSceneEditor();
  const { target } = editor;
  const isLocked = areListsLocked(target);
  const { showDeleteConfirmation } = useAlertDialogs();
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const tree = useRef<TreePanelHandle>(null);
  useObjectsListHandle(tree);

  const revision = useEditRevision(['objects', 'editorSettings', 'extensions']);
  const resourcesRevision = useResourcesRevision();
  // Neither revision is read by makeSections. They are dependencies so that an edit or a resource
  // change builds the rows again even though target is still the same object.
  const items = useMemo(() => makeSections(target), [target, revision, resourcesRevision]);
  useResource3DPreviewUpdates(() => tree.current?.forceUpdateList());

  const selection = useSceneEditorState((state) => state.selectedObjectFolderOrObjectsWithContext);
  // These are new row objects, not the ones in items. The two sets correspond through their ids,
  // which come from the node.
  const selectedRows = useMemo(
    () => selection.map(({ objectFolderOrObject: node, global }) => makeNodeRow(target, node, global)),
    [target, selection],
  );
  /** The root folder that "Select all" and a paste without a selection apply to. */
  const lastSection = useRef(target.objectsContainer.rootFolder);
  // An empty selection leaves the ref as it is. After a click on a global object and then a
  // deselection, "Select all" still applies to the global section.
  useEffect(() => {
    if (selection[0]) lastSection.current = getRootFolder(selection[0].objectFolderOrObject);
  }, [selection]);

  // Nodes below one of the given folders are dropped, so that nothing stays selected in a folder
  // that was collapsed or deselected.
  const selectOutside = (nodes: ObjectFolderOrObject[], folders: Row[]) =>
    selectNodes(
      editor,
      nodes.filter((node) => !folders.some((folder) => node.isADescendantOf(folder.node))),
    );

  // Folders have no item and get no thumbnail. The isAlive test comes before getConfiguration
  // because a row can outlive its object until the rows are built again.
  const getThumbnail = useCallback(
    ({ node: { item } }: Row) =>
      item?.isAlive ? ObjectsRenderingService.getThumbnail(target.project, item.getConfiguration()) : null,
    [target],
  );
  // Only the header of the scene's own section gets the button. Its label is spelled out only
  // while both containers have no objects; a single global object is enough to reduce it to the
  // icon.
  const getRightButton = useCallback(
    ({ isRoot, global }: Row) =>
      isRoot && !global
        ? {
            id: 'add-new-object-button',
            icon: <AddIcon fontSize="small" />,
            label: msg('Add object'),
            primary: true,
            showPrimaryLabel:
              !target.objectsContainer.getObjectsCount() && !target.globalObjectsContainer?.getObjectsCount(),
            enabled: !isLocked,
            click: () => openNewObjectDialog(editor),
          }
        : null,
    [editor, target, isLocked],
  );

  // Spreading false adds nothing, so with locked lists only the first three shortcuts exist.
  // "Select all" follows the search: it takes the nodes of the last used section that match the
  // text.
  const getShortcuts = (searchText: string): ShortcutCallbacks => ({
    onCopy: () => copyNodes(getSelectedNodes(editor)),
    onSelectAll: () => selectNodes(editor, getNodesMatchingSearch(lastSection.current, searchText)),
    onDeselectAll: () => selectNodes(editor, []),
    ...(!isLocked && getEditingShortcuts(editor, lastSection.current, showDeleteConfirmation)),
  });

  return (
    <TreePanel
      key={target.objectsContainer.ptr}
      ref={tree}
      id="objects-list"
      searchPlaceholder={msg('Search objects')}
      aria-label={t('Objects')}
      items={items}
      getItemId={getRowId}
      getItemName={getRowName}
      getItemChildren={getRowChildren}
      getItemHtmlId={getRowHtmlId}
      getItemDataset={getRowDataset}
      getItemThumbnail={getThumbnail}
      getItemRightButton={getRightButton}
      shouldHideMenuIcon={neverHide}
      buildMenuTemplate={(row) => buildRowMenu(editor, row, showDeleteConfirmation)}
      multiSelect
      selectedItems={selectedRows}
      shouldSelectUponContextMenuOpening
      onSelectItems={(rows, deselected) =>
        selectOutside(
          rows.filter((row) => !isLabel(row)).map(({ node }) => node),
          deselected,
        )
      }
      onCollapseItem={(row) => {
        // The selection is set again only if it has a node inside the collapsed folder. Collapsing
        // any other folder leaves it untouched.
        const nodes = getSelectedNodes(editor);
        if (nodes.some((node) => node.isADescendantOf(row.node))) selectOutside(nodes, [row]);
      }}
      onEditItem={({ node: { item } }) => item && editObject(editor, item)}
      getShortcuts={getShortcuts}
      canRenameItem={() => !isLocked}
      onRenameItem={({ node }, name) => node.isAlive && renameNode(editor, node, name)}
      canMoveSelectionToItem={(row) => canMoveSelectionToRow(editor, row)}
      onMoveSelectionToItem={(row, where) => moveSelectionToRow(editor, row, where)}
      dragAndDropType={objectWithContextDndType}
      initiallyOpenedNodeIds={items
        .filter(({ node, global }) => !global || node.children.length > 0)
        .map(getRowId)}
      arrowKeyNavigationProps={{
        onGetItemInside: ({ children }) => children?.[0] ?? null,
        // A parent that has no parent itself is a root folder, so the result is null and the key
        // does not move the selection onto a section header.
        onGetItemOutside: ({ node: { parent }, global }) =>
          parent?.parent ? makeNodeRow(target, parent, global) : null,
      }}
      forceAllOpened={currentlyRunningInAppTutorial !== null}
      enableStickyAncestors
    />
  );
}
