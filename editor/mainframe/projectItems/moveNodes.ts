import type { TreeDropPosition } from '@ui/tree/TreeViewItem';
import { type FolderWithPath, listFoldersInside, type ProjectItemNode } from './ProjectItemNode';

export interface NodePlace {
  folder: ProjectItemNode;
  position: number;
}

/** Where a drop on a row lands. Inside a folder, it comes first. */
export function getDropPlace(target: ProjectItemNode, where: TreeDropPosition): NodePlace {
  if (where === 'inside') return { folder: target.isFolder() ? target : target.getParent(), position: 0 };
  const folder = target.getParent();
  return { folder, position: folder.getChildPosition(target) + (where === 'after' ? 1 : 0) };
}

/** Whether the nodes could go beside or into the target: nothing can be moved into itself. */
export const canMoveNodesTo = (nodes: ProjectItemNode[], target: ProjectItemNode): boolean =>
  nodes.every((node) => node !== target && !target.isADescendantOf(node));

/** Inserts the nodes in order, at an index that counts those still in the folder. */
export function moveNodes(nodes: ProjectItemNode[], { folder, position }: NodePlace): void {
  for (const node of nodes) {
    if (node.getParent() === folder && folder.getChildPosition(node) < position) position--;
    folder.moveFolderOrItemToAnotherFolder(node, folder, position);
    position++;
  }
}

export interface Destination extends FolderWithPath {
  /** All of the nodes are there already. */
  isCurrent: boolean;
}

/** Where the nodes can be moved to: the root folder, without a path, and all folders that aren't moved themselves. */
export const listDestinations = (rootFolder: ProjectItemNode, nodes: ProjectItemNode[]): Destination[] =>
  [{ folder: rootFolder, path: '' }, ...listFoldersInside(rootFolder)]
    .filter(({ folder }) => canMoveNodesTo(nodes, folder))
    .map((destination) => ({
      ...destination,
      isCurrent: nodes.every((node) => node.getParent() === destination.folder),
    }));
