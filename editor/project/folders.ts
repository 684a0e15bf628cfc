/** The trees of folders in which a project's objects, functions and scenes are arranged. */

import type { Named } from '@core/binding/namedList';
import type { FolderOrItem } from '@core/model/folders/FolderOrItem';
import { makeTextFinder } from '@core/tables/textSearch';
import { generateUniqueName } from '@foundation/generateUniqueName';
import type { TreeDropPosition } from '@ui/tree/TreeViewItem';

/** A folder, or one of its items. */
export type FolderNode = FolderOrItem<Named>;

export type ItemOf<Node extends FolderNode> = NonNullable<Node['item']>;

export interface NodePlace<Node> {
  folder: Node;
  position: number;
}

export const getNodeName = (node: FolderNode): string => node.item?.name ?? node.folderName;

/** The items of the nodes and of the folders among them, in the order in which users see them. */
export const getItemsInside = <Node extends FolderNode>(nodes: readonly Node[]): ItemOf<Node>[] =>
  nodes.flatMap((node) => (node.item ? [node.item] : getItemsInside(node.children)));

/** The folders around a node, the outermost first, without the root. */
export const getFoldersAround = <Node extends FolderNode>({ parent }: Node): Node[] =>
  parent?.parent ? [...getFoldersAround(parent), parent] : [];

/** Leaves out what is in another of the nodes: it goes wherever that one goes. */
export function getTopMostNodes<Node extends FolderNode>(nodes: readonly Node[]): Node[] {
  const given = new Set(nodes);
  const isInsideAnother = ({ parent }: Node): boolean =>
    !!parent && (given.has(parent) || isInsideAnother(parent));
  return nodes.filter((node) => !isInsideAnother(node));
}

/** What is below the folder and has the text in its name. A folder only counts if all that it holds does. */
export function getNodesMatchingSearch<Node extends FolderNode>(folder: Node, searchText: string): Node[] {
  const isFoundIn = makeTextFinder(searchText);
  const matches = (node: Node): boolean => isFoundIn(getNodeName(node)) && node.children.every(matches);
  return [...folder.descendants()].filter(matches);
}

export interface FolderWithPath<Node> {
  folder: Node;
  /** From the root: "Caves > Deep". */
  path: string;
}

/** Every folder below, each before those inside it. */
export const listFoldersInside = <Node extends FolderNode>(
  folder: Node,
  parentNames: string[] = [],
): FolderWithPath<Node>[] =>
  folder.children
    .filter((child) => !child.item)
    .flatMap((child) => {
      const names = [...parentNames, child.folderName];
      return [{ folder: child, path: names.join(' > ') }, ...listFoldersInside(child, names)];
    });

/** The folder reached by following one child folder for each name. Missing ones are created. */
export function getOrCreateFolderByPath<Folder extends { getOrCreateChildFolder(name: string): Folder }>(
  rootFolder: Folder,
  names: string[],
): Folder {
  return names.reduce((folder, name) => folder.getOrCreateChildFolder(name), rootFolder);
}

/** Renames the folder if a sibling has the same name. */
export function insertFolder<Node extends FolderNode>(
  name: string,
  { folder, position }: NodePlace<Node>,
): Node {
  const names = new Set(folder.children.filter((child) => !child.item).map((child) => child.folderName));
  return folder.insertNewFolder(
    generateUniqueName(name, (candidate) => names.has(candidate)),
    position,
  );
}

/** Only folders are removed: what was in them is for the caller to remove first. */
export function deleteFolderWithSubfolders(folder: FolderNode): void {
  for (const child of folder.children.filter((each) => !each.item)) deleteFolderWithSubfolders(child);
  folder.getParent().removeFolderChild(folder);
}

export function getPlaceAfter<Node extends FolderNode>(node: Node): NodePlace<Node> {
  const folder = node.getParent();
  return { folder, position: folder.getChildPosition(node) + 1 };
}

/** Where a new item goes when this one is selected: at the end of a folder, or just after an item. */
export const getInsertionFolderAndPosition = <Node extends FolderNode>(node: Node): NodePlace<Node> =>
  node.isFolder() ? { folder: node, position: node.getChildrenCount() } : getPlaceAfter(node);

/** Where a drop on a row lands. Inside a folder, it comes first. */
export function getDropPlace<Node extends FolderNode>(
  target: Node,
  where: TreeDropPosition,
): NodePlace<Node> {
  if (where === 'inside') return { folder: target.isFolder() ? target : target.getParent(), position: 0 };
  const folder = target.getParent();
  return { folder, position: folder.getChildPosition(target) + (where === 'after' ? 1 : 0) };
}

/** Whether the nodes could go beside or into the target: nothing can be moved into itself. */
export const canMoveNodesTo = <Node extends FolderNode>(nodes: readonly Node[], target: Node): boolean =>
  nodes.every((node) => node !== target && !target.isADescendantOf(node));

/** Inserts the nodes in order, at an index that counts those still in the folder. */
export function moveNodes<Node extends FolderNode>(
  nodes: readonly Node[],
  { folder, position }: NodePlace<Node>,
): void {
  for (const node of nodes) {
    if (node.getParent() === folder && folder.getChildPosition(node) < position) position--;
    folder.moveFolderOrItemToAnotherFolder(node, folder, position);
    position++;
  }
}

export interface Destination<Node> extends FolderWithPath<Node> {
  /** All of the nodes are there already. */
  isCurrent: boolean;
}

/** Where the nodes can be moved to: the root folder, without a path, and all folders that aren't moved themselves. */
export const listDestinations = <Node extends FolderNode>(
  rootFolder: Node,
  nodes: readonly Node[],
): Destination<Node>[] =>
  [{ folder: rootFolder, path: '' }, ...listFoldersInside(rootFolder)]
    .filter(({ folder }) => canMoveNodesTo(nodes, folder))
    .map((destination) => ({
      ...destination,
      isCurrent: nodes.every((node) => node.getParent() === destination.folder),
    }));
