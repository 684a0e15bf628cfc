/*
 * Implements what users do with a row of the property list, and builds the menu that offers these
 * actions. Each action takes a `RowTarget`, so it knows both the node and the list, whose scope
 * the edits need. Edits go through the property functions or `editExtension`, and the tree is then
 * told which row to show or rename. Deletions, by menu or by cut, run inside `warnAboutBreakage`,
 * which tells the user what they broke. The hook keeps no state of its own; the clipboard is
 * shared through `propertiesClipboard`.
 */
import type { PropertyFolderOrProperty } from '@core/library';
import { editExtension } from '@editor/extensions/edits/ExtensionScope';
import {
  addProperty,
  copyProperties,
  duplicateProperty,
  generateGetterAndSetter,
  getPropertyNode,
  pastePropertiesFromClipboard,
  propertiesClipboard,
  removePropertyNode,
  renameProperty,
} from '@editor/extensions/edits/properties';
import {
  getInsertionFolderAndPosition,
  insertFolder,
  listDestinations,
  moveNodes,
  type NodePlace,
} from '@editor/project/folders';
import { msg, t } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import type { RowTarget } from './propertyRows';
import { useBreakageWarning, useReplacementQuestion } from './useDeclarationEdits';

/** What the actions ask of the tree. */
interface PropertyTree {
  /** Selects the row and brings it into view. */
  reveal(target: RowTarget): void;
  /**
   * Called right after an edit for nodes that were just made, so the tree may not have rendered
   * their rows yet.
   */
  startRenaming(target: RowTarget): void;
  open(targets: RowTarget[]): void;
  /**
   * Called in addition to `startRenaming`, and only for a property made with `add`: duplicates and
   * pasted properties do not come through here.
   */
  onPropertyAdded(target: RowTarget): void;
}

const separator: MenuItemTemplate = { type: 'separator' };

