/*
 * Lays out the resize and rotate handles around a selection box and finds the one under a pointer,
 * in canvas pixels. The table of relative positions drives it: an axis where a handle sits at 0.5
 * is one it can't resize. Placing and hit testing must be given the same screen type, since handle
 * sizes and margins belong together.
 */
import type { Point } from '@editor/geometry/Point';
import { Rectangle } from '@editor/geometry/Rectangle';
import type { ScreenType } from '@ui/window/useScreenType';
import type { CanvasPoint } from './ViewPosition';

/** `at` is the relative position in the box of the selection. */
export const resizeHandles = {
  TopLeft: { at: { x: 0, y: 0 }, cursor: 'nwse-resize' },
  BottomLeft: { at: { x: 0, y: 1 }, cursor: 'nesw-resize' },
  BottomRight: { at: { x: 1, y: 1 }, cursor: 'nwse-resize' },
  TopRight: { at: { x: 1, y: 0 }, cursor: 'nesw-resize' },
  Top: { at: { x: 0.5, y: 0 }, cursor: 'ns-resize' },
  Left: { at: { x: 0, y: 0.5 }, cursor: 'ew-resize' },
  Bottom: { at: { x: 0.5, y: 1 }, cursor: 'ns-resize' },
  Right: { at: { x: 1, y: 0.5 }, cursor: 'ew-resize' },
} satisfies Record<string, { at: Point; cursor: string }>;

export type ResizeGrabbingLocation = keyof typeof resizeHandles;

export const canMoveOnX = (location: ResizeGrabbingLocation) => resizeHandles[location].at.x !== 0.5;
export const canMoveOnY = (location: ResizeGrabbingLocation) => resizeHandles[location].at.y !== 0.5;
export const isCorner = (location: ResizeGrabbingLocation) => canMoveOnX(location) && canMoveOnY(location);

export interface Handle {
  name: ResizeGrabbingLocation | 'Rotate';
  /** In canvas pixels. */
  box: Rectangle;
  cursor: string;
}

const sizes = {
  touch: { corner: 14, side: 12, hitMargin: 12 },
  normal: { corner: 10, side: 8, hitMargin: 5 },
};
const gap = 5;
const rotateCursor = 'url("res/actions/rotate24_black.png") 12 12, auto';

const squareAround = ({ x, y }: Point, size: number) => new Rectangle(x, y, x, y).grow(size / 2);

/** The handles stand outside of the box (in canvas pixels), so that they never cover a small selection. */
export function placeHandles(box: Rectangle, screenType: ScreenType): Handle[] {
  const { corner, side } = sizes[screenType];
  const handles = (Object.keys(resizeHandles) as ResizeGrabbingLocation[]).map((name): Handle => {
    const { at, cursor } = resizeHandles[name];
    const size = isCorner(name) ? corner : side;
    // Growing by the gap plus half the size leaves exactly the gap between box and handle: a
    // corner of size 10 is centred 10 pixels out and ends 5 pixels from the box. The clone keeps
    // the box intact for the other handles.
    const center = box
      .clone()
      .grow(gap + size / 2)
      .pointAt(at);
    return { name, cursor, box: squareAround(center, size) };
  });
  const rotateCenter = { x: box.centerX(), y: box.top - 8 * gap + side / 2 };
  return [...handles, { name: 'Rotate', cursor: rotateCursor, box: squareAround(rotateCenter, side) }];
}

/** Where the margins of several handles overlap, the nearest one. */
export function findHandleAt(handles: Handle[], point: CanvasPoint, screenType: ScreenType): Handle | null {
  const distanceTo = ({ box }: Handle) => Math.hypot(box.centerX() - point.x, box.centerY() - point.y);
  // On touch screens the margins of Top and Rotate overlap: they reach 29 pixels above the box and
  // down to 16 above it.
  const hits = handles.filter(({ box }) =>
    box.clone().grow(sizes[screenType].hitMargin).containsPoint(point),
  );
  // The filter made a new array, so sorting leaves the caller's handles in order.
  return hits.sort((a, b) => distanceTo(a) - distanceTo(b))[0] ?? null;
}
