/** What the objects list does with objects and their folders. The nodes given to a function are of one section. */
import type { ObjectFolderOrObject, vnObject } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import {
  deleteFolderWithSubfolders,
  getInsertionFolderAndPosition,
  getItemsInside,
  getPlaceAfter,
  getTopMostNodes,
  insertFolder,
  moveNodes,
  type NodePlace,
} from '@editor/project/folders';
import {
  type AddedObjects,
  type CopiedObject,
  editNewObjects,
  getDefaultObjectName,
  insertObject,
  objectsClipboard,
} from '@editor/project/objects/insertObjects';
import {
  canObjectOrGroupBeGlobal,
  followObjectList,
  isGlobalObject,
  removeObjects,
  renameObjectOrGroup,
} from '@editor/project/objects/objectEdits';
import { reportMissingFiles } from '@editor/project/objects/reportMissingFiles';
import { msg, t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { DeleteConfirmOptions } from '@ui/dialogs/AlertDialogContext';
import type { SceneEditor } from '../model/SceneEditor';
import type { ObjectEditorTab, SceneEditorDialogs } from '../model/SceneEditorState';
import { runObjectAddedHooks } from './objectTypeHooks';
import { selectObjectsAndFolders } from './selection';

type Node = ObjectFolderOrObject;
type Place = NodePlace<Node>;
/**
 * Resolves to true if the user agrees to the deletion.
 */
export type ConfirmDeletion = (options: DeleteConfirmOptions) => Promise<boolean>;

/**
 * Climbs to the node without a parent. Comparing that root tells the section of a node.
 */
export const getRootFolder = (node: Node): Node => (node.parent ? getRootFolder(node.parent) : node);

/**
 * A target without global objects gives undefined on the right, which equals no node, so the
 * result is false.
 */
export const isGlobalNode = ({ target }: SceneEditor, node: Node): boolean =>
  getRootFolder(node) === target.globalObjectsContainer?.rootFolder;

export const getSelectedNodes = ({ state }: SceneEditor): Node[] =>
  state.selectedObjectFolderOrObjectsWithContext.map(({ objectFolderOrObject }) => objectFolderOrObject);

export const selectNodes = (editor: SceneEditor, nodes: readonly Node[]): void =>
  selectObjectsAndFolders(
    editor,
    nodes.map((node) => ({ objectFolderOrObject: node, global: isGlobalNode(editor, node) })),
  );

function selectAndReveal(editor: SceneEditor, nodes: readonly Node[], options?: { rename: boolean }): void {
  selectNodes(editor, nodes);
  // Only the first node is revealed, and put into renaming if the options ask for it. There may be
  // no list to do so.
  if (nodes[0]) editor.objectsList?.reveal(nodes[0], options);
}

/** No game depends on folders or on the order of objects. */
const editFolders = <Result>({ target }: SceneEditor, change: () => Result): Result =>
  edit({ kind: 'editorSettings', place: target }, change);

export const editObject = (
  editor: SceneEditor,
  object: vnObject,
  initialTab: ObjectEditorTab = 'properties',
) =>
  editor.openDialog('objectEditor', {
    object,
    global: isGlobalObject(editor.target.project, object),
    initialTab,
  });

// Adding

export function finishAddingObjects(
  editor: SceneEditor,
  { nodes, objects }: AddedObjects,
  options?: { rename: boolean },
): void {
  // The hooks come first, as they may have to prepare layers before instances of the objects are
  // added.
  runObjectAddedHooks(editor, objects);
  if (nodes.length > 0) selectAndReveal(editor, nodes, options);
}

/** Reports and selects what `insert` adds. Returns it. */
function addNodes(editor: SceneEditor, insert: () => Node[], options?: { rename: boolean }): Node[] {
  // `insert` runs inside the edit, which returns the new nodes and the objects among them.
  const added = editNewObjects(editor.target, insert);
  finishAddingObjects(editor, added, options);
  return added.nodes;
}

/** Into or after which new objects go. They are never global. */
export const getNeighborOfNewObject = (editor: SceneEditor, origin: Node | undefined): Node =>
  origin?.isAlive && !isGlobalNode(editor, origin) ? origin : editor.target.objectsContainer.rootFolder;

/** Opens its editor, in which the user may still cancel it. */
export function createObject(
  editor: SceneEditor,
  type: string,
  { origin, instancePosition }: SceneEditorDialogs['newObject'] = {},
): void {
  const { target, projectScopedContainersAccessor: accessor } = editor;
  const neighbor = getNeighborOfNewObject(editor, origin);
  const name = getDefaultObjectName(target.project, type);
  // Calls editNewObjects directly and not addNodes, so the type hooks don't run here, while the
  // user may still cancel the object.
  const { nodes } = editNewObjects(target, () => {
    const node = insertObject(target, accessor, { name, type }, getInsertionFolderAndPosition(neighbor));
    // An object that couldn't be inserted gives an empty list, and then no editor opens.
    return node ? [node] : [];
  });
  const [node] = nodes;
  if (!node) return;
  selectAndReveal(editor, nodes);
  editor.openDialog('objectEditor', {
    object: node.getObject(),
    global: false,
    initialTab: 'properties',
    isNew: true,
    instancePosition,
  });
}

/**
 * Binds the editor, so that the clipboard can insert copies without knowing the target or which
 * names are taken.
 */
const makeCopyInserter =
  ({ target, projectScopedContainersAccessor: accessor }: SceneEditor) =>
  (copy: CopiedObject, place: Place, onDamaged?: (error: unknown) => void): Node | null =>
    insertObject(target, accessor, copy, place, onDamaged);

/**
 * Nodes inside another given node are left out, or they would be copied twice: "Boss" and its
 * folder "Enemies" give just the folder.
 */
export const copyNodes = (nodes: readonly Node[]): void =>
  objectsClipboard.write(objectsClipboard.copy(getTopMostNodes(nodes)));

/** At the end of a folder, or after an object. */
export function pasteAt(editor: SceneEditor, node: Node): void {
  const nodes = addNodes(editor, () =>
    objectsClipboard.paste(getInsertionFolderAndPosition(node), makeCopyInserter(editor)),
  );
  // Needs the objects inside pasted folders as well, not only the pasted nodes.
  reportMissingFiles(editor.target.project, getItemsInside(nodes));
}

/** Each copy stands right after its original. */
export function duplicateNodes(editor: SceneEditor, nodes: readonly Node[]): void {
  const insertCopy = makeCopyInserter(editor);
  // Copies and inserts without writing, so what the user has on the clipboard stays there.
  const duplicate = (node: Node) =>
    objectsClipboard.insert(objectsClipboard.copy([node]), getPlaceAfter(node), insertCopy);
  // Renaming starts only for a single object, not for a folder or several nodes.
  const rename = nodes.length === 1 && !nodes[0]!.isFolder();
  // The copies are inserted within one call, so they form one edit and are selected together.
  addNodes(editor, () => getTopMostNodes(nodes).flatMap(duplicate), { rename });
}

// Renaming and deleting

export function renameNode(editor: SceneEditor, node: Node, name: string): void {
  if (node.item) {
    // The object may get another name than the wanted one, for example "Tree2" when "Tree" is
    // taken. Its instances are renamed too.
    renameObjectOrGroup(editor.target, editor.projectScopedContainersAccessor, node.item, name);
    selectNodes(editor, [node]);
    return;
  }
  // Folder names can't hold a slash: "a/b" becomes "a-b".
  const folderName = name.replaceAll('/', '-');
  // An unchanged name makes no edit.
  if (folderName !== node.getFolderName()) editFolders(editor, () => node.setFolderName(folderName));
}

function getDeletionQuestion(nodes: readonly Node[], objects: readonly vnObject[]): DeleteConfirmOptions {
  // Counts the objects and not the nodes: a folder with two objects plus an empty folder gives 2.
  if (nodes.length > 1)
    return {
      title: msg('Remove objects'),
      message: msg("Are you sure you want to remove these {0} objects? This can't be undone.", {
        0: objects.length,
      }),
    };
  if (nodes[0]?.item)
    return {
      title: msg('Remove object'),
      message: msg("Are you sure you want to remove this object? This can't be undone."),
    };
  // From here on there is a single folder, which holds at least one object, as deleteNodes doesn't
  // ask about empty ones.
  const names = { 0: objects.map(({ name }) => name).join(', ') };
  return objects.length === 1
    ? {
        title: msg('Remove folder and object'),
        message: msg(
          "Are you sure you want to remove this folder and with it the object {0}? This can't be undone.",
          names,
        ),
      }
    : {
        title: msg('Remove folder and objects'),
        message: msg(
          "Are you sure you want to remove this folder and all its content (objects {0})? This can't be undone.",
          names,
        ),
      };
}

/** Asks first, unless there are only empty folders. A refused cut leaves the clipboard as it was. */
export async function deleteNodes(
  editor: SceneEditor,
  nodes: readonly Node[],
  confirm: ConfirmDeletion,
  { cut = false } = {},
): Promise<void> {
  // Nested nodes are dropped first, so an object given along with its folder is counted once.
  const asked = getItemsInside(getTopMostNodes(nodes));
  if (asked.length > 0 && !(await confirm(getDeletionQuestion(nodes, asked)))) return;
  // A tool may have deleted some while the question was open.
  const remaining = getTopMostNodes(nodes.filter((node) => node.isAlive));
  if (remaining.length === 0) return;
  // Has to come before the removal, while the nodes can still be read, and after the confirmation,
  // so that a refusal doesn't touch the clipboard.
  if (cut) copyNodes(remaining);

  removeNodes(editor, remaining);
}

/**
 * Expects nodes that are alive and not inside one another, as deleteNodes prepares them.
 */
function removeNodes(editor: SceneEditor, nodes: readonly Node[]): void {
  const { target } = editor;
  const objects = getItemsInside(nodes);
  const folders = nodes.filter((node) => node.isFolder());
  const remove = () => {
    // Objects go first, including those inside the folders, so the folders hold no objects when
    // they are deleted. The object list is followed last, once both are gone.
    removeObjects(target, objects);
    for (const folder of folders) deleteFolderWithSubfolders(folder);
    followObjectList(target);
  };
  // Cleared before the removal, so the selection doesn't refer to nodes that are gone.
  selectNodes(editor, []);
  // Removing objects affects what refers to them, so it is reported as a refactoring. If only
  // empty folders go, it is a change of editor settings.
  if (objects.length > 0) edit({ kind: 'objects', place: target }, remove, { refactors: true });
  else editFolders(editor, remove);
}

export function discardNewObject(editor: SceneEditor, object: vnObject): void {
  // The caller has the object and not its node, so the node is searched by identity. The tree of
  // the scene is enough, as createObject doesn't add global objects.
  const nodes = [...editor.target.objectsContainer.rootFolder.descendants()];
  removeNodes(
    editor,
    nodes.filter(({ item }) => item === object),
  );
}

// Arranging

export function addFolder(editor: SceneEditor, place: Place, nodesInside: readonly Node[] = []): void {
  // Creating the folder and filling it is one edit. Nested nodes move along with their parents, so
  // only the topmost ones are moved.
  const folder = editFolders(editor, () => {
    const folder = insertFolder(t('NewFolder'), place);
    moveNodes(getTopMostNodes(nodesInside), { folder, position: 0 });
    return folder;
  });
  selectAndReveal(editor, [folder], { rename: true });
}

export function moveToNewFolder(editor: SceneEditor, nodes: readonly Node[]): void {
  // The folder goes to the top of the section that the first node belongs to. Without nodes
  // nothing happens.
  if (nodes[0]) addFolder(editor, { folder: getRootFolder(nodes[0]), position: 0 }, nodes);
}

export function moveTo(editor: SceneEditor, nodes: readonly Node[], place: Place): void {
  const moved = getTopMostNodes(nodes);
  // Has to be read before the move, which changes the parents. Reordering within one folder needs
  // no hint, but a node from another folder may seem to vanish, so its new folder is pointed out.
  const cameFromElsewhere = moved.some((node) => node.parent !== place.folder);
  editFolders(editor, () => moveNodes(moved, place));
  if (cameFromElsewhere) editor.objectsList?.drawAttentionTo(place.folder);
}

function warnOfGlobalNames(names: string[], isSingle: boolean): void {
  const warning = isSingle
    ? t(
        'A global object with this name already exists. Please change the object name before setting it as a global object',
      )
    : t(
        'Global objects with these names already exist: {0}. Please rename the objects before setting them as global objects.',
        { 0: names.join(', ') },
      );
  // Put off to the next tick, so that the caller can first ask about the objects that have no
  // conflict.
  showWarningBox(warning, { delayToNextTick: true });
}

/** Asks first. Folders stay in the scene, as do objects whose name a global object has. */
export function setAsGlobalObjects(editor: SceneEditor, nodes: readonly Node[], place?: Place): void {
  const { target } = editor;
  const globals = target.globalObjectsContainer;
  if (!globals) return;
  const isSingle = nodes.length === 1;
  const getName = (node: Node) => node.getObject().getName();
  // Folders have no item and drop out here, as do objects that are global already.
  const objects = nodes.filter((node) => node.item && !isGlobalNode(editor, node));
  const conflicts = objects.map(getName).filter((name) => globals.hasObjectNamed(name));
  if (conflicts.length > 0) warnOfGlobalNames(conflicts, isSingle);
  // Leaves out the conflicts reported above and whatever canObjectOrGroupBeGlobal refuses. If
  // nothing remains, no question is asked.
  const moved = objects.filter(
    (node) => !globals.hasObjectNamed(getName(node)) && canObjectOrGroupBeGlobal(target, getName(node)),
  );
  if (moved.length === 0) return;

  const question = isSingle
    ? t(
        'Global elements help manage objects across multiple scenes and are recommended for frequently used objects. This action cannot be undone. Do you want to set this as global object?',
      )
    : t(
        'Global elements help manage objects across multiple scenes and are recommended for frequently used objects. This action cannot be undone. Do you want to set these {0} objects as global objects?',
        { 0: moved.length },
      );
  // Gives its answer directly, without a promise, so nodes can't change between the checks above
  // and the move.
  if (!EditorWindow.showConfirmDialog(question)) return;

  // Without a place, the objects go to the end of the global root folder.
  const { folder, position } = place ?? getInsertionFolderAndPosition(globals.rootFolder);
  edit({ kind: 'objects', place: target }, () => {
    // Counting up from the position keeps the order: three objects placed at 2 go to 2, 3 and 4.
    // None of them was in the target folder before, so taking them out shifts nothing there.
    for (const [index, node] of moved.entries())
      target.objectsContainer.moveObjectFolderOrObjectToAnotherContainerInFolder(
        node,
        globals,
        folder,
        position + index,
      );
    followObjectList(target);
  });
  selectAndReveal(editor, moved);
}
