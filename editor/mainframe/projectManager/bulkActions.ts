/*
 * Applies one action to everything that is selected in the project manager. Each action first asks
 * getSelectedNodes for the nodes and their kind. When there are some, they go together to the
 * ProjectTree or the clipboard, so that a deletion, for example, asks once. Otherwise delete, copy
 * and drop fall back on the first row's own content, and grouping does nothing.
 */
import { getDropPlace, listDestinations } from '@editor/project/folders';
import { copyNodes } from '@editor/project/items/itemClipboard';
import { t } from '@foundation/i18n';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import type { TreeDropPosition } from '@ui/tree/TreeViewItem';
import type { ProjectTree } from './ProjectTree';
import type { ProjectTreeItem } from './rows/ProjectTreeItem';
import { canDropSelection, getSelectedNodes } from './selection';

/* Actions of menus, shortcuts and drops on the whole selection. Of several extensions, only the first is affected. */

export function deleteSelection(
  tree: ProjectTree,
  selection: ProjectTreeItem[],
  onConfirmed?: () => void,
): void {
  const selected = getSelectedNodes(selection);
  // The promise is not awaited, so a caller that must act on the confirmation has to pass
  // onConfirmed.
  if (selected) void tree.deleteNodes(selected.kind, selected.nodes, onConfirmed);
  else selection[0]?.content.delete(onConfirmed);
}

export function copySelection(selection: ProjectTreeItem[]): void {
  const selected = getSelectedNodes(selection);
  if (selected) copyNodes(selected.kind, selected.nodes);
  else selection[0]?.content.copy();
}

/** When it is refused, the clipboard stays as it was. */
export const cutSelection = (tree: ProjectTree, selection: ProjectTreeItem[]): void =>
  deleteSelection(tree, selection, () => copySelection(selection.filter(({ content }) => content.isAlive())));

export function groupSelectionInFolder(tree: ProjectTree, selection: ProjectTreeItem[]): void {
  const selected = getSelectedNodes(selection);
  if (!selected) return;
  // The new folder goes to the top of the section, even when the nodes come from a deeper folder.
  const folder = selected.kind.getRootFolder(tree.project);
  tree.addFolder({ folder, position: 0 }, selected.nodes);
}

export function dropSelection(
  tree: ProjectTree,
  selection: ProjectTreeItem[],
  target: ProjectTreeItem,
  where: TreeDropPosition,
): void {
  // Nothing changes on a refused target, whether or not the caller has asked canDropSelection
  // before.
  if (!canDropSelection(selection, target)) return;
  const selected = getSelectedNodes(selection);
  const targetNode = target.content.getFolderOrItem();
  if (selected && targetNode) tree.moveTo(selected.kind, selected.nodes, getDropPlace(targetNode, where));
  else selection[0]?.content.moveAt(target.content.getIndex() + (where === 'after' ? 1 : 0));
}

/** For a right click on one of several selected rows. */
export function buildBulkMenuTemplate(tree: ProjectTree, selection: ProjectTreeItem[]): MenuItemTemplate[] {
  const selected = getSelectedNodes(selection);
  if (!selected) return [];
  const { kind, nodes } = selected;
  // Worked out when the menu is built, whereas the position in the chosen folder is read at the
  // click.
  const destinations = listDestinations(kind.getRootFolder(tree.project), nodes);
  return [
    makeRowMenuItem('copy', () => copySelection(selection)),
    makeRowMenuItem('cut', () => cutSelection(tree, selection)),
    makeRowMenuItem('delete', () => deleteSelection(tree, selection)),
    { type: 'separator' },
    {
      label: t('Move to folder'),
      submenu: destinations
        .filter(({ isCurrent }) => !isCurrent)
        .map(({ folder, path }) => ({
          label: path || t('Root folder'),
          click: () => {
            // Nodes that are already in the folder keep their place. The others go to its end:
            // with 3 children, the position is 3.
            const arriving = nodes.filter((node) => node.getParent() !== folder);
            tree.moveTo(kind, arriving, { folder, position: folder.getChildrenCount() });
          },
        })),
    },
    { type: 'separator' },
    makeRowMenuItem('groupInFolder', () => groupSelectionInFolder(tree, selection)),
  ];
}
