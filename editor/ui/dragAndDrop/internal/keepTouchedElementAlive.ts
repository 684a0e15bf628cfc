import type { DragDropManager } from 'dnd-core';

/**
 * A browser sends the events of a touch to the element that it started on. When a list re-renders during the drag and
 * unmounts that element, it must stay somewhere in the document, or the drag would end.
 */
export function keepTouchedElementAlive(manager: DragDropManager, targetDocument: Document): () => void {
  let touched: Node | null = null;
  let shelter: HTMLElement | null = null;

  const moveToShelter = () => {
    if (!touched || targetDocument.contains(touched)) return;
    let top = touched;
    while (top.parentNode) top = top.parentNode;
    if (!shelter) {
      shelter = targetDocument.createElement('div');
      shelter.hidden = true;
      targetDocument.body.appendChild(shelter);
    }
    shelter.appendChild(top);
  };
  const observer = new MutationObserver(moveToShelter);

  const monitor = manager.getMonitor();
  let wasDragging = false;
  const unsubscribe = monitor.subscribeToStateChange(() => {
    const isDragging = monitor.isDragging();
    if (isDragging === wasDragging) return;
    wasDragging = isDragging;
    if (isDragging && touched && targetDocument.contains(touched))
      observer.observe(targetDocument, { childList: true, subtree: true });
    if (!isDragging) stop();
  });
  const stop = () => {
    observer.disconnect();
    shelter?.remove();
    shelter = null;
  };

  const remember = ({ target }: TouchEvent) => {
    touched = target as Node;
  };
  const forget = () => {
    touched = null;
  };
  targetDocument.addEventListener('touchstart', remember, { capture: true });
  targetDocument.addEventListener('touchend', forget, { capture: true });
  targetDocument.addEventListener('touchcancel', forget, { capture: true });
  return () => {
    unsubscribe();
    stop();
    targetDocument.removeEventListener('touchstart', remember, { capture: true });
    targetDocument.removeEventListener('touchend', forget, { capture: true });
    targetDocument.removeEventListener('touchcancel', forget, { capture: true });
  };
}
