import type { ProjectItemNode } from '@editor/project/items/ProjectItemNode';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { TreeViewItem, TreeViewItemButton, TreeViewItemContent } from '@ui/tree/TreeViewItem';
import type { ReactNode } from 'react';

/** A row of the project manager. */
export interface ProjectTreeItem extends TreeViewItem {
  readonly content: ProjectTreeItemContent;
  /** Null for rows that never hold others. */
  readonly children: ProjectTreeItem[] | null;
}

/** The base class of a row's content. By default it does nothing and belongs to no section. */
export abstract class ProjectTreeItemContent implements TreeViewItemContent<ProjectTreeItemContent> {
  abstract getName(): string;
  abstract getId(): string;
  is3D?(): boolean;

  getHtmlId(_index: number): string {
    return this.getId();
  }
  getThumbnail(): string | null {
    return null;
  }
  getDataSet(): Record<string, string> | null {
    return null;
  }
  getRightButton(): TreeViewItemButton | null {
    return null;
  }
  renderRightComponent(): ReactNode {
    return null;
  }
  buildMenuTemplate(): MenuItemTemplate[] {
    return [];
  }

  onClick(): void {}
  edit(): void {}
  rename(_newName: string): void {}
  /** Asks first. `onConfirmed` is called while the item is still there. */
  delete(_onConfirmed?: () => void): void {}
  copy(): void {}
  cut(): void {
    this.delete(() => this.copy());
  }
  paste(): void {}

  getIndex(): number {
    return 0;
  }
  moveAt(_index: number): void {}
  isDescendantOf(_content: ProjectTreeItemContent): boolean {
    return false;
  }
  /** The id of the row that heads its section. */
  getRootId(): string {
    return '';
  }
  /** Null for what isn't arranged in folders. */
  getFolderOrItem(): ProjectItemNode | null {
    return null;
  }
  /** False when something deleted it while it was selected. */
  isAlive(): boolean {
    return true;
  }
}
