import type { Area3D, InstanceData, LayerData, ObjectData } from '@core/tables/savedFormat';
import { newUuid } from '@core/tables/uuid';
import { Box3, Vector3 } from 'three';
import { type AbstractDebuggerClient, type DebuggerMessage, moveChangedInstance } from '../debugger';
import type { RuntimeObject3D } from '../Extensions/3D/A_RuntimeObject3D';
import { type GamePage, makeColor, type RuntimeObject, type RuntimeScene, reportError } from '../engine';
import type { EditorCameraState3D, InGameEditorSettings } from '../options';
import type { ThreeGameRenderer } from '../three';
import { EditorCamera } from './EditorCamera';
import { EditorKeyboard, type KeyboardActions } from './EditorKeyboard';
import { EditorPointer, type PointerActions } from './EditorPointer';
import { lightVariantLayers, makeEditedLayers, makeEditedScene } from './editedScene';
import { Ground, SnappingGrid } from './grids';
import { describeStartValues, describeUpdate, getDefaultSize, isIn3D, readInstance } from './instanceData';
import { getCenter, Mover } from './Mover';
import type {
  EditedLocation,
  InstanceChanges,
  InstancesEditorSettings,
  RaycastAnswer,
  RaycastRequest,
  VisibleScreenArea,
} from './messages';
import { Overlay } from './Overlay';
import { findGround, findSeenObject, findSurface, getBox, getView3D, raycast } from './surfaces';
import { Toolbar } from './Toolbar';

/** The maximum picking distance. */
const reach = 1_000_000;
/** Debounced: the editor only needs the final camera position. */
const cameraReportMs = 200;

/** After a change: renderers take a frame or two to follow. */
const framesAfterChange = 4;

const fewObjects = 30;
/** Leaves room around a single small object. */
const smallestFirstView = new Vector3(500, 500, 0);

const noChanges: InstanceChanges = {
  updatedInstances: [],
  selectedInstances: [],
  removedInstances: [],
  addedInstances: [],
  isSendingBackSelectionForDefaultSize: false,
};

/** The types whose size is a property of the object. */
const sizeProperties: Record<string, object> = {
  'Scene3D::Cube3DObject': {},
  'Scene3D::Model3DObject': { keepAspectRatio: '0' },
};

const hasNoSize = { customSize: false, customDepth: false };

interface Edition {
  location: EditedLocation;
  /** The scene editor that shows it. */
  editorId: string;
  camera?: EditorCameraState3D | null;
}

/** Shows a paused scene in the iframe of a scene editor, and lets users arrange its 3D objects. */
export class InGameEditor implements KeyboardActions, PointerActions {
  private location: EditedLocation | null = null;
  /** What to do when the scene that is loading is shown. */
  private waiting: (() => void)[] | null = null;
  private readonly camera = new EditorCamera();
  private readonly overlay: Overlay;
  private readonly ground = new Ground();
  private readonly grid = new SnappingGrid();
  private readonly mover: Mover;
  private readonly keyboard: EditorKeyboard;
  private readonly pointer: EditorPointer;
  private readonly toolbar: Toolbar;
  /** As the project has them, by their id. */
  private readonly instances = new Map<string, InstanceData>();
  private selection: RuntimeObject[] = [];
  private selectedLayer = '';
  /** Whether the user has moved the camera. Until then, it follows the visible area. */
  private isViewChosen = false;
  private visibleArea: VisibleScreenArea | undefined;
  /** Follows the pointer until it is dropped or cancelled. */
  private dragged: RuntimeObject | null = null;
  private cameraReport: ReturnType<typeof setTimeout> | undefined;
  private lastFrame = performance.now();
  private isVisible = true;
  private framesToDraw = 0;

