import type { DragDropManager } from 'dnd-core';
import { WindowTouchBackend } from './WindowTouchBackend';

/** Touched elements that left the page are kept in a hidden place. */
const isShown = (element: Element) => element.isConnected && !element.closest('[hidden]');

/** Shows a drag preview that follows the pointer: the touch backend has none. */
export function showDragPreview(manager: DragDropManager): () => void {
  const monitor = manager.getMonitor();
  let preview: HTMLElement | null = null;
  /** The ancestors of the dragged element, nearest first. */
  let ancestors: Element[] = [];

  /**
   * The preview inherits its colours from its original position. A row that is scrolled away unmounts, but its list
   * remains.
   */
  const attach = () => {
    if (!preview || isShown(preview)) return;
    ancestors.find(isShown)?.appendChild(preview);
    // In the top layer, a dialog around it neither shifts nor clips it.
    if (preview.isConnected) preview.showPopover?.();
  };

  const createPreview = () => {
    const backend = manager.getBackend();
    const sourceId = monitor.getSourceId();
    if (!(backend instanceof WindowTouchBackend) || !sourceId) return;
    const node = backend.sourcePreviewNodes.get(String(sourceId));
    // A detached image means that no preview is wanted.
    if (!node?.isConnected) return;
    preview = node.cloneNode(true) as HTMLElement;
    const { width, height } = node.getBoundingClientRect();
    preview.popover = 'manual';
    // These replace the default look of popovers.
    const { color, background, border, padding, overflow } =
      node.ownerDocument.defaultView?.getComputedStyle(node) ?? {};
    Object.assign(preview.style, {
      color,
      background,
      border,
      padding,
      overflow,
      position: 'fixed',
      inset: '0 auto auto 0',
      width: `${width}px`,
      height: `${height}px`,
      margin: '0',
      opacity: '0.75',
      pointerEvents: 'none',
    });
    ancestors = [];
    for (let element = node.parentElement; element; element = element.parentElement) ancestors.push(element);
  };

  const remove = () => {
    preview?.remove();
    preview = null;
  };

  let wasDragging = false;
  const follow = () => {
    const isDragging = monitor.isDragging();
    if (isDragging && !wasDragging) createPreview();
    if (!isDragging) remove();
    wasDragging = isDragging;
    const offset = monitor.getClientOffset();
    attach();
    if (preview && offset) preview.style.transform = `translate(${offset.x + 8}px, ${offset.y + 8}px)`;
  };
  const unsubscribeFromState = monitor.subscribeToStateChange(follow);
  const unsubscribeFromOffset = monitor.subscribeToOffsetChange(follow);
  return () => {
    unsubscribeFromState();
    unsubscribeFromOffset();
    remove();
  };
}
