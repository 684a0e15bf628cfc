import { getWheelZoomFactor } from '@foundation/zoom';
import type { CanvasPoint, ViewPosition } from '../../../geometry/ViewPosition';

type Wheel = Pick<WheelEvent, 'deltaX' | 'deltaY' | 'ctrlKey' | 'metaKey' | 'altKey'> & {
  /** Not standard: a multiple of 120 for the notches of a mouse wheel. */
  wheelDeltaY?: number;
};

/** Browsers report a touchpad as a wheel, which would zoom where two fingers are expected to scroll. */
export class WheelGestures {
  #hasSeenTouchpad = false;

  /** `shouldZoom` is what the keys that are held mean for a mouse wheel. */
  apply(view: ViewPosition, event: Wheel, at: CanvasPoint, shouldZoom: boolean): void {
    const { deltaX, deltaY, wheelDeltaY = 0 } = event;
    const isNotch = deltaX === 0 && wheelDeltaY !== 0 && wheelDeltaY % 120 === 0;
    // No wheel turns along both axes at once.
    this.#hasSeenTouchpad ||= deltaX !== 0 && deltaY !== 0;
    const isTouchpad = this.#hasSeenTouchpad && !isNotch;
    const withCommand = event.ctrlKey || event.metaKey;

    // A pinch comes as small steps with Ctrl.
    if (withCommand && Math.abs(deltaY) < 50) view.zoomAround(at, Math.exp(-deltaY / 100));
    else if (withCommand || (shouldZoom && !isTouchpad && deltaY !== 0))
      view.zoomAround(at, getWheelZoomFactor(-deltaY));
    else {
      const scale = view.toSceneScale(isTouchpad ? 1 : 1 / 5);
      if (event.altKey) view.scrollBy(-deltaY * scale, 0);
      else view.scrollBy(deltaX * scale, deltaY * scale);
    }
  }
}
