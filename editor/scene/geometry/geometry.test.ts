/*
 * Checks with worked numbers how positions snap, how zooming and picking behave, how instance
 * boxes follow edits and what drags do to instances. Snapping and grid lines are called directly;
 * the rest goes through an editor from makeTestEditor, whose default instance measures 100 by 50
 * with its corner at 0, 0. The transform tests take one snapshot and then apply whole movements to
 * it.
 */
import { Rectangle } from '@editor/geometry/Rectangle';
import { describe, expect, test } from 'vitest';
import { getGridLines } from '../canvas/internal/overlays/grid';
import { makeTestEditor } from '../testing/makeTestEditor';
import type { ResizeGrabbingLocation } from './handles';
import { type Grid, snapOrRoundPosition } from './snapping';
import { moveInstances, resizeInstances, rotateInstances, takeSnapshot } from './transforms';

const square: Grid = {
  gridType: 'rectangular',
  gridWidth: 32,
  gridHeight: 32,
  gridOffsetX: 0,
  gridOffsetY: 0,
};
const diamonds: Grid = { ...square, gridType: 'isometric', gridWidth: 64 };

// Math.round sends halves upward, so 48 / 32 = 1.5 gives 64 but -48 / 32 = -1.5 gives -32. With
// diamonds, 30, 2 has the indices 0.94 and 0.13, which round to the odd pair 1, 0. The second is
// further off, so it moves to 1 and the result is 32, 16.
test.each<[Grid | null, number[], number[]]>([
  [square, [47, 48], [32, 64]],
  [{ ...square, gridOffsetX: 10 }, [47, -48], [42, -32]],
  [{ ...square, gridWidth: 0 }, [47.4, 10], [47, 0]],
  [diamonds, [40, 10], [32, 16]],
  [diamonds, [30, 2], [32, 16]],
  [diamonds, [10, 10], [0, 0]],
  [null, [2.5, -2.5], [3, -2]],
])('snapping to %j takes %j to %j', (grid, [x = 0, y = 0], expected) => {
  expect(Object.values(snapOrRoundPosition({ x, y }, grid))).toEqual(expected);
});

test('the lines of a grid run between the points that things snap to, and never crowd', () => {
  const area = new Rectangle(0, 0, 200, 100);
  const verticals = getGridLines(area, { ...square, gridOffsetX: 40 }, 1).filter(([a, b]) => a.x === b.x);
  expect(verticals.slice(0, 2).map(([{ x }]) => x)).toEqual([8, 40]);

  const grid = { ...diamonds, gridOffsetX: 7, gridOffsetY: 3 };
  for (const [from, to] of getGridLines(area, grid, 1)) {
    // Two points 0.2 apart across a line must snap to different centres, which fails if the lines
    // ignore the offset or run through the centres.
    const [x, y] = [from.x + 0.37 * (to.x - from.x), from.y + 0.37 * (to.y - from.y)];
    expect(snapOrRoundPosition({ x: x - 0.1, y }, grid)).not.toEqual(
      snapOrRoundPosition({ x: x + 0.1, y }, grid),
    );
  }
  expect(getGridLines(area, { ...square, gridWidth: 0.01, gridHeight: 0.01 }, 6).length).toBeLessThan(60);
});

test('zooming keeps the point under the cursor, also at the limits', () => {
  const { view } = makeTestEditor().editor;
  const cursor = { x: 100, y: 500 };
  const before = view.toSceneCoordinates(cursor);
  // The centre has to be worked out from the clamped zoom. With the requested one, the point under
  // the cursor would slide away at the limit.
  view.zoomAround(cursor, 1e6);
  expect(view.getZoomFactor()).toBe(128);
  expect(view.toSceneCoordinates(cursor)).toEqual({
    x: expect.closeTo(before.x),
    y: expect.closeTo(before.y),
  });
  view.fitToRectangle(new Rectangle(0, 0, 400, 100));
  expect([view.getZoomFactor(), view.getCenter()]).toEqual([1.9, { x: 200, y: 50 }]);
});

