/** The script that makes a game an editor of its own scenes. Only the iframe of the scene editor has it. */
import type { Area3D, InstanceData, LayerData, ObjectData } from '@core/tables/savedFormat';
import { type DebuggerMessage, getDebuggerClient, registerDebuggerCommands } from '../debugger';
import { addGameCompanion, setFailureListener, waitForLibraries } from '../engine';
import type { InGameEditorSettings } from '../options';
import { ThreeGameRenderer } from '../three';
import { makeEditedInstances } from './editedScene';
import { makeFailureReporter } from './extensionErrors';
import { InGameEditor } from './InGameEditor';
import type { EditedLocation, InstancesEditorSettings, RaycastRequest, VisibleScreenArea } from './messages';

let editor: InGameEditor | null = null;

addGameCompanion((page) => {
  const { game } = page;
  const client = getDebuggerClient();
  if (!game.options.isInGameEdition || !client) return;
  // Nothing plays: what users arrange stays where they put it.
  game.pause(true);
  client.updateScenes = (_game, _old, _logs, options) => {
    editor?.reopen(
      options.editorId
        ? { location: readLocation(options), editorId: options.editorId, camera: options.editorCameraState3D }
        : null,
    );
  };
  page.open = async () => {
    if (!(game.renderer instanceof ThreeGameRenderer)) {
      // The parent page explains why nothing is shown.
      client.sendStatus();
      return;
    }
    editor = new InGameEditor(page, game.renderer, client);
    setFailureListener(makeFailureReporter((error) => editor?.send('inGameEditor.extensionError', error)));
    const { options } = game;
    // The files can take minutes. The scene editor knows by this that the game is alive, but shows no scene yet.
    client.editorId = '';
    client.sendStatus();
    // Not awaited: users may go to another scene meanwhile, which has its files sooner.
    void editor.open({
      location: readLocation(options),
      editorId: options.editorId ?? '',
      camera: options.editorCameraState3D,
    });
    // The page says then whether one is missing.
    await waitForLibraries();
  };
});

const readLocation = (from: Partial<EditedLocation>): EditedLocation => ({
  sceneName: from.sceneName ?? null,
  externalLayoutName: from.externalLayoutName ?? null,
  eventsBasedObjectType: from.eventsBasedObjectType ?? null,
  eventsBasedObjectVariantName: from.eventsBasedObjectVariantName ?? null,
});

/** The payload fields of scene editor commands; each uses some. */
interface Payload extends Record<`area${'Min' | 'Max'}${'X' | 'Y' | 'Z'}`, number> {
  instances: InstanceData[];
  updatedObjects: ObjectData[];
  instanceUuids: string[];
  layerName: string;
  layers: LayerData[];
  areEffectsHidden: boolean;
  backgroundColor: number[];
  renderer3DWorldScale: number[];
  instancesEditorSettings: InstancesEditorSettings;
  inGameEditorSettings: InGameEditorSettings;
  visibleScreenArea?: VisibleScreenArea;
  zoom: number;
  zoomFactor: number;
}
const readArea = (payload: Payload): Area3D => ({
  minX: payload.areaMinX,
  minY: payload.areaMinY,
  minZ: payload.areaMinZ,
  maxX: payload.areaMaxX,
  maxY: payload.areaMaxY,
  maxZ: payload.areaMaxZ,
});

type Command = (editor: InGameEditor, payload: Payload, message: DebuggerMessage) => void;
/** Views are shown in the part of the frame that the message says is free. */
const view =
  (show: (editor: InGameEditor) => void): Command =>
  (editor, { visibleScreenArea }) => {
    if (visibleScreenArea) editor.setVisibleArea(visibleScreenArea);
    show(editor);
  };

const commands: Record<string, Command> = {
  switchForInGameEdition: (editor, _, message) =>
    void editor.open({
      location: readLocation(message),
      editorId: message.editorId ?? '',
      camera: message.editorCamera3D ?? message.cameraState3D,
    }),
  setInGameEditorSettings: (editor, payload) => editor.setTheme(payload.inGameEditorSettings),
  setInstancesEditorSettings: (editor, payload) => editor.setSettings(payload.instancesEditorSettings),
  setVisibleScreenArea: view(() => {}),
  zoomToInitialPosition: view((editor) => editor.zoomToInitialPosition()),
  zoomToFitContent: view((editor) => editor.zoomToFitContent()),
  zoomToFitSelection: view((editor) => editor.focusOnSelection()),
  centerViewOnLastSelectedInstance: view((editor) => editor.centerOnLastSelected()),
  setZoom: (editor, { zoom }) => editor.setZoom(zoom),
  zoomBy: (editor, { zoomFactor }) => editor.zoomBy(zoomFactor),

  addInstances: (editor, { instances }) => editor.addInstances(makeEditedInstances(instances)),
  updateInstances: (editor, { instances }) => editor.updateInstances(makeEditedInstances(instances)),
  hotReloadAllInstances: (editor, { instances }) => editor.replaceInstances(makeEditedInstances(instances)),
  hotReloadObjects: (editor, { updatedObjects }) => editor.updateObjects(updatedObjects),
  hotReloadLayers: (editor, { layers, areEffectsHidden }) => editor.showLayers(layers, areEffectsHidden),
  setBackgroundColor: (editor, { backgroundColor }) => editor.showBackground(backgroundColor),
  setRenderer3DWorldScale: (editor, { renderer3DWorldScale: [scale] }) => editor.setWorldScale(scale),
  updateInnerArea: (editor, payload) => editor.showInnerArea(readArea(payload)),

  setSelectedInstances: (editor, { instanceUuids }, { messageId }) =>
    editor.selectInstances(instanceUuids, messageId),
  setSelectedLayer: (editor, { layerName }) => editor.selectLayer(layerName),
  deleteSelection: (editor) => editor.removeSelection(),

  setVisibleStatus: (editor, _, { visible = true }) => editor.setVisible(visible),

  dragNewInstance: (editor, _, { name = '', x = 0, y = 0, dropped = false, isAltPressed = false }) =>
    editor.dragNewInstance(name, x, y, dropped, isAltPressed),
  cancelDragNewInstance: (editor) => editor.cancelDrag(),
};

/** Not about the scene that is loading: another one can take its place, and they aren't sent again for it. */
const frameCommands = [
  'switchForInGameEdition',
  'setInGameEditorSettings',
  'setVisibleScreenArea',
  'setVisibleStatus',
];

registerDebuggerCommands(
  Object.fromEntries(
    Object.entries(commands).map(([name, run]) => [
      name,
      (_, message) => {
        const runNow = () => {
          if (!editor) return;
          run(editor, (message.payload ?? {}) as Payload, message);
          editor.redraw();
        };
        if (frameCommands.includes(name)) runNow();
        else editor?.whenOpen(runNow);
      },
    ]),
  ),
);
registerDebuggerCommands({
  // Without an answer, the scene editor offers to reload the game.
  getStatus: (client, { messageId }) => {
    if (!editor?.hasFailed()) client.sendStatus(messageId);
  },
  getSelectionAABB: (client, { messageId }) =>
    client.send({ command: 'getSelectionAABB', messageId, payload: editor?.getSelectionBox() }),
  raycast: (client, { messageId, payload }) =>
    client.send({ command: 'raycast', messageId, payload: editor?.findSurfaces(payload as RaycastRequest) }),
});
