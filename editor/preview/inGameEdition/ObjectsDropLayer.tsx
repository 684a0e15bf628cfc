import { objectWithContextDndType } from '@editor/project/objects/objectWithContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { useDropTarget } from '@ui/dragAndDrop/createDropTarget';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { useEffect, useRef, useState } from 'react';
import { type DropTargetMonitor, useDragLayer } from 'react-dnd';
import { GameFrameNotice } from './GameFrameNotice';
import type { InGameEdition } from './InGameEdition';

interface DraggedObject {
  name?: string;
  is3D?: boolean;
}

/** Covers the iframe during any drag, whose events the game would take, and has the game place dragged objects. */
export function ObjectsDropLayer({ edition }: { edition: InGameEdition }) {
  const { isDragging, object } = useDragLayer((monitor) => ({
    isDragging: monitor.isDragging(),
    object: monitor.getItemType() === objectWithContextDndType ? (monitor.getItem() as DraggedObject) : null,
  }));

  /** How to add what can't be dropped here. */
  const [isAdviceShown, setIsAdviceShown] = useState(false);
  const hideAdvice = useStableCallback(() => setIsAdviceShown(false));

  const isAltPressed = useRef(false);
  useEffect(() => {
    if (!isDragging) return;
    const follow = ({ altKey }: MouseEvent) => {
      isAltPressed.current = altKey;
    };
    window.addEventListener('mousemove', follow, true);
    return () => window.removeEventListener('mousemove', follow, true);
  }, [isDragging]);

  function send(monitor: DropTargetMonitor<DraggedObject>, dropped: boolean): void {
    const { name } = monitor.getItem();
    const pointer = monitor.getClientOffset();
    const frame = edition.element?.getBoundingClientRect();
    if (!name || !pointer || !frame) return;
    const [x, y] = [pointer.x - frame.left, pointer.y - frame.top];
    edition.send({ command: 'dragNewInstance', x, y, name, dropped, isAltPressed: isAltPressed.current });
  }
  const { connectDropTarget, isOver } = useDropTarget<DraggedObject>({
    type: objectWithContextDndType,
    canDrop: () => true,
    hover: (monitor) => send(monitor, false),
    drop: (monitor) => {
      send(monitor, true);
      setIsAdviceShown(!monitor.getItem().is3D);
    },
  });
  useEffect(
    () => (isOver ? () => edition.send({ command: 'cancelDragNewInstance' }) : undefined),
    [edition, isOver],
  );

  return (
    <>
      {connectDropTarget(
        <div
          id="embedded-game-frame-drop-target"
          style={{ position: 'absolute', inset: 0, display: isDragging ? undefined : 'none' }}
        >
          {object?.name && (
            <GameFrameNotice>
              {object.is3D
                ? t('Drag here to add to the scene')
                : t("2D objects can't be edited when in 3D mode")}
            </GameFrameNotice>
          )}
        </div>,
      )}
      <MessageSnackbar
        visible={isAdviceShown}
        message={t('To add a 2D object, such as a text, choose "2D" in the toolbar first.')}
        duration={8000}
        hide={hideAdvice}
      />
    </>
  );
}
