/*
 * A click on an external layout row opens that layout by its name.
 */
import { ProjectItemTreeViewItemContent } from './ProjectItemTreeViewItemContent';

export class ExternalLayoutTreeViewItemContent extends ProjectItemTreeViewItemContent {
  override onClick(): void {
    this.tree.workbench.navigation.onOpenExternalLayout(this.getName());
  }
}
