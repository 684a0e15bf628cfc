import { getDistance } from '@editor/geometry/Point';
import type { CanvasPoint, ViewPosition } from '../../../geometry/ViewPosition';

export type Fingers = [CanvasPoint, CanvasPoint];

const getMiddle = ([a, b]: Fingers): CanvasPoint => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });

/** Two fingers scroll and zoom: what lies between them stays there. Returns what to call as they move. */
export function startPinch(view: ViewPosition, start: Fingers): (fingers: Fingers) => void {
  const held = view.toSceneCoordinates(getMiddle(start));
  const zoomPerPixel = view.getZoomFactor() / Math.max(1, getDistance(...start));
  return (fingers) => view.pin(held, getMiddle(fingers), zoomPerPixel * Math.max(1, getDistance(...fingers)));
}
