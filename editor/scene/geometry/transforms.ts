/**
 * Moving, resizing and rotating instances. Each takes the instances as they were at the start of a drag and the whole
 * movement since, so that rounding errors never add up. Locked instances are left out of the snapshot.
 */
import type { InitialInstance } from '@core/library';
import { addPoints, type Point, rotatePoint, subtractPoints } from '@editor/geometry/Point';
import { Rectangle } from '@editor/geometry/Rectangle';
import { canMoveOnX, canMoveOnY, isCorner, type ResizeGrabbingLocation, resizeHandles } from './handles';
import type { InstanceMeasurer } from './InstanceMeasurer';
import { type Grid, snapOrRoundPosition } from './snapping';
import type { ScenePoint } from './ViewPosition';

interface InstanceSnapshot {
  instance: InitialInstance;
  position: ScenePoint;
  angle: number;
  /** The center of the box after rotation. */
  center: ScenePoint;
  size: [width: number, height: number, depth: number];
  custom: { hasSize: boolean; width: number; height: number; hasDepth: boolean; depth: number };
}

export interface SelectionSnapshot {
  instances: InitialInstance[];
  items: InstanceSnapshot[];
  box: Rectangle;
}

export function takeSnapshot(
  selected: readonly InitialInstance[],
  measurer: InstanceMeasurer,
): SelectionSnapshot {
  const instances = selected.filter((instance) => !instance.isLocked());
  const items = instances.map(
    (instance): InstanceSnapshot => ({
      instance,
      position: { x: instance.x, y: instance.y },
      angle: instance.angle,
      center: measurer.getInstanceAABB(instance).center(),
      size: measurer.getUnrotatedInstanceSize(instance),
      custom: {
        hasSize: instance.customSize,
        width: instance.width,
        height: instance.height,
        hasDepth: instance.hasCustomDepth(),
        depth: instance.getCustomDepth(),
      },
    }),
  );
  return { instances, items, box: measurer.getAABBOf(instances) ?? new Rectangle() };
}

export function restoreSnapshot({ items }: SelectionSnapshot): void {
  for (const { instance, position, angle, custom } of items) {
    if (!instance.isAlive) continue;
    instance.setX(position.x);
    instance.setY(position.y);
    instance.setAngle(angle);
    instance.setHasCustomSize(custom.hasSize);
    instance.setCustomWidth(custom.width);
    instance.setCustomHeight(custom.height);
    instance.setHasCustomDepth(custom.hasDepth);
    instance.setCustomDepth(custom.depth);
  }
}

function setRoundedPosition(instance: InitialInstance, { x, y }: Point): void {
  // Adding 0 turns -0 into 0.
  instance.setX(Math.round(x) + 0);
  instance.setY(Math.round(y) + 0);
}

interface MoveOptions {
  /** Where the selection was grabbed: the corner nearest to it is the one that snaps. */
  grabbedAt: ScenePoint;
  followAxis: boolean;
  grid: Grid | null;
}

export function moveInstances({ items, box }: SelectionSnapshot, delta: Point, options: MoveOptions): void {
  const { grabbedAt, followAxis, grid } = options;
  const corner = box.pointAt({
    x: grabbedAt.x < box.centerX() ? 0 : 1,
    y: grabbedAt.y < box.centerY() ? 0 : 1,
  });
  const movement = subtractPoints(snapOrRoundPosition(addPoints(corner, delta), grid), corner);
  if (followAxis && Math.abs(movement.x) < Math.abs(movement.y)) movement.x = 0;
  else if (followAxis && Math.abs(movement.y) < Math.abs(movement.x)) movement.y = 0;
  for (const { instance, position } of items) setRoundedPosition(instance, addPoints(position, movement));
}

/** Puts the top left corner of the instances on the grid. */
export const snapSelection = (snapshot: SelectionSnapshot, grid: Grid | null): void =>
  moveInstances(
    snapshot,
    { x: 0, y: 0 },
    { grabbedAt: { x: -Infinity, y: -Infinity }, followAxis: false, grid },
  );

interface ResizeOptions {
  location: ResizeGrabbingLocation;
  proportional: boolean;
  grid: Grid | null;
}

