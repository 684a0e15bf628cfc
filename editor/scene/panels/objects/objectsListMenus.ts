/*
 * Builds the context menus of the objects list as plain templates whose click handlers call the
 * scene operations. buildRowMenu is the entry point: it picks the menu by the kind of row and by
 * whether the row is part of a multiple selection, then joins groups of items made by the smaller
 * functions. Labels, counts and enabled states are computed when the menu is built, so a menu
 * describes the project at that moment. Groups that change the list pass through ifUnlocked.
 */
import type { ObjectFolderOrObject, vnObject } from '@core/library';
import { getTopMostNodes, listDestinations, listFoldersInside } from '@editor/project/folders';
import { objectsClipboard } from '@editor/project/objects/insertObjects';
import { getInstanceCountOfObject } from '@editor/project/objects/instances';
import { canSwapAssetOfObject } from '@editor/stores/swapping/swappableObjects';
import { afterFrame } from '@foundation/afterFrame';
import { t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import type { SceneEditor } from '../../model/SceneEditor';
import { areListsLocked } from '../../model/SceneTarget';
import { addInstanceOnTheScene } from '../../operations/addInstances';
import { getEditObjectPartsItems } from '../../operations/contextMenu';
import {
  addFolder,
  type ConfirmDeletion,
  copyNodes,
  deleteNodes,
  duplicateNodes,
  editObject,
  getRootFolder,
  getSelectedNodes,
  isGlobalNode,
  moveTo,
  moveToNewFolder,
  pasteAt,
  setAsGlobalObjects,
} from '../../operations/objects';
import { selectInstancesOfObject } from '../../operations/selection';
import type { ObjectsListRow } from './objectsListRows';

type Node = ObjectFolderOrObject;

/**
 * One object serves for every separator in these menus, so it must not be changed. ifUnlocked
 * respects this by copying items instead of writing to them.
 */
const separator: MenuItemTemplate = { type: 'separator' };

/** The entries that change the list are disabled while it is locked. */
const ifUnlocked = ({ target }: SceneEditor, items: MenuItemTemplate[]): MenuItemTemplate[] =>
  areListsLocked(target) ? items.map((item) => ({ ...item, enabled: false, submenu: undefined })) : items;

/**
 * Without an origin, the first selected node is used, or undefined if nothing is selected. The
 * default is evaluated at the click, not when the menu is built.
 */
export const openNewObjectDialog = (editor: SceneEditor, origin = getSelectedNodes(editor)[0]): void =>
  editor.openDialog('newObject', { origin });

/** Says what would be pasted at a row, and where. */
function getRowPasteLabel(editor: SceneEditor, node: Node): string {
  // One copied object named Enemy gives "Paste Enemy inside folder" on a folder; three copies give
  // "Paste 3 items inside folder". An empty clipboard gives the bare word, on an entry whose
  // enabled state comes from canPaste.
  const copies = objectsClipboard.read();
  if (copies.length === 0) return t('Paste');
  const values = {
    clipboardSummaryName: copies.length === 1 ? copies[0]!.name : t('{0} items', { 0: copies.length }),
  };
  if (isGlobalNode(editor, node))
    return node.isFolder()
      ? t('Paste {clipboardSummaryName} as a Global Object inside folder', values)
      : t('Paste {clipboardSummaryName} as a Global Object', values);
  return node.isFolder()
    ? t('Paste {clipboardSummaryName} inside folder', values)
    : t('Paste {clipboardSummaryName}', values);
}

/**
 * Passing undefined as label also gives the default, which getCommonItems uses for several nodes.
 */
const getPasteItem = (editor: SceneEditor, node: Node, label = objectsClipboard.getPasteLabel()) => ({
  label,
  enabled: objectsClipboard.canPaste(),
  click: () => pasteAt(editor, node),
});

function getCommonItems(editor: SceneEditor, nodes: Node[], confirm: ConfirmDeletion): MenuItemTemplate[] {
  // The list of nodes must not be empty. The last node is the target of the paste and the one that
  // is renamed; copying, cutting, duplicating and deleting take all the nodes.
  const last = nodes.at(-1)!;
  const isSingle = nodes.length === 1;
  return [
    { label: t('Copy'), click: () => copyNodes(nodes) },
    ...ifUnlocked(editor, [
      { label: t('Cut'), click: () => deleteNodes(editor, nodes, confirm, { cut: true }) },
      getPasteItem(editor, last, isSingle ? getRowPasteLabel(editor, last) : undefined),
      makeRowMenuItem('duplicate', () => duplicateNodes(editor, nodes)),
      makeRowMenuItem('rename', () => editor.objectsList?.reveal(last, { rename: true }), {
        visible: isSingle,
      }),
      makeRowMenuItem('delete', () => deleteNodes(editor, nodes, confirm)),
    ]),
  ];
}

/**
 * For a single node the folder that holds it stays in the submenu but is disabled. The root folder
 * has an empty path, so it needs a label of its own.
 */
const getMoveItem = (editor: SceneEditor, node: Node): MenuItemTemplate => ({
  label: t('Move to folder'),
  submenu: [
    ...listDestinations(getRootFolder(node), [node]).map(({ folder, path, isCurrent }) => ({
      label: path || t('Root folder'),
      enabled: !isCurrent,
      // Position 0 puts the node first in the chosen folder, unlike the move of several nodes,
      // which adds them at the end.
      click: () => moveTo(editor, [node], { folder, position: 0 }),
    })),
    separator,
    {
      label: t('Create new folder...'),
      // The new folder becomes the first child of the folder that holds this node.
      click: () => addFolder(editor, { folder: node.getParent(), position: 0 }),
    },
  ],
});

const getExpandItem = (editor: SceneEditor, folder: Node): MenuItemTemplate => ({
  label: t('Expand all sub folders'),
  // The folder itself is in the list too, since opened sub folders stay out of sight while it is
  // closed.
  click: () => editor.objectsList?.open([folder, ...listFoldersInside(folder).map((each) => each.folder)]),
});

function getObjectItems(editor: SceneEditor, node: Node, object: vnObject): MenuItemTemplate[] {
  const { target } = editor;
  const name = object.getName();
  // Counted when the menu is built. The number appears in the label and disables the entry that
  // selects instances when it is 0.
  const instanceCountOnScene = getInstanceCountOfObject(target.initialInstances, name);
  return [
    separator,
    { label: t('Edit object'), click: () => editObject(editor, object) },
    ...getEditObjectPartsItems(editor, object, (tab) => editObject(editor, object, tab)),
    separator,
    ...ifUnlocked(editor, [
      {
        label: t('Set as global object'),
        visible: !!target.globalObjectsContainer,
        enabled: !isGlobalNode(editor, node),
        // The entry is hidden if the target has no global container, and disabled if the object is
        // already global.
        click: () => setAsGlobalObjects(editor, [node]),
      },
      getMoveItem(editor, node),
    ]),
    ...(hasService('asset')
      ? [
          {
            label: t('Swap assets'),
            enabled: canSwapAssetOfObject(object),
            click: () => editor.openDialog('assetSwapping', { object }),
          },
        ]
      : []),
    separator,
    {
      label: t('Add instance to the scene'),
      click() {
        addInstanceOnTheScene(editor, name);
        // The next keys are for the instance. By then, the menu that closed has given the focus back.
        afterFrame(() => editor.canvas?.focus());
      },
    },
    {
      label: t('Select instances on scene ({instanceCountOnScene})', { instanceCountOnScene }),
      enabled: instanceCountOnScene > 0,
      click: () => selectInstancesOfObject(editor, name),
    },
  ];
}

/**
 * Both new items are made inside this folder: it is passed as the origin for an object and as the
 * place for a folder.
 */
const getFolderItems = (editor: SceneEditor, folder: Node): MenuItemTemplate[] => [
  ...ifUnlocked(editor, [
    getMoveItem(editor, folder),
    separator,
    { label: t('Add a new object'), click: () => openNewObjectDialog(editor, folder) },
    { label: t('Add a new folder'), click: () => addFolder(editor, { folder, position: 0 }) },
  ]),
  separator,
  getExpandItem(editor, folder),
];

function getBulkItems(editor: SceneEditor, selection: Node[]): MenuItemTemplate[] {
  // The moves and the change to global work on this reduced list, while the common items before
  // them get the full selection.
  const nodes = getTopMostNodes(selection);
  const first = nodes[0]!;
  const moveToEndOf = (folder: Node) => {
    // Nodes already in the folder stay where they are. With A in a folder of 4 children and B
    // elsewhere, only B is moved, to position 4, which is after the last child.
    const arriving = nodes.filter(({ parent }) => parent !== folder);
    moveTo(editor, arriving, { folder, position: folder.getChildrenCount() });
  };
  return ifUnlocked(editor, [
    separator,
    {
      label: t('Move to folder'),
      submenu: [
        ...listDestinations(getRootFolder(first), nodes)
          .filter(({ isCurrent }) => !isCurrent)
          .map(({ folder, path }) => ({ label: path || t('Root folder'), click: () => moveToEndOf(folder) })),
        separator,
        makeRowMenuItem('groupInFolder', () => moveToNewFolder(editor, nodes)),
      ],
    },
    {
      label: t('Set as global object'),
      visible:
        !!editor.target.globalObjectsContainer &&
        !isGlobalNode(editor, first) &&
        nodes.every(({ item }) => item),
      // The entry shows only if every node is an object, because one folder in the selection is
      // enough to hide it. The first node stands for the section of the whole selection.
      click: () => setAsGlobalObjects(editor, nodes),
    },
  ]);
}

function getPackItems(editor: SceneEditor): MenuItemTemplate[] {
  // Without a layout there is nothing to pass to the export dialog, so the section gets no asset
  // entries at all.
  const { layout } = editor.target;
  if (!layout) return [];
  return [
    separator,
    { label: t('Export as assets'), click: () => editor.openDialog('exportAssets', { layout }) },
    { label: t('Import assets'), click: () => editor.openDialog('importAssets', {}) },
  ];
}

/**
 * The global header has no entry for adding an object and no asset entries, but it can still take
 * a paste or a new folder.
 */
const getSectionItems = (editor: SceneEditor, { node, global }: ObjectsListRow): MenuItemTemplate[] => [
  ...ifUnlocked(editor, [
    {
      id: 'add-new-object-button',
      label: t('Add object'),
      visible: !global,
      click: () => openNewObjectDialog(editor),
    },
    getPasteItem(editor, node),
    separator,
    { label: t('Add a folder'), click: () => addFolder(editor, { folder: node, position: 0 }) },
  ]),
  separator,
  getExpandItem(editor, node),
  ...(global ? [] : getPackItems(editor)),
];

/** On one of several selected rows, it is the menu of them all. */
export function buildRowMenu(
  editor: SceneEditor,
  row: ObjectsListRow,
  confirm: ConfirmDeletion,
): MenuItemTemplate[] {
  const { node } = row;
  // A row can still be on screen after its node was deleted. This test must come first, as
  // everything below reads the node.
  if (!node.isAlive) return [];
  if (row.isRoot) return getSectionItems(editor, row);
  // Headers and placeholders are handled before the selection and the node's type. Their node is a
  // root folder, so they would otherwise get the menu of an ordinary folder, with entries to
  // rename or delete it.
  if (row.isPlaceholder) return ifUnlocked(editor, [getPasteItem(editor, node)]);
  const selection = getSelectedNodes(editor);
  // A row outside the selection gets a menu for itself alone, even while several others are
  // selected.
  if (selection.length > 1 && selection.includes(node))
    return [...getCommonItems(editor, selection, confirm), ...getBulkItems(editor, selection)];
  return [
    ...getCommonItems(editor, [node], confirm),
    ...(node.item ? getObjectItems(editor, node, node.item) : getFolderItems(editor, node)),
  ];
}