  constructor(
    private readonly page: GamePage,
    renderer: ThreeGameRenderer,
    private readonly client: AbstractDebuggerClient,
  ) {
    const { canvas, element } = page;
    this.overlay = new Overlay(renderer, this.camera.lens, canvas);
    this.mover = new Mover(
      this.overlay.handles,
      () => this.overlay.showSelection(this.selection),
      (objects) => this.reportMoved(objects),
    );
    this.overlay.add(this.mover.pivot);
    this.keyboard = new EditorKeyboard(this);
    this.pointer = new EditorPointer(this, canvas);
    this.toolbar = new Toolbar(
      element,
      (mode) => this.setMode(mode),
      () => this.keepSize(),
    );
    this.camera.onMoved = () => {
      this.isViewChosen = true;
      this.redraw();
      clearTimeout(this.cameraReport);
      const report = () => this.send('setCameraState', this.camera.getState());
      this.cameraReport = setTimeout(report, cameraReportMs);
    };
    page.onDrawn = () => this.draw();
    page.game.onPictureOutdated = () => this.redraw();
    for (const type of ['pointerdown', 'pointerup', 'keydown', 'click', 'resize'])
      window.addEventListener(type, () => this.redraw());
    this.overlay.handles.addEventListener('change', () => this.redraw());
    canvas.addEventListener('webglcontextlost', () => this.send('notifyGraphicsContextLost'));
  }

  /** Each message says which scene editor it is for. */
  send(command: string, payload: object = {}, messageId?: DebuggerMessage['messageId']): void {
    this.client.send({ command, editorId: this.client.editorId, messageId, payload });
  }
  private report(changes: Partial<InstanceChanges>, messageId?: DebuggerMessage['messageId']): void {
    const payload = { ...noChanges, selectedInstances: this.describeSelection(), ...changes };
    this.send('updateInstances', payload, messageId);
  }
  private follow(object: RuntimeObject, instance: InstanceData): void {
    this.instances.set(object.persistentUuid, instance);
    object.updateInitialValues(object.data, instance);
  }
  private reportMoved(objects: readonly RuntimeObject[]): void {
    for (const object of objects)
      this.follow(object, readInstance(object, this.instances.get(object.persistentUuid)));
    this.choose(this.selection);
    const describe = (object: RuntimeObject) =>
      describeUpdate(object, this.instances.get(object.persistentUuid));
    this.report({ updatedInstances: objects.map(describe) });
  }

  // --- What is shown

  private getScene(): RuntimeScene {
    return this.page.game.getSceneStack().getCurrentScene()!;
  }
  async open(edition: Edition): Promise<void> {
    this.location = null;
    const waiting: (() => void)[] = [];
    this.waiting = waiting;
    // Another scene may be asked for meanwhile.
    const isWanted = () => this.waiting === waiting;
    try {
      await this.load(edition, isWanted);
    } catch (error) {
      reportError('What should be edited could not be shown.', error);
    } finally {
      if (isWanted()) {
        this.waiting = null;
        if (this.location) for (const run of waiting) run();
      }
    }
  }
  /** There is no scene to edit, and none on its way. */
  hasFailed(): boolean {
    return !this.location && !this.waiting;
  }
  /** What the editor sends while a scene is loading is about that scene. */
  whenOpen(run: () => void): void {
    if (this.waiting) this.waiting.push(run);
    else run();
  }
  private async load({ location, camera, editorId }: Edition, isWanted: () => boolean): Promise<void> {
    const { client, page } = this;
    const { game } = page;
    const edited = makeEditedScene(game, location);
    if (!edited) {
      reportError('What should be edited no longer exists.');
      return;
    }
    await game.resources.loadScene(game.data, edited.scene);
    if (!isWanted()) return;
    this.dragged = null;
    const selected = client.editorId === editorId ? this.selection : [];
    client.editorId = editorId;
    game.getSceneStack().show(edited.scene);
    this.remember(edited.scene.instances ?? []);
    // Agents change the project also while the user drags something here.
    this.choose(this.findAgain(selected));
    this.selectedLayer = '';
    this.showInnerArea(edited.area);
    this.isViewChosen = !!camera;
    if (camera) this.camera.setState(camera);
    else this.showFirstView();
    this.location = location;
    this.redraw();
  }
  /** After the project was reloaded, perhaps for another scene editor. */
  reopen(wanted: Edition | null): void {
    const { location } = this;
    const { editorId = '' } = this.client;
    const edition = wanted ?? (location && { location, editorId });
    if (!edition) return;
    void this.open(edition.editorId === editorId ? { ...edition, camera: this.camera.getState() } : edition);
  }
  private getObjectsById(): ReadonlyMap<string, RuntimeObject> {
    const objects = this.getScene().getAllInstances();
    return new Map(objects.map((object) => [object.persistentUuid, object]));
  }
  /** The objects that now stand for the same instances. */
  private findAgain(objects: readonly RuntimeObject[]): RuntimeObject[] {
    const current = this.getObjectsById();
    return objects.flatMap(({ persistentUuid }) => current.get(persistentUuid) ?? []);
  }
  private remember(instances: readonly InstanceData[]): void {
    this.instances.clear();
    for (const instance of instances) this.instances.set(instance.persistentUuid ?? '', instance);
  }