/** What users do with the rows of the property list, and the menus that offer it. */
export function usePropertyListActions(tree: PropertyTree) {
  const { showDeleteConfirmation } = useAlertDialogs();
  const warnAboutBreakage = useBreakageWarning();
  const confirmReplacement = useReplacementQuestion('properties');

  // `folder` must be a folder node. The new property goes to its top, and its node is looked up
  // afterwards because the tree works with nodes.
  function add({ list, node: folder }: RowTarget): void {
    const target = { list, node: getPropertyNode(list, addProperty(list, { folder, position: 0 })) };
    tree.startRenaming(target);
    tree.onPropertyAdded(target);
  }

  // `editExtension` returns what its callback returns, here the new folder, which can then be
  // renamed at once.
  function addFolder({ list, node }: RowTarget): void {
    tree.startRenaming({
      list,
      node: editExtension(list.scope, () => insertFolder(t('New folder'), { folder: node, position: 0 })),
    });
  }

  // A folder called 'a/b' becomes 'a-b', and an empty or unchanged folder name makes no edit. For
  // a property the text is handed on as typed to `renameProperty`.
  function rename({ list, node }: RowTarget, text: string): void {
    const name = text.replaceAll('/', '-');
    if (!node.isFolder()) renameProperty(list, node.getProperty(), text);
    else if (name && name !== node.getFolderName()) editExtension(list.scope, () => node.setFolderName(name));
  }

  // Asks first only when a folder with properties would go. A single property or an empty folder
  // yields no names and is removed without a question.
  async function remove({ list, node }: RowTarget): Promise<void> {
    // Escaped because users choose these names, and characters such as * or _ would otherwise
    // format the question.
    const names = node.isFolder()
      ? [...node.items()].map((property) => escapeMarkdown(property.getName()))
      : [];
    const values = { 0: names.join(', ') };
    // One name gets the singular text. With Speed and Size in the folder, the plural text shows
    // 'Speed, Size'.
    const question =
      names.length === 1
        ? {
            title: msg('Remove folder and property'),
            message: msg(
              "Are you sure you want to remove this folder and with it the property {0}? This can't be undone.",
              values,
            ),
          }
        : {
            title: msg('Remove folder and properties'),
            message: msg(
              "Are you sure you want to remove this folder and all its properties ({0})? This can't be undone.",
              values,
            ),
          };
    if (names.length > 0 && !(await showDeleteConfirmation(question))) return;
    // The node can be deleted by something else while the question is open, so it is checked again
    // after the wait. Using a node that is gone must be avoided.
    if (node.isAlive) warnAboutBreakage(() => removePropertyNode(list, node));
  }

  const copy = ({ node }: RowTarget) => copyProperties(node);

  // Does nothing for folders, whose menu has no such entry either. The copy must come before the
  // removal, since afterwards there is no node left to read.
  function cut({ list, node }: RowTarget): void {
    if (node.isFolder()) return;
    copyProperties(node);
    warnAboutBreakage(() => removePropertyNode(list, node));
  }

  // Opens the receiving folder first, so that the pasted rows can be seen. On the root, the
  // properties go to the top; on another row, the position comes from
  // `getInsertionFolderAndPosition`.
  function paste({ list, node }: RowTarget): void {
    const { folder, position } = getInsertionFolderAndPosition(node);
    tree.open([{ list, node: folder }]);
    // Not awaited, because the paste can stop to ask about properties of the same names, and the
    // menu has nothing to do afterwards.
    void pastePropertiesFromClipboard(list, folder, node.isRootFolder() ? 0 : position, confirmReplacement);
  }

  // The row is revealed after the edit, as it may have landed in a folder that is closed or out of
  // view.
  function move(target: RowTarget, place: NodePlace<PropertyFolderOrProperty>): void {
    editExtension(target.list.scope, () => moveNodes([target.node], place));
    tree.reveal(target);
  }

  function getPropertyMoveToFolderMenuItem(target: RowTarget): MenuItemTemplate {
    const { list, node } = target;
    // The node itself is passed along so that the list can take it into account. The root has an
    // empty path and gets a name of its own, and the folder that the node is already in is shown
    // but disabled.
    const destinations = listDestinations(list.properties.getRootFolder(), [node]).map(
      ({ folder, path, isCurrent }) => ({
        label: path || t('Root folder'),
        enabled: !isCurrent,
        click: () => move(target, { folder, position: 0 }),
      }),
    );
    return {
      label: t('Move to folder'),
      submenu: [
        ...destinations,
        separator,
        { label: t('Create new folder...'), click: () => addFolder({ list, node: node.getParent() }) },
      ],
    };
  }

  // The three kinds of rows are told apart by early returns: the root, then other folders, then
  // properties. Whether pasting is enabled is read while the template is built, so it has to be
  // built anew each time the menu opens.
  function buildMenuTemplate(target: RowTarget): MenuItemTemplate[] {
    const { list, node } = target;
    const pasteItem = {
      label: t('Paste'),
      enabled: propertiesClipboard.hasContent(),
      click: () => paste(target),
    };
    const expandItem = {
      label: t('Expand all sub folders'),
      // The descendants are gathered on click, not while the menu is built. This item is made for
      // a property too, but only the menus of folders include it.
      click: () =>
        tree.open(
          [node, ...node.descendants()]
            .filter((each) => each.isFolder())
            .map((folder) => ({ list, node: folder })),
        ),
    };
    // Must come before the test for folders, which the root would pass too. The root cannot be
    // renamed, deleted or moved, so those entries are left out here.
    if (node.isRootFolder())
      return [
        { label: t('Add a property'), click: () => add(target) },
        { label: t('Add a folder'), click: () => addFolder(target) },
        separator,
        ...(list.isShared ? [] : [{ label: t('Copy all'), click: () => copy(target) }, pasteItem, separator]),
        expandItem,
      ];

    const copyItem = makeRowMenuItem('copy', () => copy(target));
    const commonItems = [
      makeRowMenuItem('rename', () => tree.startRenaming(target)),
      makeRowMenuItem('delete', () => remove(target)),
      getPropertyMoveToFolderMenuItem(target),
      separator,
    ];
    if (node.isFolder()) {
      // The clipboard can be empty, in which case the label is plain 'Paste'. With several
      // properties on it, only the first is named.
      const clipboardObjectName = propertiesClipboard.read()[0]?.name;
      const label = clipboardObjectName
        ? t('Paste {clipboardObjectName} inside folder', { clipboardObjectName })
        : t('Paste');
      return [
        copyItem,
        makeRowMenuItem('paste', pasteItem.click, { label, enabled: pasteItem.enabled }),
        ...commonItems,
        { label: t('Add a new property'), click: () => add(target) },
        { label: t('Add a new folder'), click: () => addFolder(target) },
        separator,
        expandItem,
      ];
    }
    const property = node.getProperty();
    return [
      ...commonItems,
      copyItem,
      makeRowMenuItem('cut', () => cut(target)),
      makeRowMenuItem('paste', pasteItem.click, { enabled: pasteItem.enabled }),
      {
        label: t('Duplicate'),
        // The copy is made first and its node looked up, so that the user can give it a name of
        // its own right away.
        click: () =>
          tree.startRenaming({ list, node: getPropertyNode(list, duplicateProperty(list, property)) }),
      },
      separator,
      {
        label: t('Generate expression and action'),
        enabled: vn.PropertyFunctionGenerator.canGenerateGetterAndSetter(list.entity, property),
        click: () => generateGetterAndSetter(list, property),
      },
    ];
  }

  return { add, rename, remove, copy, cut, paste, move, buildMenuTemplate };
}
