/*
 * Turns the pointer events of the canvas into gestures. A press picks one gesture, moves drag it
 * once they exceed the click tolerance, and the release either completes it or counts as a click
 * too. `#press` holds the gesture in progress; each way out of it goes through `#endPress`, so no
 * timer outlives its press. A second finger cancels the press and starts a pinch, which lives
 * apart from it. Points are kept in pixels of the canvas and converted with the current view when
 * needed, which is why a drag can be repeated after the view has moved.
 */
import type { InitialInstance } from '@core/library';
import { getDistance } from '@editor/geometry/Point';
import { Rectangle } from '@editor/geometry/Rectangle';
import { subscribeToInterruptions } from '@editor/project/edits/edit';
import { middleMouseButton } from '@ui/keyboard/EditorKeyboardHandler';
import type { ScreenType } from '@ui/window/useScreenType';
import { findHandleAt, type Handle, placeHandles } from '../../geometry/handles';
import type { CanvasPoint } from '../../geometry/ViewPosition';
import type { SceneEditor } from '../../model/SceneEditor';
import { getUnlockedSelection } from '../../operations/editSelection';
import { editObjectByName } from '../../operations/selection';
import type { Gesture, Pointer } from './gestures/Gesture';
import { startPan } from './gestures/pan';
import { type Fingers, startPinch } from './gestures/pinch';
import { selectPressedInstance, startSelection } from './gestures/select';
import { startMove, startResize, startRotation } from './gestures/transform';

type Modifiers = Pick<MouseEvent, 'shiftKey' | 'altKey' | 'ctrlKey' | 'metaKey'>;

/** How far a press may drift and still be a click, in pixels. */
const clickTolerance = { normal: 2, touch: 7 };
/**
 * In milliseconds. A finger that rests this long cancels its press and opens the context menu.
 */
const longTouchDelay = 600;
/** In `buttons`: a button that is pressed while another one is held fires no `pointerdown`. */
const middleButtonFlag = 4;
/**
 * The delay is in milliseconds, the tolerance in pixels between the two clicks.
 */
const doubleClick = { delay: 500, tolerance: 10 };

/**
 * One pointer from down to up. `instance` is what a click would hit: null on the background and
 * for pans, paintings and handles. `hasMoved` never goes back to false, so a drag that returns to
 * its start is still no click.
 */
interface Press {
  gesture: Gesture;
  pointerId: number;
  start: CanvasPoint;
  instance: InitialInstance | null;
  hasMoved: boolean;
}

interface CanvasPointerOptions {
  /** Space is held. */
  shouldMoveView(): boolean;
  /** Returns null unless a tile map is being painted. */
  startPainting(start: Pointer): Gesture | null;
  /** What it shows above the scene has changed. */
  onChanged(): void;
}

/** The state machine of the mouse, the pen and the fingers: idle, in one gesture, or pinching. */
export class CanvasPointer {
  /** Null until the pointer has been over the canvas. */
  lastPoint: CanvasPoint | null = null;
  lastContextMenuPoint: CanvasPoint = { x: 0, y: 0 };
  /**
   * Stays false for touches: a finger presses but does not hover.
   */
  isOverCanvas = false;
  /**
   * Set by each press and kept until the next one. It chooses the click tolerance and is passed on
   * wherever handles are placed or searched.
   */
  #screenType: ScreenType = 'normal';
  #modifiers: Modifiers = { shiftKey: false, altKey: false, ctrlKey: false, metaKey: false };
  #press: Press | null = null;
  /**
   * In the order in which they touched, by pointer id; a pinch uses the first two.
   */
  readonly #fingers = new Map<number, CanvasPoint>();
  #pinch: ((fingers: Fingers) => void) | null = null;
  #longTouchTimer: ReturnType<typeof setTimeout> | undefined;
  #lastClick: { instance: InitialInstance; point: CanvasPoint; time: number } | null = null;

  constructor(
    private readonly editor: SceneEditor,
    private readonly element: HTMLElement,
    private readonly options: CanvasPointerOptions,
  ) {}