  /** The scene stands still, so it is only drawn after something happened. */
  redraw(): void {
    const scene = this.page.game.getSceneStack().getCurrentScene();
    if (scene) {
      this.camera.applyTo(scene);
      const { target, distance } = this.camera;
      const { settings } = this.mover;
      this.grid.show(scene, settings, target);
      this.ground.show(scene, !settings.grid && !this.hasFloor(scene), target, distance);
    }
    if (this.page.isCovered) this.lastFrame = performance.now();
    this.framesToDraw = framesAfterChange;
    // The first view depends on the visible area, which the editor sends once the game has started.
    this.page.isCovered = !this.isVisible || !(this.isViewChosen || this.visibleArea);
  }
  /** Or a landscape: something larger than the screen. */
  private hasFloor(scene: RuntimeScene): boolean {
    const { game } = this.page;
    const [width, height] = [game.getOriginalWidth(), game.getOriginalHeight()];
    return scene
      .getAllInstances()
      .some((object) => isIn3D(object) && object.getWidth() >= width && object.getHeight() >= height);
  }
  /** Objects only move into place when they are drawn, which may not have happened yet. */
  private placeObjects(): void {
    if (this.framesToDraw > 0) this.page.draw();
  }
  private draw(): void {
    const now = performance.now();
    const seconds = Math.min(0.25, (now - this.lastFrame) / 1000);
    this.lastFrame = now;
    this.overlay.draw();
    if (--this.framesToDraw <= 0) this.page.isCovered = true;
    this.keyboard.update(seconds);
  }

  showLayers(layers: readonly LayerData[], areEffectsHidden: boolean): void {
    const lit = this.location?.eventsBasedObjectType ? lightVariantLayers(layers) : layers;
    this.getScene().updateLayers(makeEditedLayers(lit, areEffectsHidden));
  }
  showBackground([red = 0, green = 0, blue = 0]: readonly number[]): void {
    this.getScene().backgroundColor = makeColor(red, green, blue);
  }
  setWorldScale(renderer3DWorldScale = 1): void {
    const scene = this.getScene();
    scene.data = { ...scene.data, renderer3DWorldScale };
  }
  showInnerArea(area: Area3D | null): void {
    this.overlay.showArea(
      area &&
        new Box3(new Vector3(area.minX, area.minY, area.minZ), new Vector3(area.maxX, area.maxY, area.maxZ)),
    );
  }
  setSettings(settings: InstancesEditorSettings): void {
    this.mover.settings = settings;
  }
  setTheme({ theme, shortcuts }: InGameEditorSettings): void {
    this.toolbar.setTheme(theme);
    this.keyboard.shortcuts = shortcuts;
  }
  setVisible(isVisible: boolean): void {
    this.isVisible = isVisible;
  }
  setVisibleArea(area: VisibleScreenArea): void {
    this.visibleArea = area;
    this.toolbar.place(area);
    if (this.location && !this.isViewChosen) this.showFirstView();
  }
  setMode(mode: 'translate' | 'rotate' | 'scale'): void {
    this.mover.setMode(mode);
    this.toolbar.show(mode);
    this.choose(this.selection);
  }

  // --- The camera