/** Edges snap to the corners of the diamonds as well as to their centres. */
const toEdgeGrid = (grid: Grid | null): Grid | null =>
  grid?.gridType === 'isometric'
    ? { ...grid, gridType: 'rectangular', gridWidth: grid.gridWidth / 2, gridHeight: grid.gridHeight / 2 }
    : grid;

function getScales(box: Rectangle, delta: Point, { location, proportional, grid }: ResizeOptions) {
  const { at } = resizeHandles[location];
  const grabbed = box.pointAt(at);
  const movement = subtractPoints(snapOrRoundPosition(addPoints(grabbed, delta), toEdgeGrid(grid)), grabbed);
  const growthX = canMoveOnX(location) ? movement.x * (at.x === 0 ? -1 : 1) : 0;
  const growthY = canMoveOnY(location) ? movement.y * (at.y === 0 ? -1 : 1) : 0;
  const [width, height, depth] = [box.width(), box.height(), box.depth()];

  let x = width === 0 ? growthX : (width + growthX) / width;
  let y = height === 0 ? growthY : (height + growthY) / height;
  let z = 1;
  if (proportional) {
    const followsWidth = isCorner(location) ? growthX * height > growthY * width : canMoveOnX(location);
    x = y = z = followsWidth ? x : y;
  }
  // The box never shrinks below one unit.
  const atLeastOneUnit = (scale: number, length: number) => Math.max(scale, length === 0 ? 1e-5 : 1 / length);
  return { x: atLeastOneUnit(x, width), y: atLeastOneUnit(y, height), z: atLeastOneUnit(z, depth) };
}

export function resizeInstances(
  { items, box }: SelectionSnapshot,
  delta: Point,
  options: ResizeOptions,
): void {
  // A slanted instance can't be stretched along the axes of the scene.
  const proportional = options.proportional || items.some(({ angle }) => angle % 90 !== 0);
  const scale = getScales(box, delta, { ...options, proportional });
  const { at } = resizeHandles[options.location];
  const fixed = box.pointAt({ x: 1 - at.x, y: 1 - at.y });
  const scaleFromFixed = ({ x, y }: Point) => ({
    x: (x - fixed.x) * scale.x + fixed.x,
    y: (y - fixed.y) * scale.y + fixed.y,
  });

  for (const { instance, position, angle, center, size } of items) {
    // The width of an instance that stands on its side runs along Y.
    const isOnItsSide = !proportional && angle % 180 !== 0;
    const [widthScale, heightScale] = isOnItsSide ? [scale.y, scale.x] : [scale.x, scale.y];
    const newCenter = scaleFromFixed(center);
    setRoundedPosition(instance, {
      x: newCenter.x + widthScale * (position.x - center.x),
      y: newCenter.y + heightScale * (position.y - center.y),
    });
    instance.setHasCustomSize(true);
    instance.setHasCustomDepth(true);
    instance.setCustomWidth(Math.round(widthScale * (size[0] || 1)));
    instance.setCustomHeight(Math.round(heightScale * (size[1] || 1)));
    instance.setCustomDepth(Math.round(scale.z * (size[2] || 1)));
  }
}

const angleStep = 15;

/** Turns the instances around the centre of their box, by the angle that the pointer went around it. */
export function rotateInstances(
  { items, box }: SelectionSnapshot,
  { from, to, snapToSteps }: { from: ScenePoint; to: ScenePoint; snapToSteps: boolean },
): void {
  const pivot = box.center();
  const directionOf = ({ x, y }: Point) => (Math.atan2(y - pivot.y, x - pivot.x) * 180) / Math.PI;
  const turn = directionOf(to) - directionOf(from);

  for (const { instance, position, angle, center } of items) {
    const newAngle = snapToSteps ? angleStep * Math.round((angle + turn) / angleStep) : angle + turn;
    instance.setAngle(((Math.round(newAngle) % 360) + 360) % 360);
    const newCenter = rotatePoint(center, pivot, newAngle - angle);
    setRoundedPosition(instance, addPoints(newCenter, subtractPoints(position, center)));
  }
}
