/** The trees of folders in which a project's objects, functions and scenes are arranged. */
interface FolderNode<Node> {
  isFolder(): boolean;
  getParent(): Node;
  getChildrenCount(): number;
  getChildAt(index: number): Node;
  getChildPosition(child: Node): number;
  removeFolderChild(child: Node): void;
}

/** The folder reached by following one child folder for each name. Missing ones are created. */
export function getOrCreateFolderByPath<Folder extends { getOrCreateChildFolder(name: string): Folder }>(
  rootFolder: Folder,
  names: string[],
): Folder {
  return names.reduce((folder, name) => folder.getOrCreateChildFolder(name), rootFolder);
}

/** Only folders are removed: what was in them is for the caller to remove first. */
export function deleteFolderWithSubfolders<Node extends FolderNode<Node>>(folder: Node): void {
  for (let index = folder.getChildrenCount() - 1; index >= 0; index--) {
    const child = folder.getChildAt(index);
    if (child.isFolder()) deleteFolderWithSubfolders(child);
  }
  folder.getParent().removeFolderChild(folder);
}

/** Where a new item goes when this one is selected: at the end of a folder, or just after an item. */
export function getInsertionFolderAndPosition<Node extends FolderNode<Node>>(
  node: Node,
): { folder: Node; position: number } {
  if (node.isFolder()) return { folder: node, position: node.getChildrenCount() };
  const folder = node.getParent();
  return { folder, position: folder.getChildPosition(node) + 1 };
}
