/*
 * Shows objects dragged from the list as instances in the scene while the pointer is over the
 * canvas. Each hover runs `follow`, which inserts the instances the first time and moves the same
 * ones afterwards; a drop hands them to `addAndSelect`. The `temporary` ref is the shared state:
 * whatever is still in it when the drag leaves, the component unmounts or an interruption arrives
 * is taken out again.
 */
import type { InitialInstance } from '@core/library';
import { subscribeToInterruptions } from '@editor/project/edits/edit';
import { objectWithContextDndType } from '@editor/project/objects/objectWithContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useDropTarget } from '@ui/dragAndDrop/createDropTarget';
import { type RefObject, useEffect, useRef } from 'react';
import type { DropTargetMonitor } from 'react-dnd';
import { useSceneEditor } from '../../model/useSceneEditor';
import {
  addAndSelect,
  insertInstances,
  placeInstances,
  takeOutInstances,
} from '../../operations/addInstances';
import { getSelectedObjects } from '../../operations/selection';

/** The objects that are dragged from the list show as real instances, which stay when they are dropped. */
export function useObjectsDrop(area: RefObject<HTMLElement | null>) {
  const editor = useSceneEditor();
  const temporary = useRef<InitialInstance[]>([]);

  function follow(monitor: DropTargetMonitor): void {
    const pointer = monitor.getClientOffset();
    if (!pointer || !area.current) return;
    const { left, top } = area.current.getBoundingClientRect();
    // The pointer comes in window coordinates: at x 500 over an area whose left edge is at 120, it
    // is at 380 in the canvas.
    const position = editor.view.toSceneCoordinates({ x: pointer.x - left, y: pointer.y - top });
    const names = getSelectedObjects(editor).map((object) => object.getName());
    if (temporary.current.length === 0) temporary.current = insertInstances(editor, position, names);
    const changed = temporary.current;
    editor.editInstances(() => placeInstances(editor, changed, position), { changed, inProgress: true });
  }

  const { connectDropTarget, isOver } = useDropTarget({
    type: objectWithContextDndType,
    canDrop: () => true,
    hover: follow,
    drop(monitor) {
      follow(monitor);
      // The ref must be emptied here, because the cleanup that runs when `isOver` turns false
      // deletes what it still holds.
      const dropped = temporary.current;
      temporary.current = [];
      addAndSelect(editor, dropped);
      // The next Ctrl+Z or Delete is meant for the scene, not for the list.
      area.current?.focus({ preventScroll: true });
    },
  });

  const deleteTemporaryInstances = useStableCallback(() => {
    const unwanted = temporary.current.filter((instance) => instance.isAlive);
    temporary.current = [];
    if (unwanted.length === 0) return;
    editor.editInstances(() => takeOutInstances(editor, unwanted), { changed: [], inProgress: true });
  });
  // The callback is returned as the effect's cleanup, so it runs when the pointer leaves, not when
  // it enters.
  useEffect(() => (isOver ? deleteTemporaryInstances : undefined), [isOver]);
  // The next move inserts them again.
  useEffect(() => subscribeToInterruptions(() => void deleteTemporaryInstances()), []);

  return connectDropTarget;
}
