import type { EventsFunctionsExtension, Layout, Project } from '@core/library';
import {
  deleteFolderWithSubfolders,
  getItemsInside,
  insertFolder,
  moveNodes,
  type NodePlace,
} from '@editor/project/folders';
import { insertNewExtension, pasteExtension } from '@editor/project/items/extensions';
import { pasteNodes } from '@editor/project/items/itemClipboard';
import { addItem, duplicateItem, editItems } from '@editor/project/items/itemEdits';
import { type ProjectItemNode, synchronizeSceneOrder } from '@editor/project/items/ProjectItemNode';
import type { Workbench } from '@editor/workbench/Workbench';
import { i18n, t } from '@foundation/i18n';
import { isMobile } from '@foundation/window/platform';
import type { TreeViewHandle } from '@ui/tree/TreeView';
import { flushSync } from 'react-dom';
import { deleteProjectItems } from '../projectItems/deleteProjectItems';
import type { Frame } from '../state/Frame';
import type { OpenedDialog } from '../state/MainFrameState';
import type { ProjectSection } from './projectSections';
import type { ProjectTreeItem } from './rows/ProjectTreeItem';

/** What the tree asks of the component that shows it. */
export interface ProjectTreeScreen {
  getView(): TreeViewHandle<ProjectTreeItem> | null;
  /** Shows all rows again. */
  clearSearch(): void;
  /** This row alone, or none. */
  select(id: string | null): void;
  openGameDashboard(): void;
}

export const extensionsRootId = 'extensions';
export const getNodeRowId = (node: ProjectItemNode): string => `node-${node.ptr}`;
export const getExtensionRowId = (extension: EventsFunctionsExtension): string =>
  `extension-${extension.ptr}`;

/** Of the section's header, and of the folders from there to this one. */
function getIdsDownTo(kind: ProjectSection, folder: ProjectItemNode): string[] {
  if (folder.isRootFolder()) return [kind.getRootId()];
  return [...getIdsDownTo(kind, folder.getParent()), getNodeRowId(folder)];
}

/** The project operations behind the rows, menus and shortcuts of the project manager. */
export class ProjectTree {
  constructor(
    readonly project: Project,
    readonly frame: Frame,
    readonly workbench: Workbench,
    readonly screen: ProjectTreeScreen,
  ) {}

  // --- Scenes, external events, external layouts and tests

  addItem(kind: ProjectSection, folder = kind.getRootFolder(this.project)): void {
    const node = addItem(this.project, kind, i18n._(kind.newItemName), folder);
    this.startRenamingNode(kind, node);
  }

  addFolder(
    kind: ProjectSection,
    place: NodePlace<ProjectItemNode>,
    nodesInside: ProjectItemNode[] = [],
  ): void {
    const folder = insertFolder(t('NewFolder'), place);
    moveNodes(nodesInside, { folder, position: 0 });
    this.onArranged();
    this.startRenamingNode(kind, folder);
  }

  moveTo(kind: ProjectSection, nodes: ProjectItemNode[], place: NodePlace<ProjectItemNode>): void {
    const cameFromElsewhere = nodes.some((node) => node.getParent() !== place.folder);
    moveNodes(nodes, place);
    if (cameFromElsewhere) this.drawAttentionTo(kind, place.folder);
    this.onArranged();
  }

  /** Asks about the items. Empty folders go without a question. */
  async deleteNodes(kind: ProjectSection, nodes: ProjectItemNode[]): Promise<void> {
    const items = getItemsInside(nodes);
    const [first] = nodes;
    const folderName = nodes.length === 1 && first?.isFolder() ? first.getFolderName() : undefined;
    const mayDelete =
      items.length === 0 || (await deleteProjectItems(this.frame, kind.name, items, { folderName }));
    if (mayDelete || nodes.length > 1) this.screen.select(null);
    if (!mayDelete) return;
    // Something else may have deleted some while the question was open.
    for (const node of nodes) if (node.isAlive && node.isFolder()) deleteFolderWithSubfolders(node);
    this.onArranged();
  }

  paste(kind: ProjectSection, place: NodePlace<ProjectItemNode>): void {
    const [first] = pasteNodes(this.project, kind, place);
    if (first) this.startRenamingNode(kind, first);
  }

  duplicateScene(kind: ProjectSection, node: ProjectItemNode): void {
    const copy = duplicateItem(this.project, kind, node.getItem().getName());
    this.startRenamingNode(kind, copy);
  }

  setFirstScene(scene: Layout): void {
    this.project.setFirstLayout(scene.getName());
    this.onChanged();
  }

  // --- Extensions

  searchExtensions(): void {
    this.openDialog({ name: 'extension search', onCreateNewExtension: () => this.addExtension() });
  }

  private addExtension(): void {
    this.frame.store.update({ openedDialog: null, isProjectManagerOpen: true });
    const extension = insertNewExtension(this.project, t('UntitledExtension'));
    this.onChanged();
    this.startRenaming([extensionsRootId], getExtensionRowId(extension));
  }

  pasteExtension(position: number): void {
    const extension = pasteExtension(this.project, position);
    if (!extension) return;
    this.onChanged();
    void this.frame.getServices().extensions.reloadProjectEventsFunctionsExtensions(this.project);
    this.startRenaming([extensionsRootId], getExtensionRowId(extension));
  }

  // --- What follows

  /** A click opens a tab behind the project manager: a second one goes there. */
  goToOpenedTab(): void {
    this.frame.store.update({ isProjectManagerOpen: false });
  }

  openDialog(openedDialog: OpenedDialog): void {
    this.frame.store.update({ openedDialog });
  }

  onChanged(): void {
    editItems(this.project);
  }

  /** For changes to the order, the folders and the number of the rows. */
  onArranged(): void {
    synchronizeSceneOrder(this.project);
    this.onChanged();
  }

  private startRenamingNode(kind: ProjectSection, node: ProjectItemNode): void {
    this.startRenaming(getIdsDownTo(kind, node.getParent()), getNodeRowId(node));
  }

  private startRenaming(idsAbove: string[], id: string): void {
    // The row must be rendered before the list can scroll to it.
    flushSync(() => {
      this.screen.clearSearch();
      this.screen.select(id);
      this.screen.getView()?.openItems(idsAbove);
    });
    // A phone's on-screen keyboard covers the lower half.
    this.screen.getView()?.scrollToItemFromId(id, isMobile() ? 'start' : 'smart');
    this.screen.getView()?.renameItemFromId(id);
  }

  /** Shows where something went: the folder, or the closed row that hides it. */
  private drawAttentionTo(kind: ProjectSection, folder: ProjectItemNode): void {
    const view = this.screen.getView();
    const ids = getIdsDownTo(kind, folder);
    const firstClosed = ids.find((id) => !view?.areItemsOpenFromId([id])[0]);
    view?.animateItemFromId(firstClosed ?? ids.at(-1)!);
  }
}
