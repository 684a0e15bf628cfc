import { ProjectItemTreeViewItemContent } from './ProjectItemTreeViewItemContent';

export class ExternalEventsTreeViewItemContent extends ProjectItemTreeViewItemContent {
  override onClick(): void {
    this.tree.operations.onOpenExternalEvents(this.getName());
  }
}
