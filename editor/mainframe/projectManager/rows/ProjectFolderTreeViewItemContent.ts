/*
 * A folder's row within a section. It shares identity, clipboard and moving with the items, and
 * adds entries that create items or folders inside it.
 */
import { i18n, t } from '@foundation/i18n';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { ProjectItemInFolder } from './ProjectItemInFolder';

export class ProjectFolderTreeViewItemContent extends ProjectItemInFolder {
  getName(): string {
    return this.node.getFolderName();
  }
  override getHtmlId(index: number): string {
    return `${this.kind.name}-folder-item-${index}`;
  }
  /**
   * For scenes the key is "scene-folder", which keeps folders apart from the items under "scene".
   */
  override getDataSet(): Record<string, string> {
    return { [`${this.kind.name}-folder`]: this.getName() };
  }
  override getThumbnail(): string {
    return 'FOLDER';
  }

  /**
   * The name is set directly on the node, so the tree has to be told.
   */
  override rename(newName: string): void {
    this.node.setFolderName(newName);
    this.tree.onChanged();
  }
  override buildMenuTemplate(): MenuItemTemplate[] {
    const { tree, kind, node } = this;
    return [
      ...this.buildEditMenu(),
      this.buildMoveToFolderMenu(),
      { type: 'separator' },
      ...this.buildClipboardMenu(),
      { type: 'separator' },
      { label: i18n._(kind.addItemLabel), click: () => tree.addItem(kind, node) },
      { label: t('Add a folder'), click: () => tree.addFolder({ folder: node, position: 0 }) },
    ];
  }
}