  turnCamera(x: number, y: number): void {
    this.camera.turn(x, y);
  }
  panCamera(x: number, y: number): void {
    this.camera.pan(x, y);
  }
  fly(right: number, up: number, forward: number): void {
    this.camera.fly(right, up, forward);
  }
  zoomBy(factor: number): void {
    this.camera.zoomBy(factor);
  }
  setZoom(zoom: number): void {
    this.camera.setZoom(zoom, this.page.game.getResolutionHeight());
  }
  /** Focuses on everything that the game's camera shows at the start. */
  zoomToInitialPosition(): void {
    const { game } = this.page;
    const corner = new Vector3(game.getOriginalWidth(), game.getOriginalHeight(), 0);
    this.frame(new Box3(new Vector3(), corner));
  }
  /** Where most 3D objects are: a huge ground or a distant mountain would make them tiny. */
  private showFirstView(): void {
    const objects = this.getScene().getAllInstances().filter(isIn3D);
    const getSide = (read: (object: RuntimeObject3D) => number, part: number) =>
      objects.map(read).sort((a, b) => a - b)[Math.round((objects.length - 1) * part)] ?? 0;
    if (objects.length === 0) this.zoomToInitialPosition();
    else {
      // A few objects are all shown, except for a backdrop.
      const areMany = objects.length > fewObjects;
      const margin = areMany ? 0.2 : 0.1;
      const min = [
        getSide((each) => each.getLeft(), margin),
        getSide((each) => each.getTop(), margin),
        getSide((each) => each.getZ(), margin),
      ];
      const max = [
        getSide((each) => each.getRight(), 1 - margin),
        getSide((each) => each.getBottom(), 1 - margin),
        getSide((each) => each.getZ() + each.getDepth(), 1 - margin),
      ];
      this.camera.setState({ ...this.camera.getState(), rotationAngle: 30, elevationAngle: 40 });
      const box = new Box3(new Vector3(...min), new Vector3(...max));
      this.frame(box.union(new Box3().setFromCenterAndSize(box.getCenter(new Vector3()), smallestFirstView)));
      this.camera.zoomBy(areMany ? 2 : 1);
    }
    this.isViewChosen = false;
  }
  zoomToFit(objects: readonly RuntimeObject[]): void {
    if (objects.length > 0) this.frame(getBox(objects));
    else this.zoomToInitialPosition();
  }
  zoomToFitContent(): void {
    this.zoomToFit(this.getScene().getAllInstances());
  }
  focusOnSelection(): void {
    if (this.selection.length > 0) this.zoomToFit(this.selection);
  }
  centerOnLastSelected(): void {
    const last = this.selection.at(-1);
    if (last) this.camera.lookAt(getBox([last]).getCenter(new Vector3()));
  }
  orbitAroundSelection(): void {
    if (this.selection.length > 0) this.camera.orbitAround(getBox(this.selection).getCenter(new Vector3()));
  }
  private frame(box: Box3): void {
    const { game } = this.page;
    this.camera.frame(box, this.visibleArea, game.getResolutionWidth() / game.getResolutionHeight());
  }

  // --- The selection

