import { ProjectItemTreeViewItemContent } from './ProjectItemTreeViewItemContent';

export class ExternalLayoutTreeViewItemContent extends ProjectItemTreeViewItemContent {
  override onClick(): void {
    this.tree.operations.onOpenExternalLayout(this.getName());
  }
}