describe('what a click finds', () => {
  const point = { x: 50, y: 25 };
  // In the last row, the box around the turned instance reaches from about 37, -68 to 143, 38 and
  // contains the point. Along the instance's own height, though, the point is 56.6 from its
  // middle, beyond the half height of 25.
  test.each([
    ['the higher Z order', [{ zOrder: 2 }, { zOrder: 1 }], 0],
    ['the later of two equal ones', [{}, {}], 1],
    ['the upper layer', [{ layer: 'Top' }, { zOrder: 9 }], 0],
    ['a locked instance', [{}, { locked: true }], 1],
    ['what is under a sealed one', [{}, { locked: true, sealed: true }], 0],
    ['nothing on a missing layer', [{}, { layer: 'Gone' }], 0],
    ['nothing in the empty corner of a slanted one', [{}, { x: 40, y: -40, angle: 45 }], 0],
  ])('%s', (_name, records, expected) => {
    const { editor, instances } = makeTestEditor(records);
    expect(instances.indexOf(editor.measurer.findAt(point)!)).toBe(expected);
  });

  test('nothing on hidden and locked layers', () => {
    const { editor, layout, instances } = makeTestEditor([{}, { layer: 'Top' }]);
    layout.getLayers().getLayer('Top').setVisibility(false);
    expect(editor.measurer.findAt(point)).toBe(instances[0]);
    layout.getLayers().getLayer('').setLocked(true);
    expect(editor.measurer.findAt(point)).toBeNull();
  });
});

test('the boxes follow edits, removals and their undoing', () => {
  const { editor, layout, instances } = makeTestEditor([0, 200, 400, 600].map((x) => ({ x })));
  // Only a box that lies wholly inside counts, edges included: the one from 200 to 300 is found
  // from 200 on, but not from 201 on.
  const find = (left: number, right: number) =>
    editor.measurer.findInside(new Rectangle(left, 0, right, 50)).map(({ x }) => x);
  expect(find(200, 500)).toEqual([200, 400]);
  expect(find(201, 500)).toEqual([400]);

  editor.editInstances(() => layout.getInitialInstances().removeInstances(({ x }) => x < 300), {
    changed: [],
  });
  editor.editInstances(() => instances[3]!.setX(250), { changed: [instances[3]!] });
  expect(find(0, 500)).toEqual([400, 250]);
  editor.undo();
  editor.undo();
  expect(find(0, 700)).toEqual([0, 200, 400, 600]);
});

test('any sequence of edits leaves every box in its place', () => {
  const { editor, layout } = makeTestEditor(Array.from({ length: 40 }, (_, index) => ({ x: 10 * index })));
  const container = layout.getInitialInstances();
  let seed = 7;
  const pick = (count: number) => {
    // The product stays below 2 ** 53 and is therefore exact, and the fixed seed makes each run go
    // through the same edits.
    seed = (seed * 48271) % 2147483647;
    return seed % count;
  };
  const changes = [
    () => container.removeInstances(() => pick(4) === 0),
    () => {
      for (let count = pick(30); count > 0; count--) container.insertNewInitialInstance().setX(pick(400));
    },
    () => container.adopt(container.instances.toSorted((one, other) => one.x - other.x)),
    () => {
      for (const instance of container.instances) if (pick(3) === 0) instance.setX(pick(400));
    },
  ];
  for (let step = 0; step < 300; step++) {
    // There are four changes for six numbers, so 4 and 5 find none and undo instead.
    const change = changes[pick(6)];
    if (change) editor.editInstances(change, {});
    else editor.undo();
    const found = editor.measurer.findTouching(new Rectangle(100, 0, 200, 50));
    const { instances } = container;
    expect(found.map(({ instance }) => instance)).toEqual(instances.filter(({ x }) => x >= 0 && x <= 200));
    // The order is an index into the container as it is now. One kept from before a removal or a
    // sort would point at another instance.
    expect(found.map(({ order }) => instances[order])).toEqual(found.map(({ instance }) => instance));
  }
});

