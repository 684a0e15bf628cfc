/** The editor's callbacks for the pointer. Positions are in pixels of the iframe. */
export interface PointerActions {
  select(x: number, y: number, isAdding: boolean): void;
  selectInArea(area: DOMRect, isAdding: boolean): void;
  editObjectAt(x: number, y: number): void;
  openContextMenu(x: number, y: number): void;
  /** In fractions of the iframe's height. */
  turnCamera(x: number, y: number): void;
  panCamera(x: number, y: number): void;
  zoomBy(factor: number): void;
  /** Whether a press would take hold of the gizmo. */
  isHandleHeld(): boolean;
  isHandleDragged(): boolean;
  /** Whether a drag from there would move the selected objects. */
  isOnMovable(x: number, y: number): boolean;
  startMoving(x: number, y: number): void;
}

interface Press {
  startX: number;
  startY: number;
  x: number;
  y: number;
  button: number;
  drag: 'turn' | 'pan' | 'select' | 'move';
  isDragging: boolean;
  /** The time of the press, for a finger. */
  touchTime: number | null;
}

/** A press that moves less far than this is a click. */
const clickDistance = 4;
const longTouchMs = 600;

function chooseDrag({ button, pointerType, shiftKey, altKey }: PointerEvent): Press['drag'] {
  if (pointerType === 'touch') return 'turn';
  // Alt stands in for the right button, which is awkward to hold on a touchpad.
  if (button === 2 || (button === 0 && altKey)) return shiftKey ? 'pan' : 'turn';
  return button === 0 ? 'select' : 'pan';
}

const getArea = ({ startX, startY, x, y }: Press) =>
  new DOMRect(Math.min(startX, x), Math.min(startY, y), Math.abs(x - startX), Math.abs(y - startY));

/** Turns the mouse, touchpad and fingers into clicks, selection boxes and camera moves. */
export class EditorPointer {
  /** Null while it is outside of the game. */
  position: [x: number, y: number] | null = null;
  private readonly presses = new Map<number, Press>();
  private readonly box = document.createElement('div');

  constructor(
    private readonly actions: PointerActions,
    private readonly element: HTMLElement,
  ) {
    this.box.style.cssText =
      'position:fixed;pointer-events:none;border:1px solid #3d9bff;background:#3d9bff22;box-sizing:border-box';
    element.addEventListener('pointerdown', (event) => this.onDown(event));
    element.addEventListener('pointermove', (event) => this.onMove(event));
    element.addEventListener('pointerup', (event) => this.onUp(event));
    element.addEventListener('pointercancel', () => this.cancel());
    element.addEventListener('pointerleave', () => {
      this.position = null;
    });
    element.addEventListener('dblclick', ({ offsetX, offsetY }) => actions.editObjectAt(offsetX, offsetY));
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    element.addEventListener('wheel', (event) => this.onWheel(event), { passive: false });
  }

  /** Returns whether there was a press. */
  cancel(): boolean {
    const wasPressed = this.presses.size > 0;
    this.presses.clear();
    this.box.remove();
    return wasPressed;
  }

  private onDown(event: PointerEvent): void {
    const { offsetX: x, offsetY: y, button, pointerId } = event;
    if (button === 0 && this.actions.isHandleHeld()) return;
    // The drag goes on over the editor's panels.
    this.element.setPointerCapture(pointerId);
    const drag = chooseDrag(event);
    const isAdding = event.shiftKey || event.ctrlKey || event.metaKey;
    this.presses.set(pointerId, {
      startX: x,
      startY: y,
      x,
      y,
      button,
      drag: drag === 'select' && !isAdding && this.actions.isOnMovable(x, y) ? 'move' : drag,
      isDragging: false,
      touchTime: event.pointerType === 'touch' ? event.timeStamp : null,
    });
    if (this.presses.size > 1) for (const press of this.presses.values()) press.isDragging = true;
  }

  private onMove(event: PointerEvent): void {
    const { actions, element } = this;
    const { offsetX: x, offsetY: y, pointerId } = event;
    this.position = [x, y];
    const press = this.presses.get(pointerId);
    if (event.buttons === 0 && (press || actions.isHandleDragged())) {
      // Released over a dialog or another window, which got the event.
      const { clientX, clientY } = event;
      element.dispatchEvent(new PointerEvent('pointerup', { pointerId, clientX, clientY }));
      return;
    }
    if (!press) return;
    if (!press.isDragging) {
      if (Math.hypot(x - press.startX, y - press.startY) <= clickDistance) return;
      press.isDragging = true;
      if (press.drag === 'move') actions.startMoving(press.startX, press.startY);
    }
    const [right, down] = [(x - press.x) / element.clientHeight, (y - press.y) / element.clientHeight];
    const other = [...this.presses.values()].find((each) => each !== press);
    if (other) {
      const getSpan = (atX: number, atY: number) => Math.max(1, Math.hypot(atX - other.x, atY - other.y));
      actions.zoomBy(getSpan(x, y) / getSpan(press.x, press.y));
      actions.panCamera(right / 2, down / 2);
    } else if (press.drag === 'turn') actions.turnCamera(right, down);
    else if (press.drag === 'pan') actions.panCamera(right, down);
    Object.assign(press, { x, y });
    if (press.drag === 'select') this.showBox(getArea(press));
  }

  private showBox({ left, top, width, height }: DOMRect): void {
    const [x, y, w, h] = [left, top, width, height].map((length) => `${length}px`);
    Object.assign(this.box.style, { left: x, top: y, width: w, height: h });
    document.body.append(this.box);
  }

  private onUp({ pointerId, shiftKey, ctrlKey, metaKey, timeStamp }: PointerEvent): void {
    const { actions } = this;
    const press = this.presses.get(pointerId);
    this.presses.delete(pointerId);
    this.box.remove();
    if (!press) return;
    const isAdding = shiftKey || ctrlKey || metaKey;
    const isLongTouch = press.touchTime !== null && timeStamp - press.touchTime > longTouchMs;
    if (press.isDragging) {
      if (press.drag === 'select') actions.selectInArea(getArea(press), isAdding);
    } else if (press.button === 2 || isLongTouch) actions.openContextMenu(press.x, press.y);
    else if (press.button === 0) actions.select(press.x, press.y, isAdding);
  }

  private onWheel(event: WheelEvent): void {
    event.preventDefault();
    const { deltaX, deltaY, shiftKey, ctrlKey } = event;
    const height = this.element.clientHeight;
    // Touchpads report a pinch as a slow wheel with Ctrl.
    const isPinch = ctrlKey && Math.abs(deltaY) < 50;
    if (shiftKey || Math.abs(deltaX) > Math.abs(deltaY))
      this.actions.panCamera(-deltaX / height, -deltaY / height);
    else this.actions.zoomBy(2 ** (-deltaY / (isPinch ? 70 : 400)));
  }
}
