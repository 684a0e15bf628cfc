import type { EventsFunctionsExtension, Layout, Project } from '@core/library';
import {
  type ExtensionRegistry,
  type ExtensionShortHeader,
  extensionStore,
} from '@editor/extensions/install/ExtensionStoreContext';
import { isExtensionFromStore } from '@editor/project/extensions';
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
import type { TreePanelHandle } from '@ui/tree/TreePanel';
import { deleteProjectItems } from '../projectItems/deleteProjectItems';
import type { Frame } from '../state/Frame';
import type { OpenedDialog } from '../state/MainFrameState';
import { openDialog } from '../state/openDialog';
import type { ProjectSection } from './projectSections';

/** What the tree asks of the component that shows it. */
export interface ProjectTreeScreen extends Pick<TreePanelHandle, 'reveal' | 'drawAttentionTo'> {
  /** This row alone, or none. */
  select(id: string | null): void;
  openGameDashboard(): void;
}

export const extensionsRootId = 'extensions';
export const getNodeRowId = (node: ProjectItemNode): string => `node-${node.ptr}`;
export const getExtensionRowId = (extension: EventsFunctionsExtension): string =>
  `extension-${extension.ptr}`;

/** Without a connection, the editor opens it. */
async function findInStore(name: string): Promise<ExtensionShortHeader | undefined> {
  const registry = await extensionStore.getRegistry().catch((): ExtensionRegistry => ({}));
  return registry[name];
}

/** The project operations behind the rows, menus and shortcuts of the project manager. */
export class ProjectTree {
  private lastOpenedExtension: EventsFunctionsExtension | undefined;

  constructor(
    readonly project: Project,
    readonly frame: Frame,
    readonly workbench: Workbench,
    readonly screen: ProjectTreeScreen,
  ) {}

  // --- Scenes, external events, external layouts and tests

  addItem(kind: ProjectSection, folder = kind.getRootFolder(this.project)): void {
    const node = addItem(this.project, kind, i18n._(kind.newItemName), folder);
    this.startRenaming(getNodeRowId(node));
  }

  addFolder(place: NodePlace<ProjectItemNode>, nodesInside: ProjectItemNode[] = []): void {
    const folder = insertFolder(t('NewFolder'), place);
    moveNodes(nodesInside, { folder, position: 0 });
    this.onArranged();
    this.startRenaming(getNodeRowId(folder));
  }

  moveTo(kind: ProjectSection, nodes: ProjectItemNode[], place: NodePlace<ProjectItemNode>): void {
    const cameFromElsewhere = nodes.some((node) => node.getParent() !== place.folder);
    moveNodes(nodes, place);
    if (cameFromElsewhere)
      this.screen.drawAttentionTo(
        place.folder.isRootFolder() ? kind.getRootId() : getNodeRowId(place.folder),
      );
    this.onArranged();
  }

  /** Asks about the items. Empty folders go without a question. */
  async deleteNodes(kind: ProjectSection, nodes: ProjectItemNode[], onConfirmed?: () => void): Promise<void> {
    const items = getItemsInside(nodes);
    const [first] = nodes;
    const folderName = nodes.length === 1 && first?.isFolder() ? first.getFolderName() : undefined;
    if (items.length === 0) onConfirmed?.();
    const mayDelete =
      items.length === 0 ||
      (await deleteProjectItems(this.frame, kind.name, items, { folderName, onConfirmed }));
    if (mayDelete || nodes.length > 1) this.screen.select(null);
    if (!mayDelete) return;
    // Something else may have deleted some while the question was open.
    for (const node of nodes) if (node.isAlive && node.isFolder()) deleteFolderWithSubfolders(node);
    this.onArranged();
  }

  paste(kind: ProjectSection, place: NodePlace<ProjectItemNode>): void {
    const [first] = pasteNodes(this.project, kind, place);
    if (first) this.startRenaming(getNodeRowId(first));
  }

  duplicateScene(kind: ProjectSection, node: ProjectItemNode): void {
    const copy = duplicateItem(this.project, kind, node.getItem().getName());
    this.startRenaming(getNodeRowId(copy));
  }

  setFirstScene(scene: Layout): void {
    this.project.setFirstLayout(scene.getName());
    this.onChanged();
  }

  // --- Extensions

  searchExtensions(): void {
    this.openDialog({ name: 'extension search', onCreateNewExtension: () => this.addExtension() });
  }

  /** Shows what the store says of an extension that it has: there may be an update. The editor is one step further. */
  async openExtension(extension: EventsFunctionsExtension): Promise<void> {
    const { store } = this.frame;
    const { openedDialog } = store.getState();
    this.lastOpenedExtension = extension;
    const header = isExtensionFromStore(extension) && (await findInStore(extension.getOriginIdentifier()));
    // The store may answer late, when the user has gone on to something else.
    const isWanted = this.lastOpenedExtension === extension && store.getState().openedDialog === openedDialog;
    if (!extension.isAlive || !isWanted) return;
    if (header) this.openDialog({ name: 'extension details', extension: header });
    else this.workbench.navigation.onOpenEventsFunctionsExtension(extension.getName());
  }

  private addExtension(): void {
    this.frame.store.update({ openedDialog: null, isProjectManagerOpen: true });
    const extension = insertNewExtension(this.project, t('UntitledExtension'));
    this.onChanged();
    this.startRenaming(getExtensionRowId(extension));
  }

  pasteExtension(position: number): void {
    const extension = pasteExtension(this.project, position);
    if (!extension) return;
    this.onChanged();
    this.frame
      .getServices()
      .extensions.reloadProjectEventsFunctionsExtensionMetadata(this.project, extension);
    this.startRenaming(getExtensionRowId(extension));
  }

  // --- What follows

  /** The project manager would cover the tab that a click has opened. */
  goToOpenedTab(): void {
    this.frame.store.update({ isProjectManagerOpen: false });
  }

  openDialog(openedDialog: OpenedDialog): void {
    openDialog(this.frame, openedDialog);
  }

  onChanged(): void {
    editItems(this.project);
  }

  /** For changes to the order, the folders and the number of the rows. */
  onArranged(): void {
    synchronizeSceneOrder(this.project);
    this.onChanged();
  }

  private startRenaming(id: string): void {
    this.screen.select(id);
    this.screen.reveal(id, { rename: true });
  }
}
