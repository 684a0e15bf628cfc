/** The rows of functions and of their folders. */
import type { FunctionFolderOrFunction } from '@core/library';
import {
  type ExtensionScope,
  editExtension,
  type FunctionScope,
  getEntity,
  getFunctionsContainer,
  isLifecycleFunctionName,
} from '@editor/extensions/edits/ExtensionScope';
import {
  addFunction,
  type FunctionPlace,
  moveFunctionsToExtension,
  pasteFunction,
  removeFunctions,
  renameFunction,
} from '@editor/extensions/edits/functionEdits';
import {
  getDropPlace,
  getInsertionFolderAndPosition,
  listDestinations,
  moveNodes,
} from '@editor/project/folders';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { msg, t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { VisibilityOffIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { Hourglass } from 'lucide-react';
import { clearSelection, select } from '../model/selection';
import {
  type FunctionsListContext,
  type FunctionsListItem,
  getNodeId,
  getScopeId,
} from './FunctionsListItem';
import { getEventsFunctionIconSrc } from './getEventsFunctionIconSrc';
import {
  ItemClipboard,
  Marker,
  makeClipboardEntries,
  makeDeleteEntry,
  makeRenameEntry,
  separator,
} from './rowParts';
import { warnAboutBreakage } from './warnAboutBreakage';

const AsyncIcon = outlineIcon(Hourglass);
/**
 * One clipboard for the functions of all owners, so a function copied from a behavior can be
 * pasted into an object or into the extension itself.
 */
const clipboard = new ItemClipboard('Events Function', 'eventsFunction');

/**
 * Null means that no function was added, so the selection stays as it is. Otherwise the scope
 * holds a function, and its id can't be null.
 */
function showNewFunction(list: FunctionsListContext, added: FunctionScope | null): void {
  if (!added) return;
  select(list.editor, added);
  list.editName(getScopeId(added)!);
}

/** Asks for its kind. It goes to the end of the folder, or next to the selected row when that is inside. */
export function addNewEventsFunction(
  list: FunctionsListContext,
  owner: ExtensionScope,
  folder: FunctionFolderOrFunction,
): void {
  // Read before the owner is selected below, which moves the selection away from this row. With a
  // function selected inside the folder, the new one goes next to it; with a selection elsewhere,
  // or none, the folder itself decides the place.
  const selected = list.getSelectedItem()?.node;
  const neighbour = selected?.isADescendantOf(folder) ? selected : folder;
  // Shows the behavior or object that will get the function. The extension itself has no entity,
  // so the editor then keeps what it shows.
  if (getEntity(owner)) select(list.editor, owner);
  list.editor.openDialog({
    name: 'newFunction',
    owner,
    onChoose(choice) {
      // The neighbour may have been removed while the dialog was open. The choice is then dropped,
      // since there is no place left to insert at.
      if (neighbour.isAlive)
        showNewFunction(list, addFunction(owner, choice, getInsertionFolderAndPosition(neighbour)));
    },
  });
}

/**
 * Puts the folder first in its parent and starts renaming it. Only the row is selected, through
 * selectRow, because a folder has nothing that the editor could show.
 */
export function addFolder(
  list: FunctionsListContext,
  owner: ExtensionScope,
  parent: FunctionFolderOrFunction,
): void {
  const id = getNodeId(editExtension(owner, () => parent.insertNewFolder(t('New folder'), 0)));
  list.selectRow(id);
  list.editName(id);
}

/**
 * The clipboard calls back with what was copied, and the added function, or null, goes on to be
 * shown and renamed.
 */
function paste(list: FunctionsListContext, owner: ExtensionScope, place: FunctionPlace): void {
  showNewFunction(
    list,
    clipboard.paste(list, (copied) => pasteFunction(owner, copied, place)),
  );
}

/**
 * Works for a function and for a folder alike, as both list their functions through items. The
 * selection is cleared only if the shown function is among them.
 */
function deselectInside({ editor }: FunctionsListContext, node: FunctionFolderOrFunction): void {
  if ([...node.items()].some((each) => each === editor.selection.eventsFunction)) clearSelection(editor);
}

/**
 * Can run after a question was answered, when the node may be gone already. Deselecting has to
 * come before the removal, because it still walks through the functions of the node.
 */
function remove(list: FunctionsListContext, owner: ExtensionScope, node: FunctionFolderOrFunction): void {
  if (!node.isAlive) return;
  deselectInside(list, node);
  removeFunctions(owner, node);
}

/**
 * Null means that nothing needs asking, which is the case for a folder without functions. A folder
 * with Caption and Title asks about "Caption, Title" in the plural, one with a single function has
 * its own sentence, and a lone function isn't named at all. Names are escaped so that characters
 * such as asterisks aren't taken for Markdown.
 */
function getRemovalQuestion(node: FunctionFolderOrFunction) {
  const names = [...node.items()].map((eventsFunction) => escapeMarkdown(eventsFunction.getName()));
  if (names.length === 0) return null;
  if (!node.isFolder())
    return {
      title: msg('Remove function'),
      message: msg("Are you sure you want to remove this function? This can't be undone."),
    };
  const values = { 0: names.join(', ') };
  return names.length === 1
    ? {
        title: msg('Remove folder and function'),
        message: msg(
          "Are you sure you want to remove this folder and with it the function {0}? This can't be undone.",
          values,
        ),
      }
    : {
        title: msg('Remove folder and functions'),
        message: msg(
          "Are you sure you want to remove this folder and all its functions ({0})? This can't be undone.",
          values,
        ),
      };
}

async function askToRemove(
  list: FunctionsListContext,
  owner: ExtensionScope,
  node: FunctionFolderOrFunction,
) {
  // A folder without functions goes at once and without a breakage check, as no call can depend on
  // it. Otherwise a declined question leaves everything as it was.
  const question = getRemovalQuestion(node);
  if (!question) remove(list, owner, node);
  else if (await list.dialogs.showDeleteConfirmation(question))
    warnAboutBreakage(list, () => remove(list, owner, node));
}

function moveTo(
  list: FunctionsListContext,
  owner: ExtensionScope,
  node: FunctionFolderOrFunction,
  place: FunctionPlace,
) {
  // Compared before the move, since afterwards the parent is the destination in any case. The
  // folder is pointed out only when the node changed folders; reordering inside one is visible by
  // itself.
  const isAnotherFolder = node.getParent() !== place.folder;
  editExtension(owner, () => moveNodes([node], place));
  if (isAnotherFolder) list.animateItem(getNodeId(place.folder));
}

function askToMoveToExtension(list: FunctionsListContext, node: FunctionFolderOrFunction): void {
  const { project, scope, workbench, openDialog } = list.editor;
  const onChoose = (destinationName: string) => {
    // The dialog leaves time for the node to be removed, in which case there is nothing to move.
    if (!node.isAlive) return;
    const destination = project.getEventsFunctionsExtension(destinationName);
    // The first moved function is the one opened at the end. There may be none, if every name was
    // already taken in the destination, so it is read with care below.
    const [first] = warnAboutBreakage(
      list,
      () => moveFunctionsToExtension(scope, node, destination),
      destination,
    );
    // A node that is still alive kept some functions, namely those whose names the destination
    // already has. The names are read now, after the move, so they list just what stayed behind.
    if (node.isAlive) {
      const names = [...node.items()].map((each) => each.getName()).join(', ');
      const values = { 0: destinationName, 1: names };
      showWarningBox(t('These functions were not moved, because {0} has its own: {1}', values), {
        delayToNextTick: true,
      });
    }
    workbench.navigation.openInstructionOrExpression(`${destinationName}::${first?.[1] ?? ''}`);
  };
  openDialog({ name: 'move', kind: 'function', onChoose });
}

function getMoveToFolderMenuItems(
  list: FunctionsListContext,
  owner: ExtensionScope,
  node: FunctionFolderOrFunction,
  canLeaveExtension: boolean,
): MenuItemTemplate {
  // The folder that holds the node is listed too, but disabled. A function or folder moved from
  // this menu lands at the top of the chosen folder. Leaving the extension is offered only for
  // functions that belong to no behavior or object.
  const destinations = listDestinations(getFunctionsContainer(owner).getRootFolder(), [node]);
  return {
    label: t('Move to...'),
    submenu: [
      ...destinations.map(({ folder, path, isCurrent }) => ({
        label: path || t('Root folder'),
        enabled: !isCurrent,
        click: () => moveTo(list, owner, node, { folder, position: 0 }),
      })),
      separator,
      { label: t('Create new folder...'), click: () => addFolder(list, owner, node.getParent()) },
      {
        label: t('Move to extension...'),
        visible: !getEntity(owner),
        enabled: canLeaveExtension,
        click: () => askToMoveToExtension(list, node),
      },
    ],
  };
}

/**
 * The id is passed separately because the row isn't always the folder's own: a behavior's row has
 * the id of the behavior, while the folder is its root folder. Functions are filtered out, as they
 * have no children to open.
 */
export const makeExpandEntry = (
  list: FunctionsListContext,
  id: string,
  folder: FunctionFolderOrFunction,
) => ({
  label: t('Expand all sub folders'),
  click: () =>
    list.openItems([id, ...[...folder.descendants()].filter((node) => node.isFolder()).map(getNodeId)]),
});

/**
 * What function rows and folder rows share. The container is the same at every depth of one owner,
 * so a node can be dropped into any of the owner's other folders but not into those of another
 * behavior, object or the extension.
 */
const makeNodeRow = (list: FunctionsListContext, owner: ExtensionScope, node: FunctionFolderOrFunction) =>
  ({
    id: getNodeId(node),
    node,
    container: getFunctionsContainer(owner),
    delete: () => void askToRemove(list, owner, node),
    paste: () => paste(list, owner, getInsertionFolderAndPosition(node)),
    // Rows without a node, such as those of behaviors, give no place to drop at, so nothing
    // happens on them.
    moveAt: (target, where) => target.node && moveTo(list, owner, node, getDropPlace(target.node, where)),
  }) satisfies Partial<FunctionsListItem>;

function makeFunctionRow(list: FunctionsListContext, owner: ExtensionScope, node: FunctionFolderOrFunction) {
  const eventsFunction = node.getFunction();
  // Adds the function to the owner's scope. Edits of the function use this scope, whereas pasting,
  // moving and removing work on the owner.
  const scope = { ...owner, eventsFunction };
  const name = eventsFunction.getName();
  const [isPrivate, isAsync] = [eventsFunction.isPrivate(), eventsFunction.isAsync()];
  // Lifecycle functions are recognised by their name, so a rename would turn one into an ordinary
  // function. They have no rename action for that reason, and the menu doesn't let them move to
  // another extension either.
  const canBeRenamed = !isLifecycleFunctionName(owner, name);
  const copy = () => clipboard.write(list, name, serializeToJSObject(eventsFunction));
  const rename = (newName: string) => {
    // Commits before the name changes, in the same order as for behaviors and objects.
    list.editor.reloader.commitEdits();
    renameFunction(scope, newName);
  };
  // Takes the path of a paste but builds the source itself, so whatever is on the clipboard stays
  // there.
  const duplicate = () => {
    // The extension is marked already if it has to be.
    const source = { name, record: serializeToJSObject(eventsFunction), isTrusted: true };
    showNewFunction(list, pasteFunction(owner, source, getInsertionFolderAndPosition(node)));
  };

  const item: FunctionsListItem = {
    ...makeNodeRow(list, owner, node),
    name,
    thumbnail: getEventsFunctionIconSrc(eventsFunction.getFunctionType(), name),
    getHtmlId: (index) => `function-item-${index}`,
    rightComponent: (isPrivate || isAsync) && (
      <>
        {isPrivate && (
          <Marker
            Icon={VisibilityOffIcon}
            tooltip={t("This function won't be visible in the events editor.")}
          />
        )}
        {isAsync && (
          <Marker
            Icon={AsyncIcon}
            tooltip={t(
              'This function is asynchronous - it will only allow subsequent events to run after calling the action "End asynchronous task" within the function.',
            )}
          />
        )}
      </>
    ),
    onClick: () => select(list.editor, scope),
    rename: canBeRenamed ? rename : undefined,
    copy,
    // Copies while the function still exists. It asks no question, but breakage in its callers is
    // still reported.
    cut() {
      copy();
      warnAboutBreakage(list, () => remove(list, owner, node));
    },
    buildMenuTemplate: () => [
      {
        label: isPrivate ? t('Make public') : t('Make private'),
        // Flips the value read when the row was made, the same one that chose the label, so the
        // entry does what it says.
        click: () => editExtension(scope, () => eventsFunction.setPrivate(!isPrivate)),
      },
      {
        label: isAsync ? t('Make synchronous') : t('Make asynchronous'),
        click: () => editExtension(scope, () => eventsFunction.setAsync(!isAsync)),
      },
      separator,
      makeRenameEntry(list, item),
      getMoveToFolderMenuItems(list, owner, node, canBeRenamed),
      makeDeleteEntry(item),
      separator,
      ...makeClipboardEntries(item, clipboard),
      { label: t('Duplicate'), click: duplicate },
    ],
  };
  return item;
}

/**
 * Calls makeFunctionRows for its content, which comes back here for each nested folder. The row
 * has no click, copy or cut action, so clicking it only selects it and leaves the editor as it is.
 */
function makeFolderRow(list: FunctionsListContext, owner: ExtensionScope, folder: FunctionFolderOrFunction) {
  const name = folder.getFolderName();
  const item: FunctionsListItem = {
    ...makeNodeRow(list, owner, folder),
    name,
    children: makeFunctionRows(list, owner, folder),
    thumbnail: 'FOLDER',
    dataset: { folderName: name },
    // A slash separates the folders in the group of a function.
    rename: (newName) => editExtension(owner, () => folder.setFolderName(newName.replaceAll('/', '-'))),
    // The clipboard is asked each time the menu is built, not when the row is made, because
    // copying a function doesn't rebuild the rows.
    buildMenuTemplate: () => [
      makeRenameEntry(list, item),
      getMoveToFolderMenuItems(list, owner, folder, true),
      makeDeleteEntry(item),
      {
        label: clipboard.hasContent()
          ? t('Paste {clipboardObjectName} inside folder', {
              clipboardObjectName: clipboard.read()?.name ?? '',
            })
          : t('Paste'),
        enabled: clipboard.hasContent(),
        click: item.paste,
      },
      separator,
      { label: t('Add a new function'), click: () => addNewEventsFunction(list, owner, folder) },
      { label: t('Add a new folder'), click: () => addFolder(list, owner, folder) },
      separator,
      makeExpandEntry(list, item.id, folder),
    ],
  };
  return item;
}

/**
 * Keeps the order of the folder's children. An empty folder gives an empty list rather than none,
 * so its row still counts as a parent that can be opened.
 */
export const makeFunctionRows = (
  list: FunctionsListContext,
  owner: ExtensionScope,
  folder: FunctionFolderOrFunction,
): FunctionsListItem[] =>
  folder.children.map((node) => (node.isFolder() ? makeFolderRow : makeFunctionRow)(list, owner, node));
