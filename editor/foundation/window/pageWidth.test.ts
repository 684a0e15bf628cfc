// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { leaveRoomForPanel } from './pageWidth';

test('a panel that is placed again after each resize causes only one', () => {
  let resizes = 0;
  window.addEventListener('resize', () => {
    if (++resizes < 9) leaveRoomForPanel(400);
  });
  leaveRoomForPanel(400);
  expect(resizes).toBe(1);
});
