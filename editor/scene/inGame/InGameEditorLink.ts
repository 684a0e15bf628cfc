import type { InitialInstance } from '@core/library';
import { Rectangle } from '@editor/geometry/Rectangle';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import type { InGameEdition, InGameEditionTarget } from '@editor/preview/inGameEdition/InGameEdition';
import { sendViewCommand } from '@editor/preview/inGameEdition/visibleScreenArea';
import {
  embeddedGameFrameDebuggerId,
  type PreviewDebuggerMessage,
  type PreviewDebuggerServer,
} from '@editor/preview/PreviewDebuggerServer';
import type { EditorCameraState3D } from '@editor/preview/PreviewLauncher';
import { type EditPlace, getEditSubject } from '@editor/project/edits/EditTarget';
import { isDrafted, type ProjectEdit, subscribeToEdits } from '@editor/project/edits/edit';
import type { StepCompanion } from '@editor/project/edits/History';
import { getBackgroundColor } from '@editor/project/sceneSettings';
import { roundToDecimals } from '@foundation/numbers';
import { SafeExtractor } from '@foundation/SafeExtractor';
import type { InGameEditorHandle, SceneEditor, ScenePosition3D, ViewCommand } from '../model/SceneEditor';
import { findObject } from '../model/SceneTarget';
import {
  copySelection,
  cutSelection,
  duplicateSelection,
  getUnlockedSelection,
  paste,
} from '../operations/editSelection';
import { axes } from '../operations/variantArea';
import {
  zoomIn,
  zoomOut,
  zoomToFitContent,
  zoomToFitSelection,
  zoomToInitialPosition,
} from '../operations/view';
import { readNumber, receiveInstanceChanges, receiveObjectPropertiesChanges } from './receiveChanges';

/** A game can send these only shortly after the user has pressed a key or clicked. */
const commandsOfUser = ['copy', 'cut', 'paste', 'openContextMenu'];

function readCursorScenePosition(payload: unknown): ScenePosition3D | null {
  const position = SafeExtractor.extractArrayProperty(payload, 'cursorScenePosition');
  return position?.length === 3 && position.every(Number.isFinite) ? (position as ScenePosition3D) : null;
}

function readCamera(payload: unknown): EditorCameraState3D {
  const read = (key: string) => readNumber(payload, key) ?? 0;
  return {
    cameraMode: SafeExtractor.extractStringProperty(payload, 'cameraMode') ?? '',
    positionX: read('positionX'),
    positionY: read('positionY'),
    positionZ: read('positionZ'),
    rotationAngle: read('rotationAngle'),
    elevationAngle: read('elevationAngle'),
    distance: read('distance'),
  };
}

function getEditionTarget({ editorId, target }: SceneEditor): InGameEditionTarget {
  const { eventsFunctionsExtension: extension, eventsBasedObject: object } = target;
  return {
    editorId,
    sceneName: target.layout?.getName() ?? null,
    externalLayoutName: target.externalLayout?.getName() ?? null,
    eventsBasedObjectType: extension && object ? `${extension.getName()}::${object.getName()}` : null,
    eventsBasedObjectVariantName: target.eventsBasedObjectVariant?.getName() ?? null,
  };
}

/**
 * Keeps the in-game editor and the scene editor that shows it in step. The project stays with the scene editor. What
 * changes while there is no link reaches the game with the reload that is then pending.
 */
export class InGameEditorLink implements InGameEditorHandle {
  #contextMenuPosition: ScenePosition3D | null = null;
  /** The instances that the game has. */
  #known = new Set<InitialInstance>();
  /** Changes that come from the game aren't sent back. */
  #isReceiving = false;
  #isSwitchQueued = false;
  /** What open dialogs have changed. */
  readonly #drafts = new WeakSet<object>();
  /** What the effects of layers and objects used when the game was last opened. */
  #effectResources = new Set<string>();
  #sentSelections = 0;
  /** The `messageId` of the last selection that was sent, until the game confirms it. */
  #selectionOnItsWay: string | null = null;
  /** An object got the size of an instance. The game reports next that the instance has none of its own any more. */
  #objectChange: StepCompanion | undefined;

