/*
 * Lays two draggable thumbs over the edges of a canvas and keeps them in step with the centre of
 * the view. An effect writes their place as CSS variables and their visibility as an attribute,
 * straight on the element and without a render. Dragging a thumb only scrolls the view; the view's
 * change event then moves the thumb, as it does for a pan. The effect and the handlers share two
 * refs, the range of the tracks and the drag in progress.
 */
import { Rectangle } from '@editor/geometry/Rectangle';
import { styled } from '@mui/material/styles';
import { type PointerEvent, type RefObject, useEffect, useRef } from 'react';
import type { ViewPosition } from '../../geometry/ViewPosition';

type Axis = 'x' | 'y';

const thumbLength = 200;
/** The scrollbars show while the pointer is this near to their edges. */
const edgeDepth = 50;
const hideDelay = 2000;

/**
 * Centres the thumb on its share of the track and clamps it at both ends. On a track of 1000px, a
 * share of 0.5 gives 400px, while a share of 1 would give 900px and stops at 792px. The extra 8px
 * keep the thumb out of the corner where the other track runs.
 */
const thumbOffset = (share: string) =>
  `clamp(0px, calc(var(${share}) * 100% - ${thumbLength / 2}px), calc(100% - ${thumbLength + 8}px))`;

const Tracks = styled('div')({
  position: 'absolute',
  inset: 0,
  pointerEvents: 'none',
  opacity: 0,
  visibility: 'hidden',
  transition: 'opacity 0.2s, visibility 0.2s',
  '&[data-visible="true"], &:hover, &:active': { opacity: 1, visibility: 'visible' },
  '& > *': { position: 'absolute' },
  '& .canvas-vertical-scrollbar-track': { top: 0, right: 2, bottom: 0, width: 8 },
  '& .canvas-horizontal-scrollbar-track': { left: 0, right: 0, bottom: 2, height: 8 },
  '& .canvas-scrollbar-thumb': {
    position: 'absolute',
    borderRadius: 4,
    pointerEvents: 'auto',
    // Not from the theme: they lie on the scene, which can have any colour.
    backgroundColor: 'rgba(40, 40, 48, 0.55)',
    boxShadow: '0 0 0 1px rgba(255, 255, 255, 0.5)',
    '&:hover, &:active': { backgroundColor: 'rgba(40, 40, 48, 0.8)' },
  },
  '& .canvas-vertical-scrollbar-thumb': { top: thumbOffset('--share-y'), width: '100%', height: thumbLength },
  '& .canvas-horizontal-scrollbar-thumb': {
    left: thumbOffset('--share-x'),
    width: thumbLength,
    height: '100%',
  },
});

/** The scene has no end: the tracks stand for a range around 0, which grows with what the view has visited. */
export function CanvasScrollbars({
  view,
  area,
}: {
  view: ViewPosition;
  area: RefObject<HTMLElement | null>;
}) {
  const tracks = useRef<HTMLDivElement>(null);
  // Half the range of each axis, in scene units. It grows and never shrinks while the component is
  // mounted.
  const reach = useRef({ x: 5000, y: 5000 });
  const drag = useRef<{ pointer: number; center: number } | null>(null);

  // Straight on the element: the view changes at every frame of a pan.
  useEffect(() => {
    const element = tracks.current;
    const canvas = area.current;
    if (!element || !canvas) return;
    let hideTimer: ReturnType<typeof setTimeout> | undefined;
    let isNearEdge = false;
    const show = () => {
      element.setAttribute('data-visible', 'true');
      clearTimeout(hideTimer);
      // Near an edge no timer is set, so the thumbs stay until the pointer moves away and `show`
      // runs again.
      if (!isNearEdge) hideTimer = setTimeout(() => element.removeAttribute('data-visible'), hideDelay);
    };
    const placeThumbs = () => {
      for (const axis of ['x', 'y'] as const) {
        const value = view.getCenter()[axis];
        // The margin of 100 keeps the share below 1: a centre at 5950 gives a reach of 6050 and a
        // share of about 0.99. During a drag the range is frozen, because the handlers scale by it
        // and the thumb would slip from the pointer.
        if (!drag.current) reach.current[axis] = Math.max(reach.current[axis], Math.abs(value) + 100);
        element.style.setProperty(`--share-${axis}`, String(0.5 + value / (2 * reach.current[axis])));
      }
    };
    placeThumbs();
    let shownCenter = view.getCenter();
    const unsubscribe = view.changed.subscribe(() => {
      if (view.getCenter() === shownCenter) return;
      shownCenter = view.getCenter();
      placeThumbs();
      show();
    });

    const onPointer = ({ type, offsetX: x, offsetY: y }: globalThis.PointerEvent) => {
      const wasNearEdge = isNearEdge;
      // Open towards the left and the top, so just the right and bottom edges count. In a view of
      // 800 by 600, a pointer at (760, 100) is near an edge and one at (10, 10) is not.
      const inner = new Rectangle(
        -Infinity,
        -Infinity,
        view.getWidth() - edgeDepth,
        view.getHeight() - edgeDepth,
      );
      isNearEdge = type === 'pointermove' && !inner.containsPoint({ x, y });
      if (isNearEdge !== wasNearEdge) show();
    };
    const listening = new AbortController();
    canvas.addEventListener('pointermove', onPointer, { signal: listening.signal });
    canvas.addEventListener('pointerleave', onPointer, { signal: listening.signal });
    return () => {
      unsubscribe();
      listening.abort();
      clearTimeout(hideTimer);
    };
  }, [view, area]);

  const getThumbHandlers = (axis: Axis) => {
    const read = (event: PointerEvent) => (axis === 'x' ? event.clientX : event.clientY);
    return {
      onPointerDown(event: PointerEvent) {
        // With the capture, moves keep arriving after the pointer has left the narrow thumb.
        event.currentTarget.setPointerCapture(event.pointerId);
        drag.current = { pointer: read(event), center: view.getCenter()[axis] };
      },
      onPointerMove(event: PointerEvent) {
        if (!drag.current) return;
        // The full size of the view stands for the full range: 80px of 800px, with a reach of
        // 5000, scroll by 1000. Measuring from the press rather than from the last move keeps
        // errors from adding up.
        const share =
          (read(event) - drag.current.pointer) / (axis === 'x' ? view.getWidth() : view.getHeight());
        view.scrollTo({ ...view.getCenter(), [axis]: drag.current.center + share * 2 * reach.current[axis] });
      },
      // The capture ends with a release as well as with a cancelled pointer, so this covers both.
      onLostPointerCapture() {
        drag.current = null;
      },
    };
  };

  return (
    <Tracks ref={tracks}>
      <div className="canvas-vertical-scrollbar-track">
        <div className="canvas-scrollbar-thumb canvas-vertical-scrollbar-thumb" {...getThumbHandlers('y')} />
      </div>
      <div className="canvas-horizontal-scrollbar-track">
        <div
          className="canvas-scrollbar-thumb canvas-horizontal-scrollbar-thumb"
          {...getThumbHandlers('x')}
        />
      </div>
    </Tracks>
  );
}
