/** What can be done with the selected instances as a whole. Each operation is one step of the history. */
import type { InitialInstance } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { copyItems } from '@editor/project/edits/copyItems';
import { Clipboard } from '@foundation/Clipboard';
import { t } from '@foundation/i18n';
import { reportDamagedClipboard, reportLeftOut } from '@foundation/messageBoxes';
import { roundToDecimals } from '@foundation/numbers';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { shiftMoveStep } from '@ui/keyboard/EditorKeyboardHandler';
import { getSnappingGrid } from '../geometry/snapping';
import { snapSelection, takeSnapshot } from '../geometry/transforms';
import type { ScenePoint } from '../geometry/ViewPosition';
import type { SceneEditor, ScenePosition3D } from '../model/SceneEditor';
import { findObject, is3DObject, type SceneTarget } from '../model/SceneTarget';
import { addAndSelect, addSerializedInstancesToContainer, getZOrderRange } from './addInstances';
import { deselectAll } from './selection';

const clipboardKind = 'Instances';

export const hasInstancesInClipboard = (): boolean => Clipboard.has(clipboardKind);

export const getUnlockedSelection = (editor: SceneEditor): InitialInstance[] =>
  editor.instancesSelection.getSelectedInstances().filter((instance) => !instance.isLocked());

/** In the order of the scene, not of the clicks: of two with the same Z order, the later one is on top. */
export const inSceneOrder = (
  { initialInstances }: SceneTarget,
  instances: readonly InitialInstance[],
): InitialInstance[] =>
  instances.toSorted((a, b) => initialInstances.getPosition(a) - initialInstances.getPosition(b));

const getOrderedSelection = ({ target, instancesSelection }: SceneEditor): InitialInstance[] =>
  inSceneOrder(target, instancesSelection.getSelectedInstances());

export const serializeSelection = (editor: SceneEditor): JsonRecord[] =>
  getOrderedSelection(editor).map((instance) => instance.save());

export function copySelection(editor: SceneEditor, { pasteInTheForeground = false } = {}): void {
  const box = editor.measurer.getAABBOf(editor.instancesSelection.getSelectedInstances());
  if (!box) return;
  // A paste puts this point under the cursor.
  const [x, y, z] = [Math.round(box.centerX()), Math.round(box.centerY()), box.zMin];
  copyItems(clipboardKind, editor.instancesTarget, getOrderedSelection(editor), (instances) => ({
    ...{ x, y, z, pasteInTheForeground },
    instances,
  }));
}

export function cutSelection(editor: SceneEditor): void {
  copySelection(editor, { pasteInTheForeground: true });
  deleteSelection(editor);
}

function readClipboard() {
  const content = Clipboard.get(clipboardKind);
  const records = SafeExtractor.extractArrayProperty(content, 'instances');
  const x = SafeExtractor.extractNumberProperty(content, 'x');
  const y = SafeExtractor.extractNumberProperty(content, 'y');
  if (!records || x === null || y === null) return null;
  return {
    instances: records.filter((record) => SafeExtractor.extractObject(record)) as JsonRecord[],
    reference: { x, y },
    z: SafeExtractor.extractNumberProperty(content, 'z'),
    pasteInTheForeground: SafeExtractor.extractBooleanProperty(content, 'pasteInTheForeground') ?? false,
  };
}

interface PasteOptions {
  /** Otherwise where the context menu was opened. */
  useLastCursorPosition?: boolean;
  /** In the in-game editor; null pastes at the copied positions. */
  embeddedGameCursorScenePosition?: ScenePosition3D | null;
}

function getPastePointOnCanvas(
  { canvas, view }: SceneEditor,
  { useLastCursorPosition }: PasteOptions,
): ScenePoint {
  const point = useLastCursorPosition
    ? canvas?.getLastCursorSceneCoordinates()
    : canvas?.getLastContextMenuSceneCoordinates();
  return point && view.getVisibleArea().containsPoint(point) ? point : view.getCenter();
}

export function paste(editor: SceneEditor, options: PasteOptions = {}): void {
  const content = readClipboard();
  if (!content) return;
  const { target, state } = editor;
  const { reference } = content;
  const isInGame = editor.isEditedInGame;
  const {
    embeddedGameCursorScenePosition: cursor3D = editor.shownInGameEditor?.getLastContextMenuScenePosition(),
  } = options;
  const pointInGame = cursor3D ? { x: Math.round(cursor3D[0]), y: Math.round(cursor3D[1]) } : reference;
  const point = isInGame ? pointInGame : getPastePointOnCanvas(editor, options);

  const missingObjects = new Set<string>();
  let copies: InitialInstance[];
  try {
    copies = addSerializedInstancesToContainer({
      project: target.project,
      instancesContainer: target.initialInstances,
      copyReferential: { x: reference.x - point.x, y: reference.y - point.y },
      serializedInstances: content.instances,
      addInstancesInTheForeground: content.pasteInTheForeground,
      doesObjectExistInContext(name) {
        const isKnown = !!findObject(target, name);
        if (!isKnown) missingObjects.add(name);
        return isKnown;
      },
      doesLayerExistInContext: (name) => target.layersContainer.hasLayerNamed(name),
    });
  } catch (error) {
    reportDamagedClipboard(error);
    return;
  }
  const hint = t(
    'An instance needs its object in the scene. To use an object in all scenes, choose "Set as global object" in its menu.',
  );
  reportLeftOut([...missingObjects], target.globalObjectsContainer && hint);
  if (!isInGame)
    snapSelection(takeSnapshot(copies, editor.measurer), getSnappingGrid(state.instancesEditorSettings));
  else if (cursor3D && content.z !== null)
    for (const copy of copies)
      if (is3DObject(target, copy.objectName))
        copy.setZ(roundToDecimals(copy.getZ() - content.z + cursor3D[2], 2));
  addAndSelect(editor, copies);
}

export function duplicateSelection(editor: SceneEditor): void {
  const offset = 2 * shiftMoveStep;
  const copies = addSerializedInstancesToContainer({
    project: editor.target.project,
    instancesContainer: editor.target.initialInstances,
    copyReferential: { x: -offset, y: -offset },
    serializedInstances: serializeSelection(editor),
  });
  addAndSelect(editor, copies);
}

/** Locked instances only lose their selection. */
export function deleteSelection(editor: SceneEditor): void {
  editor.canvas?.cancelClickInterception();
  const unwanted = new Set(getUnlockedSelection(editor));
  editor.inGameEditor?.removeSelection();
  deselectAll(editor);
  if (unwanted.size === 0) return;
  editor.editInstances(
    () => editor.target.initialInstances.removeInstances((instance) => unwanted.has(instance)),
    {
      type: 'DELETE',
      changed: [],
    },
  );
}

export function moveInstancesInZOrder(editor: SceneEditor, direction: 'front' | 'back'): void {
  const instances = getUnlockedSelection(editor);
  const reorder = () => {
    for (const layer of new Set(instances.map((instance) => instance.layer))) {
      const { lowest, highest } = getZOrderRange(editor.target.initialInstances, layer);
      const [reference, step] = direction === 'front' ? [highest, 1] : [lowest, -1];
      for (const instance of instances)
        if (instance.layer === layer && instance.zOrder !== reference) instance.setZOrder(reference + step);
    }
  };
  if (instances.length > 0) editor.editInstances(reorder, { type: 'EDIT', changed: instances });
}