  private choose(objects: readonly RuntimeObject[]): void {
    this.selection = [...objects];
    this.overlay.showSelection(this.selection);
    this.mover.take(this.getUnlockedSelection());
    const [only] = objects.length === 1 ? objects : [];
    const size = only && only.type in sizeProperties ? readInstance(only) : null;
    this.toolbar.offerToKeepSize(!!(size?.customSize || size?.customDepth));
  }
  private getUnlockedSelection(): RuntimeObject[] {
    return this.selection.filter(({ persistentUuid }) => !this.instances.get(persistentUuid)?.locked);
  }
  /** Makes the size of the selected instance that of its object. */
  private keepSize(): void {
    const [object] = this.selection;
    if (!object) return;
    const { depth, ...instance } = describeUpdate(object);
    const size = { width: instance.width, height: instance.height, depth: depth ?? instance.defaultDepth };
    const texts = Object.fromEntries(Object.entries(size).map(([name, length]) => [name, String(length)]));
    this.send('updateObjectProperties', {
      objectName: object.name,
      properties: { ...texts, ...sizeProperties[object.type] },
    });
    const known = this.instances.get(object.persistentUuid);
    this.follow(object, { ...readInstance(object, known), ...hasNoSize });
    this.report({ updatedInstances: [{ ...instance, ...hasNoSize }] });
  }
  private describeSelection(): InstanceChanges['selectedInstances'] {
    return this.selection.map((object) => ({
      persistentUuid: object.persistentUuid,
      ...getDefaultSize(object),
    }));
  }
  /** Chosen in the editor, which has yet to learn how large its instances are. */
  selectInstances(uuids: readonly string[], messageId?: DebuggerMessage['messageId']): void {
    const objects = this.getObjectsById();
    this.choose(uuids.flatMap((uuid) => objects.get(uuid) ?? []));
    this.report({ isSendingBackSelectionForDefaultSize: true }, messageId);
  }
  selectLayer(name: string): void {
    this.selectedLayer = name;
  }
  private isShown({ layer }: RuntimeObject): boolean {
    return this.getScene().getLayer(layer).isVisible();
  }
  private getSelectable(): RuntimeObject[] {
    const scene = this.getScene();
    return scene
      .getAllInstances()
      .filter(
        (object) =>
          this.isShown(object) &&
          !scene.getLayer(object.layer).data.locked &&
          !this.instances.get(object.persistentUuid)?.sealed,
      );
  }
  private pick(x: number, y: number): RuntimeObject | null {
    const { from, to } = this.getRay(x, y);
    return findSeenObject(this.getSelectable(), from, to);
  }
  /** From -1 to 1, with Y going up. */
  private getScreenPoint(x: number, y: number): { x: number; y: number } {
    const { clientWidth, clientHeight } = this.page.canvas;
    return { x: (x / clientWidth) * 2 - 1, y: 1 - (y / clientHeight) * 2 };
  }
  private getRay(x: number, y: number): { from: Vector3; to: Vector3 } {
    const onScreen = this.getScreenPoint(x, y);
    const from = this.camera.getEye();
    const through = new Vector3(onScreen.x, onScreen.y, 0.5).unproject(this.camera.lens);
    through.y *= -1;
    return { from, to: through.sub(from).setLength(reach).add(from) };
  }
  select(x: number, y: number, isAdding: boolean): void {
    this.placeObjects();
    const object = this.pick(x, y);
    if (!isAdding) this.choose(object ? [object] : []);
    else if (object && this.selection.includes(object))
      this.choose(this.selection.filter((selected) => selected !== object));
    else if (object) this.choose([...this.selection, object]);
    this.report({});
  }
  /** Takes the objects whose center is in the area: 2D ones only without any that could be moved here. */
  selectInArea(area: DOMRect, isAdding: boolean): void {
    const { clientWidth, clientHeight } = this.page.canvas;
    const inside = this.getSelectable().filter((object) => {
      const point = getCenter(object).project(this.camera.lens);
      const [x, y] = [((point.x + 1) / 2) * clientWidth, ((1 - point.y) / 2) * clientHeight];
      return point.z < 1 && x >= area.left && x <= area.right && y >= area.top && y <= area.bottom;
    });
    const in3D = inside.filter(isIn3D);
    const chosen = in3D.length > 0 ? in3D : inside;
    this.choose([...new Set([...(isAdding ? this.selection : []), ...chosen])]);
    this.report({});
  }
  editObjectAt(x: number, y: number): void {
    const object = this.pick(x, y);
    if (object) this.report({ objectNameToEdit: object.name });
  }
  escape(): void {
    if (this.mover.cancel() || this.pointer.cancel()) return;
    this.choose([]);
    this.report({});
  }
  /** Where a pointer is on the scene: on an object, also a sealed one, or on the ground. */
  private findPlace(x: number, y: number): Vector3 | null {
    const others = this.getScene()
      .getAllInstances()
      .filter((object) => object !== this.dragged && this.isShown(object));
    const { from, to } = this.getRay(x, y);
    return findSurface(others, from, to)?.point ?? findGround(from, to);
  }
  openContextMenu(x: number, y: number): void {
    const object = this.pick(x, y);
    if (object && !this.selection.includes(object)) this.select(x, y, false);
    const place = this.findPlace(x, y)?.toArray();
    this.send('openContextMenu', { cursorX: x, cursorY: y, cursorScenePosition: place });
  }
  paste(): void {
    const { position } = this.pointer;
    this.send('paste', { cursorScenePosition: position && this.findPlace(...position)?.toArray() });
  }
  getSelectionBox(): { [side: string]: number } {
    this.placeObjects();
    const { min, max } = getBox(this.selection);
    return { minX: min.x, minY: min.y, minZ: min.z, maxX: max.x, maxY: max.y, maxZ: max.z };
  }
  isHandleHeld(): boolean {
    return this.overlay.handles.axis !== null;
  }
  isHandleDragged(): boolean {
    return this.overlay.handles.dragging;
  }
  isOnMovable(x: number, y: number): boolean {
    if (!this.mover.canSlide()) return false;
    this.placeObjects();
    const object = this.pick(x, y);
    return !!object && isIn3D(object) && this.getUnlockedSelection().includes(object);
  }
  startMoving(x: number, y: number): void {
    this.mover.startSliding(this.getScreenPoint(x, y));
  }
  leaveGrid(isFree: boolean): void {
    this.mover.isFree = isFree;
  }

