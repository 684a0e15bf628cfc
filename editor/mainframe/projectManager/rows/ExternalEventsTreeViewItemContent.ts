/*
 * A click on an external events row opens those events by their name.
 */
import { ProjectItemTreeViewItemContent } from './ProjectItemTreeViewItemContent';

export class ExternalEventsTreeViewItemContent extends ProjectItemTreeViewItemContent {
  override onClick(): void {
    this.tree.workbench.navigation.onOpenExternalEvents(this.getName());
  }
}
