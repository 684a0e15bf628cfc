/*
 * Holds what a row needs to live in a section's folders: its node, its section and the tree that
 * carries out the edits. Position and ancestry are read from the node each time, so they follow
 * every move. The menus are built in parts, which the subclasses put together in their own order.
 */
import { getInsertionFolderAndPosition, listDestinations } from '@editor/project/folders';
import { canPaste, copyNodes, getPasteLabel } from '@editor/project/items/itemClipboard';
import type { ProjectItemNode } from '@editor/project/items/ProjectItemNode';
import { t } from '@foundation/i18n';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import { getNodeRowId, type ProjectTree } from '../ProjectTree';
import type { ProjectSection } from '../projectSections';
import { ProjectTreeItemContent } from './ProjectTreeItem';

/** What folders and all that they hold have in common. */
export abstract class ProjectItemInFolder extends ProjectTreeItemContent {
  /**
   * Computed once from the node, so getId() doesn't need the node later.
   */
  private readonly id: string;

  constructor(
    protected readonly tree: ProjectTree,
    protected readonly kind: ProjectSection,
    protected readonly node: ProjectItemNode,
  ) {
    super();
    this.id = getNodeRowId(node);
  }

  getId(): string {
    return this.id;
  }
  override getRootId(): string {
    return this.kind.getRootId();
  }
  override getFolderOrItem(): ProjectItemNode {
    return this.node;
  }
  override isAlive(): boolean {
    return this.node.isAlive;
  }
  /**
   * Counts among the siblings in the parent folder, not among all rows of the section.
   */
  override getIndex(): number {
    return this.node.getParent().getChildPosition(this.node);
  }
  /**
   * The section's header contains everything in it. Any other row must be of the same section and
   * have a node above this one. An extension's row, for instance, has another root id and no node,
   * so the result is false.
   */
  override isDescendantOf(content: ProjectTreeItemContent): boolean {
    if (content.getId() === this.getRootId()) return true;
    const folder = content.getFolderOrItem();
    return content.getRootId() === this.getRootId() && folder !== null && this.node.isADescendantOf(folder);
  }

  override copy(): void {
    copyNodes(this.kind, [this.node]);
  }
  /**
   * The callback is passed on for cut(), which copies the node once the deletion is confirmed.
   */
  override delete(onConfirmed?: () => void): void {
    void this.tree.deleteNodes(this.kind, [this.node], onConfirmed);
  }
  /**
   * The node decides where the pasted items go, through getInsertionFolderAndPosition.
   */
  override paste(): void {
    this.tree.paste(this.kind, getInsertionFolderAndPosition(this.node));
  }

  protected buildEditMenu(): MenuItemTemplate[] {
    return [
      makeRowMenuItem('rename', () => this.tree.screen.reveal(this.getId(), { rename: true })),
      makeRowMenuItem('delete', () => this.delete()),
    ];
  }
  /**
   * Whether pasting is possible, and its label, are determined when the menu is built.
   */
  protected buildClipboardMenu(): MenuItemTemplate[] {
    return [
      makeRowMenuItem('copy', () => this.copy()),
      makeRowMenuItem('cut', () => this.cut()),
      makeRowMenuItem('paste', () => this.paste(), {
        label: getPasteLabel(this.kind),
        enabled: canPaste(this.kind),
      }),
    ];
  }
  /**
   * Lists the folders this node can go to. The root folder has an empty path and so gets a label
   * of its own, and the current folder is shown but disabled.
   */
  protected buildMoveToFolderMenu(): MenuItemTemplate {
    const { tree, kind, node } = this;
    const destinations = listDestinations(kind.getRootFolder(tree.project), [node]);
    return {
      label: t('Move to folder'),
      submenu: [
        ...destinations.map(({ folder, path, isCurrent }) => ({
          label: path || t('Root folder'),
          enabled: !isCurrent,
          // Position 0 puts the node at the top of the chosen folder.
          click: () => tree.moveTo(kind, [node], { folder, position: 0 }),
        })),
        { type: 'separator' },
        {
          label: t('Create new folder...'),
          // The folder is created beside this row, at its index when clicked: for the third child,
          // that is position 2 of the same parent.
          click: () => tree.addFolder({ folder: node.getParent(), position: this.getIndex() }),
        },
      ],
    };
  }
}