  constructor(
    private readonly editor: SceneEditor,
    private readonly edition: InGameEdition,
    private readonly server: PreviewDebuggerServer,
  ) {}

  /** Returns the function that ends the link. */
  connect(): () => void {
    const { editor } = this;
    let sent = this.#getSettings();
    const sendChangedSettings = () => {
      const settings = this.#getSettings();
      if (
        settings.instancesEditorSettings !== sent.instancesEditorSettings ||
        settings.layerName !== sent.layerName
      )
        this.#sendSettings();
      sent = settings;
    };
    const stops = [
      this.server.registerCallbacks({
        onHandleParsedMessage: ({ id, parsedMessage }) => {
          if (id === embeddedGameFrameDebuggerId && this.#isAlive) this.#receive(parsedMessage);
        },
      }),
      subscribeToEdits((edit) => {
        if (!this.#isAlive) return;
        // The chosen layer may have a new name.
        sendChangedSettings();
        this.#sendEdit(edit);
      }),
      editor.instancesSelection.changed.subscribe(() => this.#isReceiving || this.#sendSelection()),
      editor.store.subscribe(sendChangedSettings),
    ];
    editor.inGameEditor = this;
    this.switchEdition({ reasons: ['switched-editor'] });
    return () => {
      editor.inGameEditor = null;
      for (const stop of stops) stop();
    };
  }

  get #isAlive(): boolean {
    return this.editor.inGameEditor === this && this.editor.target.initialInstances.isAlive;
  }

  /** Waits for the end of the running operation, which may ask several times, or delete the target. */
  switchEdition(request: Partial<HotReloadRequest>): void {
    this.edition.notifyChanges(request);
    if (this.#isSwitchQueued) return;
    this.#isSwitchQueued = true;
    queueMicrotask(() => {
      this.#isSwitchQueued = false;
      if (!this.#isAlive) return;
      this.#known = new Set(this.editor.target.initialInstances.instances);
      this.#effectResources = this.#findEffectResources();
      this.edition.switchTo(getEditionTarget(this.editor));
    });
  }

  removeSelection(): void {
    for (const instance of getUnlockedSelection(this.editor)) this.#known.delete(instance);
    this.#send('deleteSelection', {});
  }

  runViewCommand({ name, ...payload }: ViewCommand): void {
    if (name === 'setZoom' || name === 'zoomBy') this.#send(name, payload);
    else sendViewCommand(this.edition, name);
  }

  async getSelectionAABB(): Promise<Rectangle> {
    const { payload } = await this.server.sendMessageWithResponse({ command: 'getSelectionAABB' });
    const sides = ['minX', 'minY', 'maxX', 'maxY', 'minZ', 'maxZ'];
    return new Rectangle(...sides.map((side) => roundToDecimals(readNumber(payload, side) ?? 0, 2)));
  }

  getLastContextMenuScenePosition(): ScenePosition3D | null {
    return this.#contextMenuPosition;
  }

  // To the game

  #send(command: string, payload: object): void {
    this.edition.send({ command, payload });
  }

  #sendSelection(): void {
    const selected = this.editor.instancesSelection.getSelectedInstances();
    const messageId = `selection ${++this.#sentSelections}`;
    this.#selectionOnItsWay = messageId;
    const payload = { instanceUuids: selected.map(({ persistentUuid }) => persistentUuid) };
    this.edition.send({ command: 'setSelectedInstances', messageId, payload });
  }

  #getSettings() {
    const { instancesEditorSettings } = this.editor.state;
    return { instancesEditorSettings, layerName: this.editor.getChosenLayerName() };
  }

  #sendSettings(): void {
    const { instancesEditorSettings, layerName } = this.#getSettings();
    this.#send('setInstancesEditorSettings', { instancesEditorSettings });
    this.#send('setSelectedLayer', { layerName });
  }

