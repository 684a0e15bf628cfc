import type { InitialInstance, ObjectFolderOrObject } from '@core/library';
import type { Rectangle } from '@editor/geometry/Rectangle';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import {
  canRedoEdit,
  canUndoEdit,
  type EditOptions,
  edit,
  redoEdit,
  undoEdit,
} from '@editor/project/edits/edit';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { GameEditorMode } from '@editor/workbench/usePreviews';
import type { Workbench } from '@editor/workbench/Workbench';
import { Signal } from '@foundation/Signal';
import { Store } from '@foundation/Store';
import { InstanceMeasurer, type InstanceShape } from '../geometry/InstanceMeasurer';
import { type ScenePoint, ViewPosition } from '../geometry/ViewPosition';
import { InstancesSelection } from './InstancesSelection';
import { type InstancesEditorSettings, prepareInstancesEditorSettings } from './instancesEditorSettings';
import type { SceneEditorDialogs, SceneEditorPanelId, SceneEditorState } from './SceneEditorState';
import { getAssociatedEditorSettings, getReferenceArea, type SceneTarget } from './SceneTarget';

/** How the panels are arranged around the canvas. */
export interface SceneEditorDisplay {
  name: 'mosaic' | 'swipeableDrawer';
  toggleEditorView(panel: SceneEditorPanelId): void;
}

/** What the editor asks of its canvas while one is shown. */
export interface SceneCanvasHandle {
  focus(): void;
  /** Rolls back the drag that is going on. Returns whether there was one. */
  cancelClickInterception(): boolean;
  /** Records the moves by arrow keys that still wait for more. */
  flushMoves(): void;
  /** Null until the pointer has been over the canvas. */
  getLastCursorSceneCoordinates(): ScenePoint | null;
  getLastContextMenuSceneCoordinates(): ScenePoint;
}

/** What the editor asks of its objects list while that is shown. */
export interface ObjectsListHandle {
  open(folders: ObjectFolderOrObject[]): void;
  /** Opens the folders around the node and scrolls to it. */
  reveal(node: ObjectFolderOrObject, options?: { rename?: boolean }): void;
  /** Shows where something went: the folder, or the closed row that hides it. */
  drawAttentionTo(folder: ObjectFolderOrObject): void;
}

export type ViewCommand =
  | { name: 'setZoom'; zoom: number }
  | { name: 'zoomBy'; zoomFactor: number }
  | {
      name:
        | 'centerViewOnLastSelectedInstance'
        | 'zoomToInitialPosition'
        | 'zoomToFitContent'
        | 'zoomToFitSelection';
    };

export type ScenePosition3D = [x: number, y: number, z: number];

/** What the editor asks of the in-game editor while that takes the place of the canvas. */
export interface InGameEditorHandle {
  /** Reloads what is requested or pending. */
  switchEdition(request: Partial<HotReloadRequest>): void;
  /** Call it before the selection is removed from the project. Locked instances stay. */
  removeSelection(): void;
  runViewCommand(command: ViewCommand): void;
  getSelectionAABB(): Promise<Rectangle>;
  getLastContextMenuScenePosition(): ScenePosition3D | null;
}

export interface SceneEditorOptions {
  editorId: string;
  target: SceneTarget;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  workbench: Workbench;
  getInstanceShape(instance: InitialInstance): InstanceShape;
  /** Opens the dialog that associates an external layout with a scene. */
  onOpenMoreSettings?(): void;
}

/**
 * The state of one scene editor, which its canvas, panels, toolbar and dialogs share (see `useSceneEditor`). What users
 * can do with it are the functions in `operations/`. It lives as long as its target stays the same.
 */
export class SceneEditor {
  readonly editorId: string;
  readonly target: SceneTarget;
  readonly projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  readonly workbench: Workbench;
  readonly onOpenMoreSettings?: () => void;
  /** The target of edits to the instances. */
  readonly instancesTarget: EditTarget<'instances'>;

  readonly store: Store<SceneEditorState>;
  readonly instancesSelection = new InstancesSelection();
  readonly view: ViewPosition;
  readonly measurer: InstanceMeasurer;
  /** The instances of an object, or of all objects, need new renderers. */
  readonly objectChanged = new Signal<string | undefined>();
  /** At a position in the window; `isOnBackground` leaves out what concerns the selection. */
  readonly contextMenuRequested = new Signal<{ x: number; y: number; isOnBackground: boolean }>();

  display: SceneEditorDisplay | null = null;
  canvas: SceneCanvasHandle | null = null;
  inGameEditor: InGameEditorHandle | null = null;
  objectsList: ObjectsListHandle | null = null;

