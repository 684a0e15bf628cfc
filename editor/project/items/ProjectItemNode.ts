import type { ExternalEvents, ExternalLayout, Layout, Project, Test } from '@core/library';
import type { FolderOrItem } from '@core/model/folders/FolderOrItem';
import { getItemsInside } from '@editor/project/folders';
import { mapFor } from '@editor/project/mapFor';

/** What users arrange in folders. */
export type ProjectItem = ExternalEvents | ExternalLayout | Layout | Test;

/** A folder of a section of the project manager, or one of its items. */
export type ProjectItemNode = FolderOrItem<ProjectItem>;

/** Where the list of scenes is shown without folders, it follows the order of the tree. */
export function synchronizeSceneOrder(project: Project): void {
  const order: ProjectItem[] = mapFor(0, project.getLayoutsCount(), (index) => project.getLayoutAt(index));
  const move = (from: number, to: number) => {
    order.splice(to, 0, ...order.splice(from, 1));
    project.moveLayout(from, to);
  };
  const wantedOrder: ProjectItem[] = getItemsInside([project.getLayoutsRootFolder()]);
  wantedOrder.forEach((scene, position) => {
    const current = order[position]!;
    if (current === scene) return;
    // One scene that went down is one move, and not one for each that it passed.
    if (order[position + 1] === scene) move(position, wantedOrder.indexOf(current));
    else move(order.indexOf(scene, position), position);
  });
}