describe('transforms', () => {
  function start(...records: Parameters<typeof makeTestEditor>[0] & {}) {
    const { editor, instances, read } = makeTestEditor(records);
    return { read, snapshot: takeSnapshot(instances, editor.measurer) };
  }

  // Grabbed at 90, the right edge goes from 100 to 120 and snaps to 128, hence 28. Turned by 90
  // degrees, the instance covers 25, -25 to 75, 75, so its corner goes to 30, -25, snaps to 32,
  // -32 and moves the position by 7, -7.
  test.each([
    ['snaps the left edge when grabbed at the left', {}, [10, 3], { grid: square }, [0, 0]],
    [
      'snaps the right edge when grabbed at the right',
      {},
      [20, 0],
      { grid: square, grabbedAt: { x: 90, y: 0 } },
      [28, 0],
    ],
    ['snaps the visible edge of a turned instance', { angle: 90 }, [5, 0], { grid: square }, [7, -7]],
    ['follows the longer axis', {}, [10, 3], { followAxis: true }, [10, 0]],
    ['leaves locked instances', { locked: true }, [10, 3], {}, [0, 0]],
  ])('moving %s', (_name, record, [x = 0, y = 0], options, expected) => {
    const { snapshot, read } = start(record);
    const all = { grabbedAt: { x: 0, y: 0 }, followAxis: false, grid: null, ...options };
    // An earlier step of the same drag leaves no trace.
    moveInstances(snapshot, { x: 333.3, y: -77.7 }, all);
    moveInstances(snapshot, { x, y }, all);
    expect(read('x', 'y')).toEqual([expected]);
  });

  // In the second row the scale is 1.5 and the left middle stays fixed, so y becomes 25 - 37.5 =
  // -12.5, rounded to -12. In the last row the slant forces proportional scaling: the box is
  // 106.07 high and grows by about as much, which doubles both sides.
  test.each<[ResizeGrabbingLocation, number[], boolean, number, number[]]>([
    ['Right', [50, 9], false, 0, [0, 0, 150, 50]],
    ['Right', [50, 0], true, 0, [0, -12, 150, 75]],
    ['Right', [-200, 0], false, 0, [0, 0, 1, 50]],
    ['TopLeft', [-20, -10], false, 0, [-20, -10, 120, 60]],
    ['Right', [50, 0], false, 90, [25, -25, 100, 100]],
    ['Bottom', [0, 106.07], false, 45, [-50, 28, 200, 100]],
  ])(
    'resizing at %s by %j (proportional: %s, angle: %d)',
    (location, [x = 0, y = 0], proportional, angle, expected) => {
      const { snapshot, read } = start({ angle });
      resizeInstances(snapshot, { x, y }, { location, proportional, grid: null });
      expect(read('x', 'y', 'width', 'height')).toEqual([expected]);
    },
  );

  test('rotating turns a group around its middle, in steps if wanted', () => {
    const { snapshot, read } = start({}, { x: 200 });
    const from = { x: 150, y: -100 };
    // The pivot is 150, 25. The pointer goes from -90 to about 1.9 degrees, and 91.9 rounds to six
    // steps of 15, so 90.
    rotateInstances(snapshot, { from, to: { x: 300, y: 30 }, snapToSteps: true });
    expect(read('x', 'y', 'angle')).toEqual([
      [100, -100, 90],
      [100, 100, 90],
    ]);
    // A turn of about -0.05 degrees must read as 0, neither 360 nor -0, which toEqual tells apart
    // from 0.
    rotateInstances(snapshot, { from, to: { x: 149.9, y: -100 }, snapToSteps: false });
    expect(read('x', 'y', 'angle')).toEqual([
      [0, 0, 0],
      [200, 0, 0],
    ]);
  });
});