  // --- Adding, updating and removing instances

  addInstances(instances: readonly InstanceData[]): void {
    for (const instance of instances) this.instances.set(instance.persistentUuid ?? '', instance);
    this.getScene().createInstances(instances);
  }
  /** Only those that differ are made anew. */
  replaceInstances(instances: readonly InstanceData[]): void {
    this.mover.cancel();
    const selected = this.selection.map(({ persistentUuid }) => persistentUuid);
    const objects = this.getObjectsById();
    const isKept = (instance: InstanceData) => {
      const uuid = instance.persistentUuid ?? '';
      return objects.has(uuid) && JSON.stringify(instance) === JSON.stringify(this.instances.get(uuid));
    };
    const kept = new Set(instances.filter(isKept).map(({ persistentUuid }) => persistentUuid));
    for (const object of this.getScene().getAllInstances())
      if (!kept.has(object.persistentUuid) && object !== this.dragged) object.deleteFromScene();
    this.remember(instances);
    this.getScene().createInstances(instances.filter(({ persistentUuid }) => !kept.has(persistentUuid)));
    this.selectInstances(selected);
  }
  updateInstances(instances: readonly InstanceData[]): void {
    const changed = new Set(instances.map(({ persistentUuid }) => persistentUuid));
    if (this.selection.some(({ persistentUuid }) => changed.has(persistentUuid))) this.mover.cancel();
    const objects = this.getObjectsById();
    for (const instance of instances) {
      const object = objects.get(instance.persistentUuid ?? '');
      if (!object) continue;
      const old = this.instances.get(object.persistentUuid);
      this.instances.set(object.persistentUuid, instance);
      if (describeStartValues(old) === describeStartValues(instance)) {
        moveChangedInstance(object, readInstance(object, old), instance);
        this.follow(object, instance);
      } else {
        object.deleteFromScene();
        this.getScene().createInstances([instance]);
      }
    }
    this.choose(this.findAgain(this.selection));
  }
  updateObjects(objects: readonly ObjectData[]): void {
    const scene = this.getScene();
    for (const object of objects) {
      scene.registerObject(object);
      for (const instance of scene.getObjects(object.name)) {
        instance.updateFrom(object);
        instance.followReload();
      }
    }
    this.choose(this.selection);
  }
  /** Returns what it removed: locked instances stay. */
  removeSelection(): RuntimeObject[] {
    const removed = this.getUnlockedSelection();
    for (const object of removed) object.deleteFromScene();
    this.choose([]);
    return removed;
  }
  deleteSelection(): void {
    if (this.selection.length === 0) return;
    this.report({
      removedInstances: this.removeSelection().map(({ persistentUuid }) => ({ persistentUuid })),
    });
  }

  /** An object of the list is dragged over the frame, or dropped on it. */
  dragNewInstance(name: string, x: number, y: number, isDropped: boolean, isFree: boolean): void {
    const scene = this.getScene();
    if (this.dragged?.name !== name) this.cancelDrag();
    this.dragged ??= scene.createObject(name, { layer: this.selectedLayer });
    const { dragged } = this;
    if (!dragged) return;
    const place = this.findPlace(x, y);
    if (place) this.mover.put(dragged, place, isFree);
    if (!isDropped) return;
    this.dragged = null;
    // A 2D object is for the other editor.
    if (!place || !getView3D(dragged)) {
      dragged.deleteFromScene();
      return;
    }
    dragged.persistentUuid = newUuid();
    const instance = readInstance(dragged);
    this.instances.set(dragged.persistentUuid, instance);
    this.choose([dragged]);
    this.report({ addedInstances: [instance] });
  }
  cancelDrag(): void {
    this.dragged?.deleteFromScene();
    this.dragged = null;
  }

  /** Raycasts below points of the scene, for tools that put things on the ground. */
  findSurfaces(request: RaycastRequest): RaycastAnswer {
    const { location } = this;
    if (location) this.placeObjects();
    return { editedLocation: location, hits: location ? raycast(this.getScene(), request) : [] };
  }
}
