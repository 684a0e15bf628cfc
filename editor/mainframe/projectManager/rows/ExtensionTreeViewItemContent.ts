/*
 * Puts an extension of the project into the tree as a row. Extensions are not arranged in folders,
 * so the row builds directly on the base class and finds its place through the project's list of
 * extensions. Clicks, edits and menu entries are passed on to the tree or to the shared extension
 * functions, several of which finish later and are not awaited.
 */
import type { EventsFunctionsExtension } from '@core/library';
import { canPasteExtension, copyExtension, moveExtension } from '@editor/project/items/extensions';
import { t } from '@foundation/i18n';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import { isExtensionTrusted } from '../../project/trustedProjects';
import {
  deleteEventsFunctionsExtension,
  renameEventsFunctionsExtension,
} from '../../projectItems/extensionChanges';
import { extensionsRootId, getExtensionRowId, type ProjectTree } from '../ProjectTree';
import { ProjectTreeItemContent } from './ProjectTreeItem';

export class ExtensionTreeViewItemContent extends ProjectTreeItemContent {
  /**
   * Computed once, so getId() doesn't have to touch the extension, even after it was deleted.
   */
  private readonly id: string;

  constructor(
    private readonly tree: ProjectTree,
    private readonly extension: EventsFunctionsExtension,
  ) {
    super();
    this.id = getExtensionRowId(extension);
  }

  getId(): string {
    return this.id;
  }
  getName(): string {
    return this.extension.getName();
  }
  override getRootId(): string {
    return extensionsRootId;
  }
  override getHtmlId(index: number): string {
    return `extension-item-${index}`;
  }
  override getDataSet(): Record<string, string> {
    return { extension: this.getName() };
  }
  /**
   * An empty icon URL falls back to the default icon too, which ?? would not do.
   */
  override getThumbnail(): string {
    return this.extension.getIconUrl() || 'res/functions/extension_black.svg';
  }
  override isAlive(): boolean {
    return this.extension.isAlive;
  }
  /**
   * The header is the only row that can be above an extension.
   */
  override isDescendantOf(content: ProjectTreeItemContent): boolean {
    return content.getId() === extensionsRootId;
  }
  override getIndex(): number {
    return this.tree.project.getEventsFunctionsExtensionPosition(this.getName());
  }
  /**
   * The tree is told of a change only if the extension really moved.
   */
  override moveAt(index: number): void {
    if (moveExtension(this.tree.project, this.extension, index)) this.tree.onChanged();
  }

  override onClick(): void {
    void this.tree.openExtension(this.extension);
  }
  override edit(): void {
    this.tree.goToOpenedTab();
  }
  override rename(newName: string): void {
    void renameEventsFunctionsExtension(this.tree.frame, this.getName(), newName);
  }
  /**
   * The inherited cut() passes copy() as onConfirmed, so it has to reach the function that asks
   * the question.
   */
  override delete(onConfirmed?: () => void): void {
    void deleteEventsFunctionsExtension(this.tree.frame, this.extension, { onConfirmed });
  }
  override copy(): void {
    copyExtension(this.extension, isExtensionTrusted(this.tree.frame, this.extension));
  }
  /**
   * Pastes right below this row: at index 2, the new extension goes to position 3.
   */
  override paste(): void {
    this.tree.pasteExtension(this.getIndex() + 1);
  }

  override buildMenuTemplate(): MenuItemTemplate[] {
    return [
      makeRowMenuItem('rename', () => this.tree.screen.reveal(this.getId(), { rename: true })),
      makeRowMenuItem('delete', () => this.delete()),
      { type: 'separator' },
      makeRowMenuItem('copy', () => this.copy()),
      makeRowMenuItem('cut', () => this.cut()),
      makeRowMenuItem('paste', () => this.paste(), { enabled: canPasteExtension() }),
      {
        label: t('Duplicate'),
        // Pasting uses what copy() has just stored, so the order matters, and whatever was copied
        // earlier is replaced.
        click: () => {
          this.copy();
          this.paste();
        },
      },
    ];
  }
}
