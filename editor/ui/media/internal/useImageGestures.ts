/*
 * Turns wheel, touch and pointer events on a pane into calls of two callbacks, one that pans and
 * one that zooms around a point. A single effect registers all listeners once there is a pane, and
 * one abort signal removes them together. Movement is passed on as the difference from the
 * previous position, which lives in variables of that effect, so a new pane starts without a drag.
 * Only the grabbing state is React state, since the caller renders by it.
 */
import type { Point } from '@editor/geometry/Point';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { getWheelZoomFactor } from '@foundation/zoom';
import { useEffect, useState } from 'react';
import { EditorKeyboardHandler } from '../../keyboard/EditorKeyboardHandler';

interface ImageGestures {
  pan(deltaX: number, deltaY: number): void;
  /** The point is in the coordinates of the pane. */
  zoom(multiplier: number, point: Point): void;
}

/**
 * Pans and zooms with the wheel, with fingers, and with the pointer while Space is held. Returns whether it is.
 * The listeners are native: those of React are passive, and couldn't keep the page from scrolling.
 */
export function useImageGestures(pane: HTMLElement | null, gestures: ImageGestures): boolean {
  // Listeners read the callbacks from here when an event arrives, so the effect needn't depend on
  // them. Registering anew at each render would forget a drag that is under way.
  const latest = useLatestRef(gestures);
  const [isGrabbing, setIsGrabbing] = useState(false);

  useEffect(() => {
    if (!pane) return;
    const listening = new AbortController();
    const on = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      listener: (event: HTMLElementEventMap[Name]) => void,
    ) => pane.addEventListener(name, listener, { passive: false, signal: listening.signal });
    const consume = (event: Event) => {
      event.preventDefault();
      event.stopPropagation();
    };
    const toPane = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => {
      const { left, top } = pane.getBoundingClientRect();
      return { x: clientX - left, y: clientY - top };
    };
    const drag = (from: Point, to: Point) => latest.current.pan(to.x - from.x, to.y - from.y);

    // Browsers report a pinch on a trackpad as a wheel event with ctrlKey set, so it zooms too.
    // Otherwise the image moves against the wheel at a quarter of its distance: a deltaY of 100
    // pans by -25.
    on('wheel', (event) => {
      consume(event);
      if (event.ctrlKey || event.metaKey)
        latest.current.zoom(getWheelZoomFactor(-event.deltaY), toPane(event));
      else latest.current.pan(-event.deltaX / 4, -event.deltaY / 4);
    });

    /** One finger has no distance. */
    const measure = ({ touches }: TouchEvent) => {
      // With one finger, the second defaults to the first: the centre is the finger itself and the
      // distance 0. Without fingers the result is null, and those after the second are ignored.
      const [first, second = first] = [...touches].map(toPane);
      if (!first || !second) return null;
      const center = { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 };
      return { center, distance: Math.hypot(first.x - second.x, first.y - second.y) };
    };
    let lastTouches: ReturnType<typeof measure> = null;
    // Measured afresh whenever a finger comes or goes. Otherwise the centre's jump from one finger
    // to the middle between two would count as a pan.
    for (const name of ['touchstart', 'touchend', 'touchcancel'] as const)
      on(name, (event) => {
        lastTouches = measure(event);
      });
    on('touchmove', (event) => {
      // A single finger on a draggable element is left to that element, with the event neither
      // consumed nor used to pan.
      const isOnHandle = event.touches.length === 1 && (event.target as HTMLElement).dataset['draggable'];
      const touches = measure(event);
      if (isOnHandle || !touches) return;
      consume(event);
      // Panning to the new centre comes first, so that the zoom around it keeps what lay between
      // the fingers there. Fingers that move from 100 to 150 pixels apart zoom by 1.5; a distance
      // of 0, as with one finger, doesn't zoom.
      if (lastTouches) drag(lastTouches.center, touches.center);
      if (lastTouches?.distance && touches.distance)
        latest.current.zoom(touches.distance / lastTouches.distance, touches.center);
      lastTouches = touches;
    });

    const keyboard = new EditorKeyboardHandler({
      shortcutCallbacks: { onToggleGrabbingTool: setIsGrabbing },
    });
    let lastPointer: Point | null = null;
    on('keydown', keyboard.onKeyDown);
    on('keyup', keyboard.onKeyUp);
    on('pointerdown', (event) => {
      // Key events only reach the pane's listeners while the focus is in it.
      pane.focus({ preventScroll: true });
      if (keyboard.shouldMoveView()) lastPointer = toPane(event);
    });
    on('pointermove', (event) => {
      if (!lastPointer || !keyboard.shouldMoveView()) return;
      const pointer = toPane(event);
      drag(lastPointer, pointer);
      lastPointer = pointer;
    });
    on('pointerup', () => {
      lastPointer = null;
    });
    on('pointerleave', () => {
      lastPointer = null;
      keyboard.resetModifiers();
    });

    return () => {
      listening.abort();
      keyboard.resetModifiers();
    };
  }, [pane]);

  return isGrabbing;
}
