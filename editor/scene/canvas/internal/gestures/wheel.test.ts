/*
 * Checks how one `WheelGestures` tells a touchpad from a mouse wheel over a series of events. The
 * order of the expectations matters, because what the instance has seen changes how it reads later
 * events.
 */
import { expect, test } from 'vitest';
import { ViewPosition } from '../../../geometry/ViewPosition';
import { WheelGestures } from './wheel';

test('two fingers on a touchpad scroll and pinch, while the wheel of a mouse beside it still zooms', () => {
  const wheel = new WheelGestures();
  const turn = (deltaX: number, deltaY: number, wheelDeltaY: number, ctrlKey = false) => {
    // A new view for each turn, so that the results do not add up.
    const view = new ViewPosition({ x: 0, y: 0 }, 1);
    wheel.apply(
      view,
      { deltaX, deltaY, wheelDeltaY, ctrlKey, metaKey: false, altKey: false },
      { x: 0.5, y: 0.5 },
      true,
    );
    return [view.getCenter().x, view.getCenter().y, Number(view.getZoomFactor().toFixed(2))];
  };
  expect(turn(0, -100, 120)).toEqual([0, 0, 1.03]);
  // The first movement along both axes reveals the touchpad. From here on, a vertical step of 7
  // scrolls instead of zooming.
  expect(turn(3, 7, -21)).toEqual([3, 7, 1]);
  expect(turn(0, 7, -21)).toEqual([0, 7, 1]);
  // The slowest movements round to none.
  expect(turn(0, 1, 0)).toEqual([0, 1, 1]);
  // Chromium reports a pinch with the `wheelDelta` of a whole notch.
  expect(turn(0, -10, 120, true)).toEqual([0, 0, 1.11]);
  // A step of 100 is too large for a pinch, so it zooms like a notch.
  expect(turn(0, -100, 120, true)).toEqual([0, 0, 1.03]);
  expect(turn(0, -100, 120)).toEqual([0, 0, 1.03]);
});
