import type { ExternalEvents, ExternalLayout, Layout, Project, Test } from '@core/library';
import type { FolderOrItem } from '@core/model/folders/FolderOrItem';
import { mapFor } from '@editor/project/mapFor';

/** What users arrange in folders. */
export type ProjectItem = ExternalEvents | ExternalLayout | Layout | Test;

/** A folder of a section of the project manager, or one of its items. */
export type ProjectItemNode = FolderOrItem<ProjectItem>;

export const getChildren = (folder: ProjectItemNode): ProjectItemNode[] =>
  mapFor(0, folder.getChildrenCount(), (index) => folder.getChildAt(index));

/** The items of the nodes and of the folders among them, in the order in which users see them. */
export const getItemsInside = (nodes: ProjectItemNode[]): ProjectItem[] =>
  nodes.flatMap((node) => (node.isFolder() ? getItemsInside(getChildren(node)) : [node.getItem()]));

/** Leaves out what is in another of the nodes: it goes wherever that one goes. */
export function getTopMostNodes(nodes: ProjectItemNode[]): ProjectItemNode[] {
  const given = new Set(nodes);
  const isInsideAnother = (node: ProjectItemNode): boolean =>
    !node.isRootFolder() && (given.has(node.getParent()) || isInsideAnother(node.getParent()));
  return nodes.filter((node) => !isInsideAnother(node));
}

export interface FolderWithPath {
  folder: ProjectItemNode;
  /** From the root: "Caves > Deep". */
  path: string;
}

/** Every folder below, each before those inside it. */
export const listFoldersInside = (folder: ProjectItemNode, parentNames: string[] = []): FolderWithPath[] =>
  getChildren(folder)
    .filter((child) => child.isFolder())
    .flatMap((child) => {
      const names = [...parentNames, child.getFolderName()];
      return [{ folder: child, path: names.join(' > ') }, ...listFoldersInside(child, names)];
    });

/** Where the list of scenes is shown without folders, it follows the order of the tree. */
export function synchronizeSceneOrder(project: Project): void {
  const order: ProjectItem[] = mapFor(0, project.getLayoutsCount(), (index) => project.getLayoutAt(index));
  const move = (from: number, to: number) => {
    order.splice(to, 0, ...order.splice(from, 1));
    project.moveLayout(from, to);
  };
  const wantedOrder = getItemsInside([project.getLayoutsRootFolder()]);
  wantedOrder.forEach((scene, position) => {
    const current = order[position]!;
    if (current === scene) return;
    // One scene that went down is one move, and not one for each that it passed.
    if (order[position + 1] === scene) move(position, wantedOrder.indexOf(current));
    else move(order.indexOf(scene, position), position);
  });
}