  #sendEdit(edit: ProjectEdit): void {
    const { target, isDraft, refactors } = edit;
    const scene = this.editor.target;
    if (target.kind === 'instances' && target.instances === scene.initialInstances) {
      this.#sendInstances(edit);
      return;
    }
    const wasDraft = this.#endDraft(target);
    // A reload, such as for a new resource, may have brought the game what was canceled.
    if (isDraft && wasDraft) this.switchEdition({ shouldReload: true, reasons: ['canceled-changes'] });
    if (isDraft) return;
    const needsReload =
      refactors ||
      ('isNewTypeUsed' in target && target.isNewTypeUsed) ||
      ('hasResourceChanged' in target && target.hasResourceChanged) ||
      ((target.kind === 'instances' || target.kind === 'layers') &&
        this.#isInOtherCustomObject(target.place));
    const object = target.kind === 'objects' && target.object?.isAlive ? target.object : null;

    if (needsReload || target.kind === 'resources' || target.kind === 'extensions') this.switchEdition({});
    else if ((object || target.kind === 'layers') && this.#lacksEffectResource())
      this.switchEdition({
        shouldReload: true,
        shouldReloadResources: true,
        reasons: ['new-resource-in-effect'],
      });
    else if (object && findObject(scene, object.getName()) === object)
      this.#send('hotReloadObjects', { updatedObjects: [object.saveForGame()] });
    else if (target.kind === 'layers') this.#sendLayers();
    else if (target.kind === 'properties' && target.place === scene) this.#sendProperties();
    else if (target.kind === 'objects' || target.kind === 'properties') this.switchEdition({});
  }

  /** What is shown may have instances of that object. */
  #isInOtherCustomObject({ eventsBasedObject, eventsBasedObjectVariant }: EditPlace): boolean {
    return !!eventsBasedObject && eventsBasedObjectVariant !== this.editor.target.eventsBasedObjectVariant;
  }

