/*
 * The shared part of rows that stand for a single item, as opposed to a folder. Names are read
 * from the item on every call. Subclasses say what a click opens, and may add menu entries or
 * replace how duplicating works.
 */
import { renameItem } from '@editor/project/items/itemEdits';
import { t } from '@foundation/i18n';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { ProjectItemInFolder } from './ProjectItemInFolder';

/** What scenes, external events, external layouts and tests have in common. */
export abstract class ProjectItemTreeViewItemContent extends ProjectItemInFolder {
  getName(): string {
    return this.node.getItem().getName();
  }
  override getHtmlId(index: number): string {
    return `${this.kind.name}-item-${index}`;
  }
  override getDataSet(): Record<string, string> {
    return { [this.kind.name]: this.getName() };
  }
  override getThumbnail(): string | null {
    return this.kind.thumbnail;
  }

  override edit(): void {
    this.tree.goToOpenedTab();
  }
  /**
   * The item is looked up by its kind and current name. The name it ends up with can differ from
   * the one typed: "Menu" becomes "Menu2" if a scene already has it.
   */
  override rename(newName: string): void {
    renameItem(this.tree.project, { kind: this.kind.name, name: this.getName() }, newName);
  }
  /**
   * Goes through the clipboard, so copy() has to come first.
   */
  protected duplicate(): void {
    this.copy();
    this.paste();
  }

  /** What only this kind of item can do. */
  protected buildOwnMenu(): MenuItemTemplate[] {
    return [];
  }
  /**
   * The item's own entries come first and directly meet the next group, so buildOwnMenu() has to
   * end with a separator if it returns anything.
   */
  override buildMenuTemplate(): MenuItemTemplate[] {
    return [
      ...this.buildOwnMenu(),
      this.buildMoveToFolderMenu(),
      { type: 'separator' },
      ...this.buildEditMenu(),
      { type: 'separator' },
      ...this.buildClipboardMenu(),
      { label: t('Duplicate'), click: () => this.duplicate() },
    ];
  }
}