  listen(signal: AbortSignal): void {
    const on = <Type extends keyof HTMLElementEventMap>(
      type: Type,
      listener: (event: HTMLElementEventMap[Type]) => void,
    ) => {
      // The listener runs first, so `onChanged` sees the new state.
      const handle = (event: HTMLElementEventMap[Type]) => {
        listener(event);
        this.options.onChanged();
      };
      this.element.addEventListener(type, handle, { signal });
    };
    on('pointerdown', (event) => this.#onDown(event));
    on('pointermove', (event) => this.#onMove(event));
    on('pointerup', (event) => this.#onUp(event));
    // Canceling first leaves no press, so `#onUp` only forgets the finger and never releases the
    // gesture.
    on('pointercancel', (event) => {
      this.cancel();
      this.#onUp(event);
    });
    on('pointerleave', () => {
      this.isOverCanvas = false;
    });
    // The click that would follow a touch would close the menu or the dialog that the touch has opened.
    on('touchend', (event) => event.cancelable && event.preventDefault());
    on('contextmenu', (event) => {
      event.preventDefault();
      // A long touch has a timer of its own: not every system reports it.
      if (this.#screenType === 'normal') this.#openContextMenu(this.locate(event));
    });
    signal.addEventListener(
      'abort',
      subscribeToInterruptions(() => this.#interrupt()),
    );
  }

  /** Tools go on working while the user drags something: they find it where it was, and what they make of it stays. */
  #interrupt(): (() => void) | undefined {
    const press = this.#press;
    // A gesture that names no instances, or none at the moment, is left alone.
    const dragged = press?.gesture.getInstances?.() ?? [];
    if (!press || dragged.length === 0) return undefined;
    press.gesture.cancel?.();
    // A deleted instance reads as false, so a deletion counts as a change just like a new position
    // does.
    const read = () => JSON.stringify(dragged.map((instance) => instance.isAlive && instance.save()));
    // Read after the rollback, so the drag's own changes don't count as the tool's.
    const before = read();
    return () => {
      // The press may have ended, or given way to another, during the edit.
      if (this.#press !== press) return;
      // Untouched instances are dragged again from the last pointer position. Otherwise the press
      // just ends: the gesture was rolled back before the edit, and canceling it again could
      // overwrite the tool's work.
      if (read() === before) this.repeatDrag();
      else this.#endPress();
      this.options.onChanged();
    };
  }

  get gesture(): Gesture | null {
    return this.#press?.gesture ?? null;
  }

  /**
   * From window to canvas: with the canvas at left 200, a `clientX` of 350 becomes 150.
   */
  locate({ clientX, clientY }: { clientX: number; clientY: number }): CanvasPoint {
    const { left, top } = this.element.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  }

  getHandles(): Handle[] {
    const { editor } = this;
    // Locked instances don't count, so a selection of nothing else has no handles.
    const box = editor.state.tileMapTileSelection
      ? null
      : editor.measurer.getAABBOf(getUnlockedSelection(editor));
    return box ? placeHandles(editor.view.toCanvasRectangle(box), this.#screenType) : [];
  }

  /** What a press would get, and the cursor that says so. */
  getHover(handles: Handle[]): { cursor: string; instance: InitialInstance | null } {
    // The checks follow the priority of `#startGesture`: a running gesture, then panning,
    // painting, handles and at last instances. Change both together, or the cursor promises
    // something that a press doesn't do.
    if (this.#press) return { cursor: this.#press.gesture.cursor ?? 'default', instance: null };
    if (this.options.shouldMoveView()) return { cursor: 'grab', instance: null };
    if (!this.isOverCanvas || !this.lastPoint) return { cursor: 'default', instance: null };
    if (this.editor.state.tileMapTileSelection) return { cursor: 'crosshair', instance: null };
    const handle = findHandleAt(handles, this.lastPoint, this.#screenType);
    return {
      cursor: handle?.cursor ?? 'default',
      instance: handle ? null : this.#findInstanceAt(this.lastPoint),
    };
  }

  /** The keys or the view changed under a pointer that stands still. */
  repeatDrag(modifiers = this.#modifiers): void {
    this.#modifiers = modifiers;
    // A press that hasn't moved yet stays a possible click, whatever keys are pressed meanwhile.
    if (this.#press?.hasMoved && this.lastPoint) this.#press.gesture.drag(this.#getPointer(this.lastPoint));
  }

  /** Returns whether there was a gesture to roll back. */
  cancel(): boolean {
    // The press is taken away first, so the state is idle by the time the gesture rolls back.
    const press = this.#endPress();
    press?.gesture.cancel?.();
    return !!press;
  }

  #endPress(): Press | null {
    const press = this.#press;
    this.#press = null;
    clearTimeout(this.#longTouchTimer);
    return press;
  }

  #track(event: PointerEvent): CanvasPoint {
    this.lastPoint = this.locate(event);
    this.#modifiers = event;
    const { view } = this.editor;
    // A captured pointer reports its moves from anywhere.
    const isInside = new Rectangle(0, 0, view.getWidth(), view.getHeight()).containsPoint(this.lastPoint);
    this.isOverCanvas = isInside && event.pointerType !== 'touch';
    return this.lastPoint;
  }

  #getPointer(onCanvas: CanvasPoint): Pointer {
    const { shiftKey, altKey, ctrlKey, metaKey } = this.#modifiers;
    // Uses the view as it is now: after a pan or zoom, the same canvas point gives another scene
    // point.
    const inScene = this.editor.view.toSceneCoordinates(onCanvas);
    return { onCanvas, inScene, shiftKey, altKey, commandKey: ctrlKey || metaKey };
  }

  #findInstanceAt(point: CanvasPoint): InitialInstance | null {
    return this.editor.measurer.findAt(this.editor.view.toSceneCoordinates(point));
  }

  #getFingers(): Fingers | null {
    const [first, second] = this.#fingers.values();
    return first && second ? [first, second] : null;
  }

  #onDown(event: PointerEvent): void {
    const isTouch = event.pointerType === 'touch';
    this.#screenType = isTouch ? 'touch' : 'normal';
    // First, so that a field of a panel still applies its text to the former selection.
    this.element.focus({ preventScroll: true });
    const point = this.#track(event);
    if (isTouch) {
      // A primary touch is the first of a new series, so any finger still listed is a leftover
      // whose end was never reported.
      if (event.isPrimary) this.#fingers.clear();
      this.#fingers.set(event.pointerId, point);
    }
    const fingers = isTouch && this.#getFingers();
    if (fingers) {
      // Rolls back what the first finger has begun. No press follows, so when one finger lifts,
      // the other does nothing until a new touch.
      this.cancel();
      this.#pinch = startPinch(this.editor.view, fingers);
      return;
    }
    // Further buttons, such as the right one, start no gesture; the context menu has its own
    // event.
    if (event.button > middleMouseButton) return;
    // Some systems would scroll or paste with the middle button.
    if (event.button === middleMouseButton) event.preventDefault();

    // Only one press at a time: a new one rolls back whatever another pointer was dragging.
    this.cancel();
    // Moves and the release keep arriving when the pointer leaves the canvas in the middle of a
    // drag.
    this.element.setPointerCapture(event.pointerId);
    const started = this.#startGesture(this.#getPointer(point), event.button);
    this.#press = { ...started, pointerId: event.pointerId, start: point, hasMoved: false };
    // An immediate gesture, which acts without waiting for a drag, is not to be cut short by the
    // menu.
    if (isTouch && !started.gesture.isImmediate)
      this.#longTouchTimer = setTimeout(() => this.#openContextMenu(point), longTouchDelay);
  }

  #startGesture(start: Pointer, button: number): Pick<Press, 'gesture' | 'instance'> {
    const { editor } = this;
    if (button === middleMouseButton || this.options.shouldMoveView())
      return { gesture: startPan(editor, start), instance: null };
    const painting = this.options.startPainting(start);
    if (painting) return { gesture: painting, instance: null };

    const handle = findHandleAt(this.getHandles(), start.onCanvas, this.#screenType);
    if (handle) {
      const gesture =
        handle.name === 'Rotate'
          ? startRotation(editor, start)
          : startResize(editor, start, handle.name, this.#screenType === 'touch');
      // The handle's cursor stays for the whole drag, even where the pointer gets away from the
      // handle. With no instance, a mere press on a handle can't become a click.
      return { gesture: { ...gesture, cursor: handle.cursor }, instance: null };
    }

    const instance = this.#findInstanceAt(start.onCanvas);
    // The instance goes along, so a Shift press on it can still end as a click.
    if (!instance || start.shiftKey) return { gesture: startSelection(editor, start, instance), instance };
    // Before `startMove`, which isn't told the instance and gets only the editor and the pointer.
    selectPressedInstance(editor, instance);
    return { gesture: startMove(editor, start), instance };
  }

  #onMove(event: PointerEvent): void {
    // Read before `#track` overwrites it: panning needs both ends of the move.
    const formerPoint = this.lastPoint;
    const point = this.#track(event);
    if (this.#fingers.has(event.pointerId)) this.#fingers.set(event.pointerId, point);
    const fingers = this.#getFingers();
    if (this.#pinch && fingers) this.#pinch(fingers);

    const press = this.#press;
    if (press?.pointerId !== event.pointerId) return;
    // The drift must exceed the tolerance: with a mouse, 2 pixels are still a click and 3 are a
    // drag. An immediate gesture gets its first move, however short.
    press.hasMoved ||=
      !!press.gesture.isImmediate || getDistance(point, press.start) > clickTolerance[this.#screenType];
    if (!press.hasMoved) return;
    clearTimeout(this.#longTouchTimer);
    // Panning in the middle of a drag keeps the same scene point under the pointer, so the drag goes on afterwards.
    const { view } = this.editor;
    // Must come before the drag below, which converts the point with the view that this changes.
    // If the pointer goes from 140 to 40, the scene point under it stays the same, and so does the
    // dragged instance.
    if (formerPoint && (this.options.shouldMoveView() || event.buttons & middleButtonFlag))
      view.pin(view.toSceneCoordinates(formerPoint), point);
    press.gesture.drag(this.#getPointer(point));
  }

  #onUp(event: PointerEvent): void {
    // Lifting any finger ends the pinch, and only a further touch can start another.
    if (this.#fingers.delete(event.pointerId)) this.#pinch = null;
    if (this.#press?.pointerId !== event.pointerId) return;
    // Cleared before the release, so `#interrupt` finds no drag while the gesture finishes.
    const { gesture, instance, hasMoved } = this.#endPress()!;
    const pointer = this.#getPointer(this.#track(event));
    gesture.release?.(pointer);
    // The instance may have been deleted since the press. A drag, or a click on nothing, also
    // breaks up a double click.
    if (instance?.isAlive && !hasMoved) this.#onClick(instance, pointer, event.timeStamp);
    else this.#lastClick = null;
  }

  #onClick(
    instance: InitialInstance,
    { onCanvas, shiftKey, altKey, commandKey }: Pointer,
    time: number,
  ): void {
    const last = this.#lastClick;
    // Two clicks on one instance 400 ms and 6 pixels apart make a double click; at exactly 500 ms
    // they don't, while exactly 10 pixels still do.
    const isDoubleClick =
      last?.instance === instance &&
      time - last.time < doubleClick.delay &&
      getDistance(last.point, onCanvas) <= doubleClick.tolerance;
    // Forgotten after a double click, so a third quick click begins a new pair and doesn't open
    // the editor again.
    this.#lastClick = isDoubleClick ? null : { instance, point: onCanvas, time };
    if (isDoubleClick && !shiftKey && !altKey && !commandKey)
      editObjectByName(this.editor, { objectName: instance.objectName, shouldSelectTheObject: true });
  }

  #openContextMenu(point: CanvasPoint): void {
    // After a long touch the finger is still down. With its press gone, lifting it neither drops
    // nor clicks anything.
    this.cancel();
    this.lastContextMenuPoint = point;
    const instance = this.editor.state.tileMapTileSelection ? null : this.#findInstanceAt(point);
    // Done before the request goes out, so the menu opens on the new selection.
    if (instance) selectPressedInstance(this.editor, instance);
    const { left, top } = this.element.getBoundingClientRect();
    // Back in window coordinates, the reverse of `locate`. During tile painting the point counts
    // as background, whatever lies there.
    this.editor.contextMenuRequested.emit({ x: left + point.x, y: top + point.y, isOnBackground: !instance });
  }
}