  /** Returns whether a dialog had changed it that is closed by now. */
  #endDraft(target: ProjectEdit['target']): boolean {
    const subject = getEditSubject(target);
    if (!subject) return false;
    if (!isDrafted(subject)) return this.#drafts.delete(subject);
    this.#drafts.add(subject);
    return false;
  }

  #findEffectResources(): Set<string> {
    const { layersContainer, objectsContainer, globalObjectsContainer, project } = this.editor.target;
    const objects = [...objectsContainer.objects, ...(globalObjectsContainer?.objects ?? [])];
    const effects = [...layersContainer.layers, ...objects].flatMap((owner) => owner.getEffects().save());
    const texts = effects.flatMap(({ stringParameters = {} }) => Object.values(stringParameters));
    return new Set(texts.filter((text) => project.getResourcesManager().hasResource(text)));
  }

  /** Games only have the files that they used when they were exported. */
  #lacksEffectResource(): boolean {
    return [...this.#findEffectResources()].some((name) => !this.#effectResources.has(name));
  }

  #sendLayers(): void {
    const { layersContainer, project } = this.editor.target;
    this.#send('hotReloadLayers', {
      layers: layersContainer.save(),
      areEffectsHidden: project.areEffectsHiddenInEditor(),
    });
  }

  /** Sends the properties for the side panel that the game shows. */
  #sendProperties(): void {
    const { layout, eventsBasedObjectVariant: variant } = this.editor.target;
    if (layout) {
      this.#send('setBackgroundColor', {
        backgroundColor: getBackgroundColor(layout).split(';').map(Number),
      });
      this.#send('setRenderer3DWorldScale', { renderer3DWorldScale: [layout.getRenderer3DWorldScale()] });
    } else if (variant) {
      const bounds = axes.flatMap((axis) => [
        [`areaMin${axis}`, variant[`getAreaMin${axis}`]()],
        [`areaMax${axis}`, variant[`getAreaMax${axis}`]()],
      ]);
      this.#send('updateInnerArea', Object.fromEntries(bounds));
    }
  }

  #sendInstances({ changed, origin }: ProjectEdit): void {
    const container = this.editor.target.initialInstances;
    const known = this.#known;
    this.#known = new Set(container.instances);
    // A queued reload brings them along, and perhaps their object too.
    if (this.#isReceiving || this.#isSwitchQueued) return;
    const added = container.instances.filter((instance) => !known.has(instance));
    const isAnyRemoved = known.size + added.length !== container.instances.length;
    if (!changed || isAnyRemoved || origin === 'undo' || origin === 'redo') {
      this.#send('hotReloadAllInstances', { instances: container.save() });
      return;
    }
    const updated = container.instances.filter((instance) => known.has(instance) && changed.has(instance));
    const save = (instances: InitialInstance[]) => instances.map((instance) => instance.save());
    if (added.length > 0) this.#send('addInstances', { instances: save(added), moveUnderCursor: false });
    if (updated.length > 0) this.#send('updateInstances', { instances: save(updated) });
  }

  // From the game

  #receive(message: PreviewDebuggerMessage): void {
    const { editor } = this;
    const { command, payload, messageId } = message;
    // It opens a scene, and may have no selection. Answers to checks would lead to the next check.
    if (command === 'status' && messageId === undefined) {
      this.#sendSettings();
      this.#sendSelection();
      if (editor.target.project.areEffectsHiddenInEditor()) this.#sendLayers();
    }
    if (SafeExtractor.extractStringProperty(message, 'editorId') !== editor.editorId) return;
    // The clipboard is the whole system's, and while a menu is open, nothing else can be clicked.
    if (commandsOfUser.includes(command) && navigator.userActivation?.isActive === false) return;
    const commands: Record<string, () => void> = {
      updateInstances: () => this.#receiveInstances(message),
      updateObjectProperties: () => {
        this.#objectChange = receiveObjectPropertiesChanges(editor, payload);
      },
      setCameraState: () => this.edition.setCameraState(editor.editorId, readCamera(payload)),
      openContextMenu: () => this.#openContextMenu(payload),
      undo: editor.undo,
      redo: editor.redo,
      copy: () => copySelection(editor),
      cut: () => cutSelection(editor),
      duplicate: () => duplicateSelection(editor),
      zoomIn: () => zoomIn(editor),
      zoomOut: () => zoomOut(editor),
      zoomToFitSelection: () => zoomToFitSelection(editor),
      zoomToInitialPosition: () => zoomToInitialPosition(editor),
      zoomToFitContent: () => zoomToFitContent(editor),
      paste: () => paste(editor, { embeddedGameCursorScenePosition: readCursorScenePosition(payload) }),
    };
    if (Object.hasOwn(commands, command)) commands[command]?.();
  }

  #receiveInstances({ payload, messageId }: PreviewDebuggerMessage): void {
    const companions = this.#objectChange && [this.#objectChange];
    this.#objectChange = undefined;
    this.#isReceiving = true;
    try {
      receiveInstanceChanges(this.editor, payload, companions);
    } finally {
      this.#isReceiving = false;
    }
    if (SafeExtractor.extractBooleanProperty(payload, 'isSendingBackSelectionForDefaultSize')) {
      if (messageId === this.#selectionOnItsWay) this.#selectionOnItsWay = null;
    }
    // The user's click crossed an older selection, which is about to replace it in the game.
    else if (this.#selectionOnItsWay) this.#sendSelection();
  }

  #openContextMenu(payload: unknown): void {
    const frame = this.edition.element?.getBoundingClientRect();
    this.#contextMenuPosition = readCursorScenePosition(payload);
    this.editor.contextMenuRequested.emit({
      x: (frame?.left ?? 0) + (readNumber(payload, 'cursorX') ?? 0),
      y: (frame?.top ?? 0) + (readNumber(payload, 'cursorY') ?? 0),
      isOnBackground: false,
    });
  }
}
