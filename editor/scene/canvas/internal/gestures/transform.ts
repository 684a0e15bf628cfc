/** Moving, resizing and rotating the selection: drafts while the pointer moves, and one step of the history at the end. */
import type { InitialInstance } from '@core/library';
import { subtractPoints } from '@editor/geometry/Point';
import { isCorner, type ResizeGrabbingLocation } from '../../../geometry/handles';
import { getSnappingGrid } from '../../../geometry/snapping';
import {
  moveInstances,
  resizeInstances,
  restoreSnapshot,
  rotateInstances,
  type SelectionSnapshot,
  takeSnapshot,
} from '../../../geometry/transforms';
import type { SceneEditor } from '../../../model/SceneEditor';
import { takeOutInstances } from '../../../operations/addInstances';
import type { Gesture, Pointer } from './Gesture';

/**
 * Shared by the three gestures below, which differ in what `apply` does with the snapshot and the
 * pointer.
 */
function startTransform(editor: SceneEditor, apply: (snapshot: SelectionSnapshot, pointer: Pointer) => void) {
  let snapshot: SelectionSnapshot | undefined;
  return {
    getInstances: () => snapshot?.instances ?? [],
    drag(pointer) {
      // Taken at the first drag and kept. Each later drag starts from it again, so `apply` gets
      // the whole way since the press and rounding or snapping does not add up.
      snapshot ??= takeSnapshot(editor.instancesSelection.getSelectedInstances(), editor.measurer);
      const start = snapshot;
      editor.editInstances(() => apply(start, pointer), { changed: start.instances, inProgress: true });
    },
    release() {
      // Without a drag, or with an empty selection, there is nothing to record, so a mere click
      // adds no step to the history.
      if (snapshot?.instances.length)
        editor.editInstances(undefined, { type: 'EDIT', changed: snapshot.instances });
    },
    cancel() {
      // The snapshot stays in place, so a drag after the cancelling continues from the same start.
      const start = snapshot;
      if (start)
        editor.editInstances(() => restoreSnapshot(start), { changed: start.instances, inProgress: true });
    },
  } satisfies Gesture;
}

const getGrid = ({ state }: SceneEditor, { altKey }: Pointer) =>
  getSnappingGrid(state.instancesEditorSettings, altKey);

/** With Ctrl or Cmd, copies stay behind. */
export function startMove(editor: SceneEditor, start: Pointer): Gesture {
  const { initialInstances } = editor.target;
  let isCopying: boolean | undefined;
  let copies: InitialInstance[] = [];
  const transform = startTransform(editor, (snapshot, pointer) => {
    // Decided at the first drag; pressing or releasing the key later changes nothing.
    isCopying ??= pointer.commandKey;
    // The copies are inserted once, not at each drag. After a cancel the list is empty, so the
    // next drag inserts them again.
    if (isCopying && copies.length === 0)
      copies = snapshot.instances.map((instance) =>
        initialInstances.insertInitialInstance(instance).resetPersistentUuid(),
      );
    // A press at x 100 and a pointer at x 130 move the snapshot by 30, wherever earlier drags had
    // put the instances.
    moveInstances(snapshot, subtractPoints(pointer.inScene, start.inScene), {
      grabbedAt: start.inScene,
      followAxis: pointer.shiftKey,
      grid: getGrid(editor, pointer),
    });
  });
  return {
    ...transform,
    // Replaces the `cancel` that was spread in above: the copies go first, then the originals
    // return to their places.
    cancel() {
      takeOutInstances(editor, copies);
      copies = [];
      transform.cancel();
    },
  };
}

/**
 * On a touch screen, where Shift is rarely at hand, the corners keep the proportions without it.
 */
export const startResize = (
  editor: SceneEditor,
  start: Pointer,
  location: ResizeGrabbingLocation,
  isTouch: boolean,
): Gesture =>
  startTransform(editor, (snapshot, pointer) =>
    resizeInstances(snapshot, subtractPoints(pointer.inScene, start.inScene), {
      location,
      proportional: pointer.shiftKey || (isTouch && isCorner(location)),
      grid: getGrid(editor, pointer),
    }),
  );

export const startRotation = (editor: SceneEditor, start: Pointer): Gesture =>
  startTransform(editor, (snapshot, pointer) =>
    rotateInstances(snapshot, { from: start.inScene, to: pointer.inScene, snapToSteps: pointer.shiftKey }),
  );
