import type { BackendFactory, DragDropManager, Unsubscribe } from 'dnd-core';
import { TouchBackendImpl } from 'react-dnd-touch-backend';

const getPointer = (event: MouseEvent | TouchEvent) => ('touches' in event ? event.touches[0] : event);

/** The touch backend, which also takes the mouse, once for each window. */
export class WindowTouchBackend extends TouchBackendImpl {
  readonly #manager: DragDropManager;

  constructor(...args: Parameters<BackendFactory>) {
    super(...args);
    [this.#manager] = args;
    const handleMove = this.handleTopMove;
    this.handleTopMove = (event) => {
      if (this.#manager.getMonitor().isDragging())
        Reflect.set(this, 'dragOverTargetIds', this.#findTargets(event));
      else if (this.#isPressedSourceGone()) Reflect.set(this, 'moveStartSourceIds', undefined);
      handleMove(event);
    };
  }

  override setup(): void {
    // It allows only one for the whole page, though each listens to a document of its own.
    Reflect.set(TouchBackendImpl, 'isSetUp', false);
    super.setup();
  }

  /** By default it would add a pointer move listener for each target. */
  override connectDropTarget(targetId: string, node: HTMLElement): Unsubscribe {
    this.targetNodes.set(targetId, node);
    return () => this.targetNodes.delete(targetId);
  }

  /** For a pointer that doesn't move while the page scrolls under it. */
  repeatLastMove(): void {
    const pointer = this.#manager.getMonitor().getClientOffset();
    if (pointer) this.handleTopMove(new MouseEvent('mousemove', { clientX: pointer.x, clientY: pointer.y }));
  }

  /** A list may have removed the row since the pointer was pressed on it. */
  #isPressedSourceGone(): boolean {
    const pressed: string[] | undefined = Reflect.get(this, 'moveStartSourceIds');
    return !!pressed?.some((sourceId) => !this.sourceNodes.has(sourceId));
  }

  #findTargets(event: MouseEvent | TouchEvent): string[] {
    const pointer = getPointer(event);
    const element = pointer && this.document?.elementFromPoint(pointer.clientX, pointer.clientY);
    if (!element) return [];
    return [...this.targetNodes].filter(([, node]) => node.contains(element)).map(([targetId]) => targetId);
  }
}

export const createWindowTouchBackend: BackendFactory = (manager, context, options) =>
  new WindowTouchBackend(manager, context, options);