  constructor(options: SceneEditorOptions) {
    const { target } = options;
    this.editorId = options.editorId;
    this.target = target;
    this.projectScopedContainersAccessor = options.projectScopedContainersAccessor;
    this.workbench = options.workbench;
    this.onOpenMoreSettings = options.onOpenMoreSettings;
    this.instancesTarget = { kind: 'instances', place: target, instances: target.initialInstances };
    this.measurer = new InstanceMeasurer(
      target.initialInstances,
      target.layersContainer,
      options.getInstanceShape,
    );

    const area = getReferenceArea(target);
    const stored = getAssociatedEditorSettings(target).save();
    const settings = prepareInstancesEditorSettings(stored, Math.max(area.width(), area.height()));
    this.view = new ViewPosition(area.center(), settings.zoomFactor);
    this.store = new Store<SceneEditorState>({
      instancesEditorSettings: settings,
      chosenLayer: target.layersContainer.getLayer(
        target.layersContainer.hasLayerNamed(settings.selectedLayer) ? settings.selectedLayer : '',
      ),
      selectedLayer: null,
      selectedObjectGroup: null,
      selectedObjectFolderOrObjectsWithContext: [],
      lastSelectionType: 'instance',
      tileMapTileSelection: null,
      shownPanels: [],
      dialogs: {},
      invisibleLayerOnWhichInstancesHaveJustBeenAdded: null,
      infoBar: null,
    });
  }

  get state(): SceneEditorState {
    return this.store.getState();
  }

  get isEditedInGame(): boolean {
    return this.state.instancesEditorSettings.gameEditorMode === 'embedded-game';
  }

  /** The in-game editor, while it is the one that is shown. */
  get shownInGameEditor(): InGameEditorHandle | null {
    return this.isEditedInGame ? this.inGameEditor : null;
  }

  // Instances and their history

  /** Name what changes in `options.changed` (an empty list for additions and removals): scenes can be huge. */
  editInstances<Result = void>(change: (() => Result) | undefined, options: EditOptions): Result {
    return edit(this.instancesTarget, change, options);
  }

  canUndo = (): boolean => canUndoEdit(this.instancesTarget);
  canRedo = (): boolean => canRedoEdit(this.instancesTarget);
  undo = (): void => this.#travel(undoEdit);
  redo = (): void => this.#travel(redoEdit);

  #travel(step: typeof undoEdit): void {
    // In the middle of a drag, it is the drag that the user wants to take back.
    if (this.canvas?.cancelClickInterception()) return;
    this.canvas?.flushMoves();
    // Painting a tile map goes on after a stroke was taken back.
    if (!this.state.tileMapTileSelection) this.instancesSelection.clearSelection();
    step(this.instancesTarget);
  }

  // Settings

  /** The base layer's, while the chosen one is being removed. */
  getChosenLayerName(): string {
    const { chosenLayer } = this.state;
    return chosenLayer.isAlive ? chosenLayer.getName() : '';
  }

  getInstancesEditorSettings(): InstancesEditorSettings {
    return {
      ...this.state.instancesEditorSettings,
      zoomFactor: this.view.getZoomFactor(),
      selectedLayer: this.getChosenLayerName(),
    };
  }

  setInstancesEditorSettings(changes: Partial<InstancesEditorSettings>): void {
    this.store.update({ instancesEditorSettings: { ...this.getInstancesEditorSettings(), ...changes } });
  }

  toggleWindowMask = (): void =>
    this.setInstancesEditorSettings({ windowMask: !this.state.instancesEditorSettings.windowMask });

  toggleGrid = (): void => {
    const grid = !this.state.instancesEditorSettings.grid;
    this.setInstancesEditorSettings({ grid, snap: grid });
  };

  setGameEditorMode(gameEditorMode: GameEditorMode): void {
    this.setInstancesEditorSettings({ gameEditorMode });
    this.workbench.previews.setGameEditorMode(gameEditorMode);
  }

  saveUiSettings(): void {
    if (!this.target.initialInstances.isAlive) return;
    getAssociatedEditorSettings(this.target).load({ ...this.getInstancesEditorSettings() });
  }

  // Panels and dialogs

  toggleEditorView(panel: SceneEditorPanelId): void {
    this.display?.toggleEditorView(panel);
  }

  ensureEditorVisible(panel: SceneEditorPanelId): void {
    if (!this.state.shownPanels.includes(panel)) this.toggleEditorView(panel);
  }

  openDialog<Name extends keyof SceneEditorDialogs>(name: Name, options: SceneEditorDialogs[Name]): void {
    this.store.update(({ dialogs }) => ({ dialogs: { ...dialogs, [name]: options } }));
  }

  closeDialog(name: keyof SceneEditorDialogs): void {
    this.store.update(({ dialogs: { [name]: _closed, ...dialogs } }) => ({ dialogs }));
  }

  isEditingObject(): boolean {
    return !!this.state.dialogs.objectEditor;
  }
}
