/*
 * Tests how a gizmo drag moves and resizes cubes, with no real pointer involved. The shared helper
 * plays the cubes, wires real TransformControls to a Mover and dispatches the drag's events by
 * hand, while a callback edits the pivot in between. The tests then read positions and sizes back
 * from the objects that were reported at the end.
 */
import { PerspectiveCamera, type Vector3 } from 'three';
import { TransformControls } from 'three/examples/jsm/controls/TransformControls.js';
import { expect, test } from 'vitest';
import type { RuntimeObject3D } from '../Extensions/3D/A_RuntimeObject3D';
import type { RuntimeObject } from '../engine';
import { type Cube, cube, playCubes } from '../testing/playCubes';
import { Mover } from './Mover';
import type { InstancesEditorSettings } from './messages';

/** Selects all cubes, and drags the handle of the X axis. Returns the objects that were reported as moved. */
async function dragX(
  cubes: Cube[],
  mode: 'translate' | 'scale',
  settings: InstancesEditorSettings,
  change: (pivot: { position: Vector3; scale: Vector3 }, mover: Mover) => void,
) {
  const { get } = await playCubes(cubes);
  let moved: readonly RuntimeObject[] = [];
  const handles = new TransformControls(new PerspectiveCamera());
  const mover = new Mover(
    handles,
    () => {},
    (objects) => (moved = objects),
  );
  mover.settings = settings;
  mover.setMode(mode);
  // Has to come before dragging is set: during a drag, take returns without placing the pivot or
  // attaching the controls.
  mover.take(cubes.map(({ name }) => get(name)));
  // A translation changes only the coordinates that this name contains, so Y and Z stay as they
  // were.
  handles.axis = 'X';
  handles.dragging = true;
  // Records the pivot's matrix and the objects' state, from which the whole drag is measured.
  handles.dispatchEvent({ type: 'mouseDown', mode });
  change(mover.pivot, mover);
  handles.dispatchEvent({ type: 'objectChange' });
  // Reports the objects only if the pivot's matrix differs from the recorded one; otherwise the
  // list stays empty.
  handles.dispatchEvent({ type: 'mouseUp', mode });
  return moved as RuntimeObject3D[];
}

test.each([
  { grid: true, snap: true, expected: [64, 84.5, 124] },
  { grid: false, snap: true, expected: [70, 90.5, 130] },
])('objects that are moved together keep their distances: %o', async ({ expected, ...switches }) => {
  const house = [
    cube('Wall', [100, 20, 100], [0, 0.25, 0]),
    cube('Window', [30, 20, 30], [20.5, 0, 40]),
    cube('Door', [30, 20, 60], [60, 0, 0]),
  ];
  const settings = { ...switches, gridWidth: 32, gridHeight: 32, gridDepth: 32 };
  // The wall starts at 0 and snaps to 64, or to 70 without a grid. The others shift by that same
  // distance, so the window keeps its half pixel: 20.5 + 64 = 84.5.
  const objects = await dragX(house, 'translate', settings, ({ position }) => (position.x += 70.2));
  expect(objects.map((object) => object.getX())).toEqual(expected);
  expect(objects.map((object) => [object.getY(), object.getZ()])).toEqual([
    [0.25, 0],
    [0, 40],
    [0, 0],
  ]);
});

test('objects that are resized together grow in the same direction, however they are turned', async () => {
  const size: Cube['size'] = [100, 20.5, 50];
  const cubes = [{}, { angle: 90 }, { rotationY: 90 }].map((instance, index) => ({
    ...cube(`Box${index}`, size, [200 * index, 0, 0]),
    instance,
  }));
  const objects = await dragX(cubes, 'scale', {}, ({ scale }) => (scale.x = 2));
  // The pivot of several objects isn't rotated, so they stretch along the scene's X axis. That is
  // the height of the second box (20.5 to 41) and the depth of the third.
  expect(objects.map((object) => [object.getWidth(), object.getHeight(), object.getDepth()])).toEqual([
    [200, 20.5, 50],
    [100, 41, 50],
    [100, 20.5, 100],
  ]);
});

test('a drag goes on with the objects that a reload has made anew', async () => {
  const box = { ...cube('Box', [10, 10, 10], [5, 0, 0]), instance: { persistentUuid: 'box' } };
  const reloaded = (await playCubes([{ ...box, at: [5, 7, 0] }])).get('Box');
  const moved = await dragX([box], 'translate', {}, ({ position }, mover) => {
    position.x += 20;
    // The same persistentUuid keeps this from cancelling the drag. The 20 pixels so far are
    // applied at once to the new object, from its own position.
    mover.take([reloaded]);
    expect(reloaded.getX()).toBe(25);
    position.x += 20;
  });
  expect(moved).toEqual([reloaded]);
  expect([reloaded.getX(), reloaded.getY()]).toEqual([45, 7]);
});

test('an object grows by whole cells of the grid', async () => {
  const settings = { grid: true, snap: true, gridWidth: 32, gridHeight: 32, gridDepth: 32 };
  const wall = cube('Wall', [100, 20, 100], [0, 0, 0]);
  const [object] = await dragX([wall], 'scale', settings, ({ scale }) => (scale.x = 1.5));
  // 150 is 4.69 cells, which rounds to 5 × 32 = 160. Sides whose scale is 1 skip the rounding, so
  // 20 and 100 remain.
  expect([object!.getWidth(), object!.getHeight(), object!.getDepth()]).toEqual([160, 20, 100]);
});
