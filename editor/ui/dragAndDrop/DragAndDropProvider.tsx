import { createDragDropManager } from 'dnd-core';
import { type ReactNode, useEffect, useMemo } from 'react';
import { DndContext, useDragDropManager } from 'react-dnd';
import { keepTouchedElementAlive } from './internal/keepTouchedElementAlive';
import { showDragPreview } from './internal/showDragPreview';
import { createWindowTouchBackend } from './internal/WindowTouchBackend';
import { getTouchSlop, installTouchDragListeners, touchDragStartAttribute } from './touchDrag';

interface DragAndDropProviderProps {
  /** A pop-out window; the page's own when absent. */
  window?: Window | null;
  children: ReactNode;
}

/** The drag-and-drop context: mounted once at the root of each window. */
export function DragAndDropProvider({ window: popOutWindow, children }: DragAndDropProviderProps) {
  const context = useMemo(() => {
    const options = {
      delayTouchStart: 0,
      enableMouseEvents: true,
      // Read again for each move: it depends on how the touch began.
      get touchSlop() {
        return getTouchSlop();
      },
      rootElement: popOutWindow?.document,
    };
    const dragDropManager = createDragDropManager(createWindowTouchBackend, popOutWindow ?? window, options);
    return { dragDropManager };
  }, [popOutWindow]);
  return (
    <DndContext value={context}>
      <TouchSupport targetDocument={(popOutWindow ?? window).document} />
      {children}
    </DndContext>
  );
}

function TouchSupport({ targetDocument }: { targetDocument: Document }) {
  const manager = useDragDropManager();
  useEffect(() => {
    const endDrag = () => {
      if (manager.getMonitor().isDragging()) manager.getActions().endDrag();
    };
    // Prevents the browser's native dragging of images and links in a row.
    const preventNativeDrag = (event: DragEvent) => {
      if ((event.target as Element | null)?.closest?.(`[${touchDragStartAttribute}]`)) event.preventDefault();
    };
    targetDocument.addEventListener('touchcancel', endDrag, { capture: true });
    targetDocument.addEventListener('dragstart', preventNativeDrag);
    const cleanUps = [
      installTouchDragListeners(targetDocument),
      keepTouchedElementAlive(manager, targetDocument),
      showDragPreview(manager),
      () => targetDocument.removeEventListener('touchcancel', endDrag, { capture: true }),
      () => targetDocument.removeEventListener('dragstart', preventNativeDrag),
    ];
    return () => {
      for (const cleanUp of cleanUps) cleanUp();
    };
  }, [manager, targetDocument]);
  return null;
}
